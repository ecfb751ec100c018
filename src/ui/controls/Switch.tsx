import { useId } from 'react'
import { pressA11y } from '../a11y/pressA11y'
import { Box, Press, Row } from '../layer'
import { AppText } from '../text/AppText'
import { borderWidth } from '../theme/tokens'

function Track({ on, testID }: { on: boolean; testID: string | undefined }) {
  return (
    <Row
      testID={testID && `${testID}-track`}
      width="$switchW"
      height="$switchH"
      borderRadius="$pill"
      px="$xs"
      alignItems="center"
      justifyContent={on ? 'flex-end' : 'flex-start'}
      bg={on ? '$brand' : '$surfaceAlt'}
      borderWidth={borderWidth.hairline}
      borderColor={on ? '$brand' : '$inputBorder'}
    >
      <Box
        testID={testID && `${testID}-dot`}
        width={on ? '$dotOn' : '$dotOff'}
        height={on ? '$dotOn' : '$dotOff'}
        borderRadius="$pill"
        bg={on ? '$onBrandFill' : '$inputBorder'}
      />
    </Row>
  )
}

/** The row of a setting that is on or off; all of it can be pressed. */
export function Switch({
  value,
  onChange,
  label,
  a11yLabel,
  hint,
  testID,
}: {
  value: boolean
  onChange: (value: boolean) => void
  label?: string
  /** The name of a switch whose text stands elsewhere. */
  a11yLabel?: string
  hint?: string | undefined
  testID?: string
}) {
  const hintId = useId()
  const toggle = () => onChange(!value)
  return (
    <Press
      testID={testID}
      flexDirection="row"
      alignItems="center"
      justifyContent="space-between"
      gap="$md"
      minHeight="$touch"
      onPress={toggle}
      aria-describedby={label && hint ? hintId : undefined}
      {...pressA11y(toggle, 'switch', { checked: value, label: label ?? a11yLabel, hint })}
    >
      {label && (
        <Box flex={1} gap="$xs">
          <AppText>{label}</AppText>
          {hint ? (
            <AppText id={hintId} size="$caption" color="$textSecondary">
              {hint}
            </AppText>
          ) : null}
        </Box>
      )}
      <Track on={value} testID={testID} />
    </Press>
  )
}
