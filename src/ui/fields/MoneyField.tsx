import { useLayoutEffect, useRef } from 'react'
import { platformName } from '@/platform/device'
import { Field, type FieldProps } from './Field'
import { moneyInputMode, moneyKeyboardType } from './fieldRules'
import { limitMoneyTyping } from './moneyInput'

type MoneyFieldProps = Omit<FieldProps, 'value' | 'onChangeText'> & {
  value: string
  /** Receives the text after every change, with nothing the currency has no room for. */
  onChangeValue: (text: string) => void
  currency?: string | undefined
  allowNegative?: boolean
}

/** A field for an amount; the screen holds its text. */
export function MoneyField({
  value,
  onChangeValue,
  currency,
  allowNegative = false,
  ...field
}: MoneyFieldProps) {
  // Two keystrokes can arrive before the first is drawn: each is judged by the text accepted last.
  const latest = useRef(value)
  useLayoutEffect(() => {
    latest.current = value
  }, [value])

  return (
    <Field
      {...field}
      {...moneyInputMode(platformName, allowNegative)}
      keyboardType={moneyKeyboardType(platformName, allowNegative)}
      value={value}
      onChangeText={(typed) => {
        latest.current = limitMoneyTyping(latest.current, typed, currency, { allowNegative })
        onChangeValue(latest.current)
      }}
    />
  )
}
