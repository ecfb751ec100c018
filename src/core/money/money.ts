/** A signed whole number of a currency's minor units, within the safe integers. */
export type AmountMinor = number

/** What typed money says: an amount, or why it is none and how many decimals the currency takes. */
export type MoneyInputResult =
  | { ok: true; minor: AmountMinor }
  | { ok: false; reason: 'empty' | 'invalid' | 'fraction'; maxFraction: number }

const EXPONENTS = new Map<string, number>([
  ...codes(0, 'BIF CLP DJF GNF ISK JPY KMF KRW PYG RWF UGX UYI VND VUV XAF XOF XPF'),
  ...codes(3, 'BHD IQD JOD KWD LYD OMR TND'),
  ...codes(4, 'CLF UYW'),
])

function codes(exponent: number, list: string): [string, number][] {
  return list.split(' ').map((code) => [code, exponent])
}

/** The number of decimals of a currency. */
export function currencyExponent(currency: string): number {
  return EXPONENTS.get(currency.toUpperCase()) ?? 2
}

type MoneyToken =
  'empty' | 'ambiguous' | 'invalid' | { negative: boolean; intPart: string; fracPart: string }

function tokenizeMoney(text: string | null | undefined): MoneyToken {
  const trimmed = text?.trim()
  if (!trimmed) return 'empty'
  const unsigned = trimmed.replace(/^[-+]/, '')
  // With two separators one of them would be grouping, and nobody can tell which.
  if (unsigned.split(/[.,]/).length > 2) return 'ambiguous'
  if (!isTypedNumber(unsigned)) return 'invalid'
  const [intPart = '', fracPart = ''] = unsigned.split(/[.,]/)
  return { negative: trimmed.startsWith('-'), intPart, fracPart }
}

/** Reads money as the user types it; surplus decimals are refused, never rounded. */
export function parseMoneyInput(
  text: string | null | undefined,
  currency: string,
): MoneyInputResult {
  const maxFraction = currencyExponent(currency)
  const token = tokenizeMoney(text)
  if (token === 'empty') return { ok: false, reason: 'empty', maxFraction }
  if (typeof token === 'string') return { ok: false, reason: 'invalid', maxFraction }
  const { negative, intPart, fracPart } = token
  if (fracPart.length > maxFraction) return { ok: false, reason: 'fraction', maxFraction }
  const magnitude = Number(intPart + fracPart.padEnd(maxFraction, '0'))
  if (!Number.isSafeInteger(magnitude)) return { ok: false, reason: 'invalid', maxFraction }
  return { ok: true, minor: withSign(magnitude, negative) }
}

/** Reads money from a text, rounding surplus decimals half to even; throws for anything else. */
export function parseToMinor(text: string | null | undefined, currency: string): AmountMinor {
  const token = tokenizeMoney(text)
  if (token === 'empty') throw new Error('parseToMinor: empty input')
  if (token === 'ambiguous') {
    throw new Error(`parseToMinor: ambiguous decimal separator in "${text}"`)
  }
  if (token === 'invalid') throw new Error(`parseToMinor: invalid numeric input "${text}"`)
  const { negative, intPart, fracPart } = token
  const exponent = currencyExponent(currency)
  const kept = Number(intPart + fracPart.slice(0, exponent).padEnd(exponent, '0'))
  const dropped = fracPart.slice(exponent)
  // A tie is a 5 with nothing but zeros after it.
  const roundsUp = /^50*$/.test(dropped) ? kept % 2 === 1 : dropped >= '5'
  return withSign(roundsUp ? kept + 1 : kept, negative)
}

/** The count of characters after the last separator of a typed text; -1 without a separator. */
export function moneyFractionDigits(text: string): number {
  const trimmed = text.trim()
  const separator = Math.max(trimmed.lastIndexOf('.'), trimmed.lastIndexOf(','))
  return separator < 0 ? -1 : trimmed.length - separator - 1
}

/** Whether a typed text has more decimals than the currency. */
export function exceedsMoneyFraction(text: string, currency: string): boolean {
  return moneyFractionDigits(text) > currencyExponent(currency)
}

/** The plain text of an amount, as an input field holds it: "-1234.50". */
export function formatMinor(amount: AmountMinor, currency: string): string {
  const exponent = currencyExponent(currency)
  const digits = String(Math.abs(amount)).padStart(exponent + 1, '0')
  const sign = amount < 0 ? '-' : ''
  if (exponent === 0) return sign + digits
  return `${sign}${digits.slice(0, -exponent)}.${digits.slice(-exponent)}`
}

/** A stored amount with the sign that its transaction gives it, for a transfer by the side seen. */
export function signedAmount(
  amount: AmountMinor,
  type: 'income' | 'expense' | 'transfer',
  side: 'source' | 'destination' = 'source',
): AmountMinor {
  const comesIn = type === 'income' || (type === 'transfer' && side === 'destination')
  return withSign(amount, !comesIn)
}

/** The nearest whole number; ties, within the error of a float, go to the even one. */
export function roundHalfEven(value: number): number {
  const magnitude = Math.abs(value)
  const floor = Math.floor(magnitude)
  const aboveTie = magnitude - floor - 0.5
  const isTie = Math.abs(aboveTie) <= Number.EPSILON
  const roundsUp = isTie ? floor % 2 === 1 : aboveTie > 0
  return withSign(roundsUp ? floor + 1 : floor, value < 0)
}

/** Converts by a float rate; stored amounts are converted exactly, by `amountByRate`. */
export function convertMinor(
  amount: AmountMinor,
  from: string,
  to: string,
  rate: number,
): AmountMinor {
  // The service computes the same floats, so the order of the operations matters.
  const converted = (amount * rate * 10 ** currencyExponent(to)) / 10 ** currencyExponent(from)
  return roundHalfEven(converted)
}

/** `convertMinor` into the main currency. */
export const convertToMain = convertMinor

/** The number that begins the text, or NaN. */
export function fxRateFromString(text: string): number {
  return Number.parseFloat(text)
}

/** A float rate with exactly 8 decimals. */
export function fxRateToString(rate: number): string {
  return rate.toFixed(8)
}

/** Whether a float rate survives being written with 8 decimals and at most 10 digits before them. */
export function isStorableFxRate(rate: number): boolean {
  const text = fxRateToString(rate)
  return /^[0-9]{1,10}\.[0-9]{8}$/.test(text) && fxRateFromString(text) > 0
}

/** Reads a typed rate as a float; null for anything but a plain number, 0 for zero. */
export function parseFxRateInput(text: string): number | null {
  const trimmed = text.trim()
  if (!isTypedNumber(trimmed)) return null
  return fxRateFromString(trimmed.replace(',', '.'))
}

/** Whether a trimmed text is digits with at most one point or comma. */
export function isTypedNumber(text: string): boolean {
  return /^([0-9]+[.,]?[0-9]*|[.,][0-9]+)$/.test(text)
}

/** Applies a sign without ever giving -0. */
function withSign(value: number, negative: boolean): number {
  return negative ? 0 - value : value
}
