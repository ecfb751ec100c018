import CircleQuestionMark from 'lucide-react-native/icons/circle-question-mark'
import { type ReactNode, useState } from 'react'
import { useTranslation } from '@/i18n'
import { LiveRegion } from '../a11y/LiveRegion'
import { pressA11y } from '../a11y/pressA11y'
import { Box, Press, type PressProps, Row, useTheme } from '../layer'
import { AppText } from '../text/AppText'
import { controlSize, iconSize } from '../theme/tokens'

/** How far the touch area of a hint reaches beyond its mark. */
const INFO_HINT_SLOP = (controlSize.key - controlSize.infoHint) / 2

/** A title with a question mark behind it that opens an explanation below. */
export function InfoHint({
  children,
  text,
  testID,
}: {
  children: ReactNode
  text: string
  testID?: string
}) {
  const { t } = useTranslation()
  const [open, setOpen] = useState(false)
  return (
    <InfoHintLayout
      title={children}
      button={
        <InfoHintButton
          label={t('common.whatIsThis')}
          open={open}
          onActivate={() => setOpen((before) => !before)}
          testID={testID}
        />
      }
      open={open}
      text={text}
      testID={testID}
    />
  )
}

/** The round question mark. `box` makes the touch area part of the element itself. */
function InfoHintButton({
  label,
  open = false,
  onActivate,
  events,
  testID,
  box = false,
}: {
  label: string
  open?: boolean
  onActivate?: (() => void) | undefined
  events?: Partial<PressProps>
  testID?: string | undefined
  box?: boolean
}) {
  const { textSecondary } = useTheme()
  const size = box ? '$key' : '$infoHint'
  return (
    <Press
      testID={testID && `${testID}-button`}
      width={size}
      height={size}
      borderRadius="$pill"
      alignItems="center"
      justifyContent="center"
      {...(box ? { margin: -INFO_HINT_SLOP } : { hitSlop: INFO_HINT_SLOP })}
      onPress={onActivate}
      {...pressA11y(onActivate, 'button', { label })}
      aria-expanded={open}
      {...events}
    >
      <CircleQuestionMark size={iconSize.md} color={textSecondary} />
    </Press>
  )
}

/** Where the parts of a hint stand. */
function InfoHintLayout({
  title,
  button,
  open,
  text,
  testID,
}: {
  title: ReactNode
  button: ReactNode
  open: boolean
  text: string
  testID?: string | undefined
}) {
  return (
    <Box flex={1} testID={testID}>
      <Row alignItems="center" gap="$xs">
        {title}
        {button}
      </Row>
      <LiveRegion>
        {open && (
          <Box
            testID={testID && `${testID}-card`}
            marginTop="$xs"
            p="$md"
            borderRadius="$control"
            bg="$surfaceAlt"
          >
            <AppText size="$bodyS" color="$textSecondary">
              {text}
            </AppText>
          </Box>
        )}
      </LiveRegion>
    </Box>
  )
}
