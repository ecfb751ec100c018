import { type AmountMinor, currencyExponent, isTypedNumber } from './money'

/** An exact number of 0 or more: `digits` / 10^`scale`. */
export type Decimal = { digits: bigint; scale: number }

/** An exchange rate as plain decimal text: units of the target currency per unit of the source. */
export type RateString = string

/** Significant digits of every computed rate. */
export const RATE_SIGNIFICANT_DIGITS = 12
/** Most integer digits of a stored rate. */
export const RATE_MAX_INTEGER_DIGITS = 12
/** Most fraction digits of a stored rate. */
export const RATE_MAX_FRACTION_DIGITS = 20

const STORABLE_RATE = new RegExp(
  `^[0-9]{1,${RATE_MAX_INTEGER_DIGITS}}(\\.[0-9]{1,${RATE_MAX_FRACTION_DIGITS}})?$`,
)
const MAX_AMOUNT = BigInt(Number.MAX_SAFE_INTEGER)
const ONE: Decimal = { digits: 1n, scale: 0 }

/** Reads digits with an optional point; null for anything else. */
export function parseDecimal(text: string): Decimal | null {
  if (!/^[0-9]+(\.[0-9]+)?$/.test(text)) return null
  const [whole = '', fraction = ''] = text.split('.')
  return { digits: BigInt(whole + fraction), scale: fraction.length }
}

/** The shortest plain text of a decimal. */
export function formatDecimal(value: Decimal): string {
  const { digits, scale } = canonical(value)
  if (scale === 0) return String(digits)
  const text = String(digits).padStart(scale + 1, '0')
  return `${text.slice(0, -scale)}.${text.slice(-scale)}`
}

/** The quotient rounded to a whole number, ties to the even one, alike on both sides of zero. */
export function divideHalfEven(dividend: bigint, divisor: bigint): bigint {
  if (divisor === 0n) throw new RangeError('divideHalfEven: деление на ноль')
  const size = magnitude(divisor)
  const quotient = magnitude(dividend) / size
  const twiceRest = (magnitude(dividend) % size) * 2n
  const roundsUp = twiceRest > size || (twiceRest === size && quotient % 2n === 1n)
  const rounded = roundsUp ? quotient + 1n : quotient
  return dividend < 0n === divisor < 0n ? rounded : -rounded
}

/** The decimal rounded half to even to at most `count` significant digits. */
export function toSignificant(value: Decimal, count = RATE_SIGNIFICANT_DIGITS): Decimal {
  if (!Number.isInteger(count) || count < 1) throw new RangeError('toSignificant: n')
  const surplus = digitCount(value.digits) - count
  if (surplus <= 0) return canonical(value)
  return scaled(divideHalfEven(value.digits, pow10(surplus)), value.scale - surplus)
}

/** An amount converted into another currency, exactly and half to even. */
export function amountByRate(
  amount: AmountMinor,
  from: string,
  to: string,
  rate: RateString,
): AmountMinor {
  if (!Number.isSafeInteger(amount)) {
    throw new RangeError('amountByRate: ожидается целое в минорных единицах')
  }
  const { digits, scale } = positiveRate(rate, 'amountByRate')
  const converted = divideHalfEven(
    BigInt(amount) * digits * pow10(currencyExponent(to)),
    pow10(scale + currencyExponent(from)),
  )
  if (magnitude(converted) > MAX_AMOUNT) {
    throw new RangeError('amountByRate: результат вне безопасных целых')
  }
  return Number(converted)
}

/** Whether the rate would turn an amount that is not zero into zero. */
export function mainAmountRoundsToZero(
  amount: AmountMinor,
  from: string,
  to: string,
  rate: RateString,
): boolean {
  return amount !== 0 && amountByRate(amount, from, to, rate) === 0
}

/** The rate between two currencies whose rates per one unit of a common base are known. */
export function crossRate(fromPerBase: RateString, toPerBase: RateString): RateString {
  const to = positiveRate(toPerBase, 'crossRate')
  const from = positiveRate(fromPerBase, 'crossRate')
  return formatDecimal(divideToSignificant(to, from, RATE_SIGNIFICANT_DIGITS))
}

/** The rate of the opposite direction. */
export function invertRate(rate: RateString): RateString {
  const inverse = divideToSignificant(
    ONE,
    positiveRate(rate, 'invertRate'),
    RATE_SIGNIFICANT_DIGITS,
  )
  return formatDecimal(inverse)
}

