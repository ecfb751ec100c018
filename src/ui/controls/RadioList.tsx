import { Fragment, type ReactNode } from 'react'
import { pressA11y } from '../a11y/pressA11y'
import { Box, INNER_RING, Press } from '../layer'
import { AppText } from '../text/AppText'
import { borderWidth } from '../theme/tokens'
import { ChoiceGroup } from './ChoiceGroup'

interface RadioItem<Value extends string> {
  readonly value: Value
  readonly title: string
  readonly subtitle?: string | null | undefined
  /** Drawn before the texts. */
  readonly leading?: ReactNode
  /** Drawn after the texts, before the ring. */
  readonly trailing?: ReactNode
  readonly testID?: string | undefined
}

function Ring({ chosen, testID }: { chosen: boolean; testID: string | undefined }) {
  return (
    <Box
      testID={testID}
      width="$radio"
      height="$radio"
      borderRadius="$pill"
      bg="$surface"
      borderWidth={chosen ? borderWidth.ringOn : borderWidth.ringOff}
      borderColor={chosen ? '$brand' : '$inputBorder'}
    />
  )
}

/** A single choice as a column of rows. */
export function RadioList<Value extends string>({
  items,
  value,
  onChange,
}: {
  items: readonly RadioItem<Value>[]
  value: Value | null | undefined
  onChange: (value: Value) => void
}) {
  return (
    <ChoiceGroup>
      {items.map((item, index) => {
        const chosen = item.value === value
        const choose = () => onChange(item.value)
        return (
          <Fragment key={item.value}>
            {index > 0 && <Box borderTopWidth={borderWidth.hairline} borderTopColor="$hairline" />}
            <Press
              testID={item.testID}
              flexDirection="row"
              alignItems="center"
              gap="$md"
              py="$sm"
              minHeight="$touch"
              // Room for the ring beside the texts, which stay in line with what is around the list.
              px="$sm"
              marginHorizontal={-8}
              borderRadius="$control"
              focusStyle={INNER_RING}
              pressStyle={{ opacity: 0.85 }}
              onPress={choose}
              {...pressA11y(choose, 'radio', { checked: chosen })}
            >
              {item.leading}
              <Box flex={1} gap="$xs">
                <AppText numberOfLines={1}>{item.title}</AppText>
                {item.subtitle ? (
                  <AppText size="$bodyS" color="$textSecondary" numberOfLines={1}>
                    {item.subtitle}
                  </AppText>
                ) : null}
              </Box>
              {item.trailing}
              <Ring chosen={chosen} testID={item.testID && `${item.testID}-radio`} />
            </Press>
          </Fragment>
        )
      })}
    </ChoiceGroup>
  )
}
