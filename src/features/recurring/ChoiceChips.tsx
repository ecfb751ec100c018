import { Chip } from '@/ui'
import { Row } from '@/ui/layer'

/** A few choices side by side, of which one is taken. */
export function ChoiceChips<Value extends string>({
  name,
  items,
  value,
  onChange,
}: {
  /** What is chosen, for screen readers. */
  name: string
  items: readonly { value: Value; label: string; testID: string }[]
  value: Value | null | undefined
  /** Without it the choice stands. */
  onChange: ((value: Value) => void) | undefined
}) {
  return (
    <Row role="radiogroup" aria-label={name} flexWrap="wrap" gap="$sm">
      {items.map((item) => {
        const chosen = item.value === value
        return (
          <Chip
            key={item.value}
            testID={item.testID}
            size="md"
            label={item.label}
            selected={chosen}
            onPress={onChange && (() => onChange(item.value))}
            role="radio"
            aria-checked={chosen}
            {...(!onChange && { 'aria-disabled': true, opacity: chosen ? 1 : 0.4 })}
          />
        )
      })}
    </Row>
  )
}
