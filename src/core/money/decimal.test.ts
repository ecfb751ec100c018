/*
 * Checks exact decimal arithmetic on big integers, from reading and writing text through half-even
 * rounding to converted amounts and exchange rates. Most cases sit on a boundary: a tie, a carry
 * into a new digit, or the last digit that a stored rate can hold. Errors are compared by their
 * full message, so rewording one in the code breaks its test.
 */
import { describe, expect, it } from 'vitest'
import {
  amountByRate,
  crossRate,
  divideHalfEven,
  formatDecimal,
  invertRate,
  invertRateForStorage,
  isStorableRateString,
  mainAmountRoundsToZero,
  parseDecimal,
  parseRateInputString,
  rateFromAmounts,
  toRateString,
  toSignificant,
} from './decimal'

/**
 * Without a count the default of 12 digits applies.
 */
function significant(text: string, count?: number): string {
  const value = parseDecimal(text)
  return value ? formatDecimal(toSignificant(value, count)) : 'unreadable'
}

describe('decimals', () => {
  it.each([
    ['007.50', '7.5'],
    ['0.005', '0.005'],
    ['0.000', '0'],
    ['1500', '1500'],
  ])('reads %s and writes %s', (text, expected) => {
    const value = parseDecimal(text)
    expect(value && formatDecimal(value)).toBe(expected)
  })

  // The last text is a full-width digit one, which [0-9] does not match.
  it.each(['', '.', '1.', '.5', '+1', '1e3', '1,5', '1 000', '１'])('refuses "%s"', (text) => {
    expect(parseDecimal(text)).toBeNull()
  })

  // Rounding works on magnitudes and the sign is put back afterwards, so -25 / 10 gives -2 just as
  // 25 / 10 gives 2.
  it.each([
    [25n, 10n, 2n],
    [35n, 10n, 4n],
    [-25n, 10n, -2n],
    [35n, -10n, -4n],
    [-26n, -10n, 3n],
  ])('divides %i by %i half to even', (dividend, divisor, expected) => {
    expect(divideHalfEven(dividend, divisor)).toBe(expected)
  })

  it('divides nothing by zero', () => {
    expect(() => divideHalfEven(1n, 0n)).toThrow(new RangeError('divideHalfEven: деление на ноль'))
  })

  // The thirteenth digit 5 is a tie: ...012|5 keeps the even 2, while ...013|5 moves up to 4. In
  // 999999999999.5 the carry adds an integer digit, and in the 16-digit number the four dropped
  // digits come back as zeros.
  it.each([
    ['0.1234567890125', 12, '0.123456789012'],
    ['0.1234567890135', 12, '0.123456789014'],
    ['999999999999.5', 12, '1000000000000'],
    ['1234567890123456', 12, '1234567890120000'],
    ['0.95', 1, '1'],
  ])('rounds %s to %i digits', (text, count, expected) => {
    expect(significant(text, count)).toBe(expected)
  })

  it('needs at least one significant digit', () => {
    expect(() => significant('1', 0)).toThrow(new RangeError('toSignificant: n'))
  })
})

describe('amounts by rate', () => {
  // 1000 cents are 10 dollars, hence 1495 yen, which have no minor unit. Half a cent goes to 0 and
  // one and a half to 2. For -1 the result is a plain 0, not -0, because a bigint has no negative
  // zero.
  it.each([
    [1000, 'USD', 'JPY', '149.5', 1495],
    [1, 'USD', 'EUR', '0.5', 0],
    [3, 'USD', 'EUR', '0.5', 2],
    [-3, 'USD', 'EUR', '0.5', -2],
    [-1, 'usd', 'eur', '0.5', 0],
    [1000, 'EUR', 'USD', `1.085${'0'.repeat(37)}`, 1085],
  ])('converts %i %s to %s at %s', (amount, from, to, rate, expected) => {
    expect(amountByRate(amount, from, to, rate)).toBe(expected)
  })

  it.each([
    [1.5, '1', 'amountByRate: ожидается целое в минорных единицах'],
    [1, '0', 'amountByRate: курс должен быть положительной десятичной строкой'],
    [Number.MAX_SAFE_INTEGER, '2', 'amountByRate: результат вне безопасных целых'],
  ])('fails for %d at %s', (amount, rate, message) => {
    expect(() => amountByRate(amount, 'USD', 'EUR', rate)).toThrow(new RangeError(message))
  })

  it('tells when a rate would erase an amount', () => {
    expect(mainAmountRoundsToZero(1, 'USD', 'EUR', '0.5')).toBe(true)
    expect(mainAmountRoundsToZero(3, 'USD', 'EUR', '0.5')).toBe(false)
    // Zero stays zero at any rate, so nothing is lost and the answer is false.
    expect(mainAmountRoundsToZero(0, 'USD', 'EUR', '0.5')).toBe(false)
  })
})

