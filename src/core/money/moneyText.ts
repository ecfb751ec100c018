import { type AmountMinor, formatMinor } from './money'

/** No-break space, between a number and its currency code. */
export const NBSP = '\u00a0'
/** Narrow no-break space, between Russian digit groups. */
export const NNBSP = '\u202f'
/** The minus sign of every displayed number. */
export const MINUS = '\u2212'

type Locale = 'ru' | 'en'

/** How each interface language writes numbers. */
export const SEPARATORS: Record<Locale, { group: string; decimal: string }> = {
  ru: { group: NNBSP, decimal: ',' },
  en: { group: ',', decimal: '.' },
}

type PartsOptions = {
  locale?: Locale
  /** "always" also marks amounts above zero, with a plus. */
  sign?: 'negative' | 'always'
}

/** An amount as the user sees it: "−1,234.50 USD". */
export function formatMoney(
  amount: AmountMinor,
  currency: string,
  { withCode = true, ...options }: PartsOptions & { withCode?: boolean } = {},
): string {
  const { number, code } = formatMoneyParts(amount, currency, options)
  return withCode ? number + NBSP + code : number
}

/** A displayed amount with its number and its code apart. */
export function formatMoneyParts(
  amount: AmountMinor,
  currency: string,
  { locale = 'en', sign = 'negative' }: PartsOptions = {},
): { number: string; code: string } {
  const { group, decimal } = SEPARATORS[locale]
  const [whole = '', fraction] = formatMinor(Math.abs(amount), currency).split('.')
  const digits = groupInteger(whole, group) + (fraction ? decimal + fraction : '')
  return { number: signMark(amount, sign) + digits, code: currencyCode(currency) }
}

/** Splits a displayed number before its decimal separator. */
export function splitFraction(text: string, locale: Locale): { int: string; frac: string } {
  const at = text.lastIndexOf(SEPARATORS[locale].decimal)
  return at < 0 ? { int: text, frac: '' } : { int: text.slice(0, at), frac: text.slice(at) }
}

/** A currency code as it is displayed. */
export function currencyCode(currency: string): string {
  return currency.toUpperCase()
}

/** The part of a whole in whole percent, halves away from zero; null for a whole of 0. */
export function percentOf(part: number, whole: number): number | null {
  if (!Number.isSafeInteger(part) || !Number.isSafeInteger(whole)) {
    throw new RangeError('percentOf: part and whole must be safe integers')
  }
  if (whole === 0) return null
  const size = BigInt(Math.abs(whole))
  const percent = Number((BigInt(Math.abs(part)) * 200n + size) / (size * 2n))
  return percent === 0 || part < 0 === whole < 0 ? percent : -percent
}

/** The parts in whole percent that add up to exactly 100; null when there is nothing to share. */
export function percentShares(parts: readonly number[]): number[] | null {
  if (!parts.every(Number.isSafeInteger)) {
    throw new RangeError('percentShares: parts must be safe integers')
  }
  const sum = parts.reduce((total, part) => total + BigInt(part), 0n)
  if (sum === 0n || parts.some((part) => part < 0)) return null

  const shares = parts.map((part, position) => {
    const hundredfold = BigInt(part) * 100n
    return { part, position, percent: Number(hundredfold / sum), rest: hundredfold % sum }
  })
  const missing = 100 - shares.reduce((total, { percent }) => total + percent, 0)
  // What rounding down left over goes to the largest remainders.
  const byRest = [...shares].sort(
    (a, b) => compare(b.rest, a.rest) || b.part - a.part || a.position - b.position,
  )
  for (const share of byRest.slice(0, missing)) share.percent += 1
  return shares.map(({ percent }) => percent)
}

function groupInteger(digits: string, separator: string): string {
  return digits.replace(/\B(?=([0-9]{3})+$)/g, separator)
}

function signMark(amount: AmountMinor, sign: 'negative' | 'always'): string {
  if (amount < 0) return MINUS
  return sign === 'always' && amount > 0 ? '+' : ''
}

function compare(a: bigint, b: bigint): number {
  return a === b ? 0 : a < b ? -1 : 1
}