/** The rate of the opposite direction with all the digits that a stored rate can hold. */
export function invertRateForStorage(rate: RateString): RateString {
  const inverse = divideToSignificant(
    ONE,
    positiveRate(rate, 'invertRateForStorage'),
    RATE_MAX_FRACTION_DIGITS,
  )
  const surplus = inverse.scale - RATE_MAX_FRACTION_DIGITS
  if (surplus <= 0) return formatDecimal(inverse)
  const digits = divideHalfEven(inverse.digits, pow10(surplus))
  if (digits === 0n) {
    throw new RangeError('invertRateForStorage: обратный курс меньше 1e-20')
  }
  return formatDecimal({ digits, scale: RATE_MAX_FRACTION_DIGITS })
}

/** The rate at which the source amount became the target amount. */
export function rateFromAmounts(
  target: AmountMinor,
  source: AmountMinor,
  from: string,
  to: string,
): RateString {
  if (!Number.isSafeInteger(target) || !Number.isSafeInteger(source)) {
    throw new RangeError('rateFromAmounts: ожидается целое в минорных единицах')
  }
  if (target <= 0 || source <= 0) {
    throw new RangeError('rateFromAmounts: суммы должны быть больше нуля')
  }
  const rate = divideToSignificant(
    { digits: BigInt(target), scale: currencyExponent(to) },
    { digits: BigInt(source), scale: currencyExponent(from) },
    RATE_SIGNIFICANT_DIGITS,
  )
  return formatDecimal(rate)
}

/** A decimal text as a computed rate; null when it is no positive decimal. */
export function toRateString(text: string): RateString | null {
  const value = parseDecimal(text)
  return value && value.digits > 0n ? formatDecimal(toSignificant(value)) : null
}

/** Whether a record may store the text as its rate. */
export function isStorableRateString(text: string): boolean {
  return STORABLE_RATE.test(text) && /[1-9]/.test(text)
}

/** Reads a rate as the user types it, with a point or a comma; null when it is none. */
export function parseRateInputString(text: string): RateString | null {
  const trimmed = text.trim()
  if (!isTypedNumber(trimmed)) return null
  const [whole = '', fraction = ''] = trimmed.split(/[.,]/)
  return toRateString(`${whole || '0'}.${fraction || '0'}`)
}

/** 10 to the given power. */
export function pow10(exponent: number): bigint {
  return 10n ** BigInt(exponent)
}

function positiveRate(rate: RateString, operation: string): Decimal {
  const value = parseDecimal(rate)
  if (!value || value.digits === 0n) {
    throw new RangeError(`${operation}: курс должен быть положительной десятичной строкой`)
  }
  return value
}

/** a / b rounded half to even to `count` significant digits; b is not zero. */
function divideToSignificant(a: Decimal, b: Decimal, count: number): Decimal {
  if (a.digits === 0n) return canonical(a)
  const dividend = a.digits * pow10(b.scale)
  const divisor = b.digits * pow10(a.scale)
  // The quotient's first digit stands at the difference of the lengths or one place lower.
  let shift = count - (digitCount(dividend) - digitCount(divisor))
  const leading = shiftedQuotient(dividend, divisor, shift, (x, y) => x / y)
  if (digitCount(leading) > count) shift -= 1
  return scaled(shiftedQuotient(dividend, divisor, shift, divideHalfEven), shift)
}

/** Divides after moving the dividend's point by `shift` places. */
function shiftedQuotient(
  dividend: bigint,
  divisor: bigint,
  shift: number,
  divide: (dividend: bigint, divisor: bigint) => bigint,
): bigint {
  return shift >= 0
    ? divide(dividend * pow10(shift), divisor)
    : divide(dividend, divisor * pow10(-shift))
}

/** The canonical decimal of digits / 10^scale, where the scale may be negative. */
function scaled(digits: bigint, scale: number): Decimal {
  return scale < 0 ? { digits: digits * pow10(-scale), scale: 0 } : canonical({ digits, scale })
}

function canonical({ digits, scale }: Decimal): Decimal {
  let kept = digits
  let places = scale
  while (places > 0 && kept % 10n === 0n) {
    kept /= 10n
    places -= 1
  }
  return { digits: kept, scale: places }
}

function digitCount(value: bigint): number {
  return String(value).length
}

function magnitude(value: bigint): bigint {
  return value < 0n ? -value : value
}
