import { Chip, type ChipSize } from './Chip'
import { ChoiceGroup } from './ChoiceGroup'

/** A few choices side by side, of which one is taken. */
export function ChoiceChips<Value extends string>({
  label,
  items,
  value,
  onChange,
  size = 'md',
  disabled = false,
}: {
  /** What is chosen, for screen readers; not needed below a title that says it. */
  label?: string
  items: readonly { value: Value; label: string; testID: string }[]
  value: Value | null | undefined
  onChange: (value: Value) => unknown
  size?: ChipSize
  /** While nobody knows which one is taken. */
  disabled?: boolean
}) {
  return (
    <ChoiceGroup aria-label={label} flexDirection="row" flexWrap="wrap" gap="$sm">
      {items.map((item) => (
        <Chip
          key={item.value}
          testID={item.testID}
          // Phones know no named groups.
          accessibilityHint={label}
          size={size}
          label={item.label}
          choice
          selected={item.value === value}
          disabled={disabled}
          onPress={() => onChange(item.value)}
        />
      ))}
    </ChoiceGroup>
  )
}
