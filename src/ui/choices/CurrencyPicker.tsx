import { FREQUENT_CURRENCIES } from '@/core'
import { ChoiceGroup } from '../controls/ChoiceGroup'
import { CurrencyChip } from './CurrencyChip'

/** A choice among the currencies most people need. */
export function CurrencyPicker({
  value,
  onChange,
}: {
  value?: string | null | undefined
  onChange: (code: string) => void
}) {
  return (
    <ChoiceGroup flexDirection="row" flexWrap="wrap" gap="$sm">
      {FREQUENT_CURRENCIES.map((code) => (
        <CurrencyChip
          key={code}
          testID={`currency-${code}`}
          code={code}
          selected={code === value}
          onPress={() => onChange(code)}
        />
      ))}
    </ChoiceGroup>
  )
}
