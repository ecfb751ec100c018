import { pressA11y } from '../a11y/pressA11y'
import { INNER_RING, Press } from '../layer'
import { AppText } from '../text/AppText'
import { FittedText } from '../text/FittedText'
import { useWebDense } from '../theme/wide'
import { ChoiceGroup } from './ChoiceGroup'

interface SegmentItem<Value extends string = string> {
  readonly value: Value
  readonly label: string
  readonly testID: string
  /** Has a name of the user's in it: it may take a second line, and gives way to the others. */
  readonly long?: boolean
}

/** A pill-shaped switch between a few options; the caller holds the choice. */
export function SegmentedControl<Value extends string>({
  items,
  value,
  onChange,
  compact,
  dense = false,
  disabled = false,
}: {
  items: readonly SegmentItem<Value>[]
  /** Null while nothing is chosen. */
  value: Value | null
  onChange: (value: Value) => unknown
  compact?: boolean
  dense?: boolean
  /** While nobody knows which one is taken. */
  disabled?: boolean
}) {
  const webDense = useWebDense()
  const hugging = dense || (compact ?? webDense)
  const hasLong = items.some(({ long }) => long)
  const minHeight = dense ? '$webControl' : hugging ? '$chip' : '$touch'
  return (
    <ChoiceGroup
      role="tablist"
      flexDirection="row"
      bg="$surfaceAlt"
      borderRadius="$pill"
      p="$xs"
      gap="$xs"
      minHeight={minHeight}
      alignSelf={hugging ? 'flex-start' : 'stretch'}
      maxW="100%"
      opacity={disabled ? 0.4 : 1}
    >
      {items.map((item) => {
        const selected = item.value === value
        const choose = () => onChange(item.value)
        const Label = item.long ? AppText : FittedText
        return (
          <Press
            key={item.value}
            testID={item.testID}
            {...(hugging
              ? { flexShrink: item.long || !hasLong ? 1 : 0, px: '$md', py: '$xs' }
              : { flex: 1, py: '$sm' })}
            alignItems="center"
            justifyContent="center"
            borderRadius="$pill"
            bg={selected ? '$segment' : '$transparent'}
            focusStyle={INNER_RING}
            pressStyle={selected ? undefined : { opacity: 0.6 }}
            disabled={disabled}
            onPress={choose}
            {...pressA11y(choose, 'tab', { selected, disabled })}
          >
            <Label
              size="$label"
              color={selected ? '$color' : '$textSecondary'}
              textAlign="center"
              {...(item.long && { numberOfLines: 2 })}
            >
              {item.label}
            </Label>
          </Press>
        )
      })}
    </ChoiceGroup>
  )
}
