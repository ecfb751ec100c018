import { Field, type FieldProps } from './Field'
import { sanitizeRateInput } from './moneyInput'

/** A field for a rate: it takes digits and one separator. */
export function RateField({
  onChangeText,
  ...field
}: FieldProps & { onChangeText: (text: string) => void }) {
  return (
    <Field
      keyboardType="decimal-pad"
      inputMode="decimal"
      {...field}
      onChangeText={(typed) => onChangeText(sanitizeRateInput(typed))}
    />
  )
}