describe('rates', () => {
  it('crosses and inverts to 12 significant digits', () => {
    // The result is the second rate divided by the first: 100 / 90, cut to 12 significant digits.
    expect(crossRate('90', '100')).toBe('1.11111111111')
    expect(crossRate('0.92', '107.8')).toBe('117.173913043')
    expect(crossRate('7', '7.0')).toBe('1')
    expect(invertRate('3')).toBe('0.333333333333')
    expect(() => crossRate('1', '0')).toThrow(
      new RangeError('crossRate: курс должен быть положительной десятичной строкой'),
    )
  })

  // For 30000, 20 significant digits would need 24 decimals, so a second rounding brings them to
  // the 20 that fit, leaving 16 threes after four zeros.
  it.each([
    ['3', '0.33333333333333333333'],
    ['7', '0.14285714285714285714'],
    ['30000', '0.00003333333333333333'],
    ['0.00000001', '100000000'],
    ['50000000000000000000', '0.00000000000000000002'],
  ])('inverts %s for storage', (rate, expected) => {
    expect(invertRateForStorage(rate)).toBe(expected)
  })

  it('refuses an inverse too small to store', () => {
    // The inverse is 10^-23, which rounds to 0 at 20 decimals, and a zero rate must not be
    // returned.
    expect(() => invertRateForStorage(`1${'0'.repeat(23)}`)).toThrow(
      new RangeError('invertRateForStorage: обратный курс меньше 1e-20'),
    )
  })

  it('finds the rate between two amounts', () => {
    expect(rateFromAmounts(1085, 1000, 'EUR', 'USD')).toBe('1.085')
    // The amounts are in minor units: 15000 yen for 100 cents is 15000 yen per dollar, not 150.
    expect(rateFromAmounts(15000, 100, 'USD', 'JPY')).toBe('15000')
    expect(rateFromAmounts(1, 3, 'USD', 'EUR')).toBe('0.333333333333')
    expect(() => rateFromAmounts(0, 1, 'USD', 'EUR')).toThrow(
      new RangeError('rateFromAmounts: суммы должны быть больше нуля'),
    )
  })

  it('tells which texts a record may store', () => {
    // These reach the limits of 12 integer and 20 fraction digits; the longer texts below exceed
    // them by one. Zeros fail because a rate needs a digit other than 0.
    const storable = ['1.5', '000000000001', `0.${'0'.repeat(19)}1`]
    const others = ['0', '0.0', '1.', '.5', ' 1', '1234567890123', `0.${'0'.repeat(20)}1`, '1\n']
    expect([...storable, ...others].filter(isStorableRateString)).toEqual(storable)
  })

  // A missing side of the separator is filled with 0, so "5." is read as 5.0 and written as 5. A
  // lone comma is a decimal separator, but a comma and a point together are refused rather than
  // read as thousands.
  it.each([
    [' 1,085 ', '1.085'],
    ['.5', '0.5'],
    ['5.', '5'],
    ['3.14159265358979', '3.14159265359'],
    ['0,0', null],
    ['1,000.5', null],
    ['-1', null],
    ['', null],
  ])('reads the typed rate "%s"', (text, expected) => {
    expect(parseRateInputString(text)).toBe(expected)
  })

  it('reads written rates strictly', () => {
    expect(toRateString('1.50')).toBe('1.5')
    expect(toRateString('1,5')).toBeNull()
  })
})
