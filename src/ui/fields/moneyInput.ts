import {
  type AmountMinor,
  currencyExponent,
  formatMinor,
  formatMoney,
  moneyFractionDigits,
  parseMoneyInput,
  SEPARATORS,
} from '@/core'
import type { DateLocale } from '@/i18n'

interface MoneyTypingOptions {
  readonly allowNegative?: boolean
}

/** The clean text of a typed amount; null when it is none. */
function sanitizeMoneyInput(
  text: string,
  { allowNegative = false }: MoneyTypingOptions = {},
): string | null {
  const [, sign = '', rest = ''] = /^([-−+]?)(.*)$/.exec(text.replace(/\s/g, '')) ?? []
  const negative = sign === '-' || sign === '−'
  if (negative && !allowNegative) return null
  if (!/^[0-9]*[.,]?[0-9]*$/.test(rest)) return null
  return (negative ? '-' : '') + rest
}

/** How many characters of a text are too many for the currency's decimals. */
function fractionExcess(text: string, exponent: number): number {
  const digits = moneyFractionDigits(text)
  if (digits < 0) return 0
  // Without decimals the separator itself is one character too many.
  return exponent === 0 ? digits + 1 : Math.max(0, digits - exponent)
}

/**
 * The text an amount field holds after a keystroke. A text that already has too many decimals,
 * as after a change of currency, may be shortened or edited, but its excess never grows.
 */
export function limitMoneyTyping(
  previous: string,
  typed: string,
  currency?: string,
  options?: MoneyTypingOptions,
): string {
  const clean = sanitizeMoneyInput(typed, options)
  if (clean === null) return previous
  const exponent = currencyExponent(currency ?? '')
  const excess = fractionExcess(clean, exponent)
  return excess === 0 || excess <= fractionExcess(previous, exponent) ? clean : previous
}

/** A number whose thousands are set apart, up to its decimal separator: "16,250." or "16.250,". */
const GROUPED_WHOLE = /^[0-9]{1,3}((,[0-9]{3})+\.|(\.[0-9]{3})+,)(?=[0-9])/

/** Keeps the digits and the first separator of a typed rate, but no mere grouping. */
export function sanitizeRateInput(text: string): string {
  const kept = text
    .replace(/[^0-9.,]/g, '')
    .replace(GROUPED_WHOLE, (whole) => whole.slice(0, -1).replace(/[.,]/g, '') + whole.slice(-1))
  const end = kept.search(/[.,]/) + 1
  return kept.slice(0, end) + kept.slice(end).replace(/[.,]/g, '')
}

/** An amount as the user would type it, to fill a form with. */
export function formatMinorForInput(
  amount: AmountMinor,
  currency: string,
  locale: DateLocale,
): string {
  return formatMinor(amount, currency).replace('.', SEPARATORS[locale].decimal)
}

/** What was typed, as amounts are displayed; null while it is no amount. */
export function formatTypedMoney(
  text: string,
  currency: string,
  locale: DateLocale,
): string | null {
  const parsed = parseMoneyInput(text, currency)
  return parsed.ok ? formatMoney(parsed.minor, currency, { locale }) : null
}

/** The message for an amount with more decimals than its currency has. */
export function moneyFractionError(maxFraction: number): {
  key: 'form.amountNoDecimals' | 'form.amountTooManyDecimals'
  params: { count: number }
} {
  return maxFraction <= 0
    ? { key: 'form.amountNoDecimals', params: { count: 0 } }
    : { key: 'form.amountTooManyDecimals', params: { count: maxFraction } }
}
