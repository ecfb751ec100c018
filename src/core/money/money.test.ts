/*
 * Pins money in minor units from typed text to whole number and back. The strict reader refuses
 * surplus decimals, while the lenient one rounds them half to even and throws on anything
 * unreadable. Further cases cover plain formatting, transaction signs and float rates. The tables
 * share no state, so their order does not matter.
 */
import { describe, expect, it } from 'vitest'
import {
  convertMinor,
  exceedsMoneyFraction,
  formatMinor,
  fxRateToString,
  isStorableFxRate,
  moneyFractionDigits,
  parseFxRateInput,
  parseMoneyInput,
  parseToMinor,
  roundHalfEven,
  signedAmount,
} from './money'

describe('typed money', () => {
  it.each([
    ['1,5', 'USD', 150],
    ['5.', 'USD', 500],
    [' -.5 ', 'usd', -50],
    ['+5', 'USD', 500],
    ['-0', 'USD', 0],
    ['90071992547409.91', 'USD', Number.MAX_SAFE_INTEGER],
    ['12', 'JPY', 12],
    ['1.234', 'KWD', 1234],
    ['0.0001', 'CLF', 1],
  ])('reads %s in %s', (text, currency, minor) => {
    expect(parseMoneyInput(text, currency)).toEqual({ ok: true, minor })
  })

  // Two separators count as "invalid" here, since the reason type has no "ambiguous".
  // 90071992547409.92 would give 9007199254740992, one past the largest safe integer. "12.0" fails
  // for JPY although its decimal is zero, because the length of the fraction decides, not its
  // value.
  it.each([
    ['', 'USD', 'empty', 2],
    [' \u00a0', 'USD', 'empty', 2],
    ['1,000.50', 'USD', 'invalid', 2],
    ['1 000', 'USD', 'invalid', 2],
    ['- 5', 'USD', 'invalid', 2],
    ['--5', 'USD', 'invalid', 2],
    ['\u22125', 'USD', 'invalid', 2],
    ['.', 'USD', 'invalid', 2],
    ['-', 'USD', 'invalid', 2],
    ['90071992547409.92', 'USD', 'invalid', 2],
    ['1.234', 'USD', 'fraction', 2],
    ['12.0', 'JPY', 'fraction', 0],
  ])('refuses "%s" in %s as %s', (text, currency, reason, maxFraction) => {
    expect(parseMoneyInput(text, currency)).toEqual({ ok: false, reason, maxFraction })
  })

  // In 1.005 the kept 100 is even, so the tie stays; in 1.015 the kept 101 is odd and becomes 102.
  // 1.0051 drops "51", which is above a tie, and rounds up regardless of parity.
  it.each([
    ['1.005', 'USD', 100],
    ['1.015', 'USD', 102],
    ['1.0051', 'USD', 101],
    ['-1.005', 'USD', -100],
    ['1.004999', 'USD', 100],
    ['2.5', 'JPY', 2],
    ['3.5', 'JPY', 4],
  ])('rounds %s %s to minor units', (text, currency, minor) => {
    expect(parseToMinor(text, currency)).toBe(minor)
  })

  it.each([
    [' ', 'parseToMinor: empty input'],
    ['1,0.0 ', 'parseToMinor: ambiguous decimal separator in "1,0.0 "'],
    ['abc', 'parseToMinor: invalid numeric input "abc"'],
  ])('fails for "%s"', (text, message) => {
    expect(() => parseToMinor(text, 'USD')).toThrow(new Error(message))
  })

  it('counts the decimals typed so far', () => {
    // Only the last separator counts, so "1.000,5" has one decimal; -1 tells "12" apart from "12.
    // ", which has 0.
    expect(['12,345', '12', '12. ', '1.000,5'].map(moneyFractionDigits)).toEqual([3, -1, 0, 1])
    expect(exceedsMoneyFraction('1.234', 'USD')).toBe(true)
    expect(exceedsMoneyFraction('1.234', 'KWD')).toBe(false)
  })
})

describe('amounts', () => {
  it.each([
    [0, 'USD', '0.00'],
    [0, 'JPY', '0'],
    [-5, 'USD', '-0.05'],
    [12345, 'CLF', '1.2345'],
    [Number.MAX_SAFE_INTEGER, 'USD', '90071992547409.91'],
  ])('writes %i %s as %s', (amount, currency, expected) => {
    expect(formatMinor(amount, currency)).toBe(expected)
  })

  it('signs by the transaction', () => {
    expect(signedAmount(500, 'income')).toBe(500)
    expect(signedAmount(500, 'expense')).toBe(-500)
    expect(signedAmount(500, 'transfer')).toBe(-500)
    expect(signedAmount(500, 'transfer', 'destination')).toBe(500)
    // `toBe` tells 0 from -0, so this fails if the sign is applied by plain negation.
    expect(signedAmount(0, 'expense')).toBe(0)
  })

  // 2.5000000000000004 is the next float after 2.5, about 4.4e-16 above the tie and outside the
  // tolerance of `Number.EPSILON`, so it rounds up.
  it.each([
    [2.5, 2],
    [3.5, 4],
    [-2.5, -2],
    [-0.5, 0],
    [2.5000000000000004, 3],
    [-2.6, -3],
  ])('rounds %d to %i', (value, expected) => {
    expect(roundHalfEven(value)).toBe(expected)
  })

  it('converts by float rates', () => {
    expect(convertMinor(1000, 'EUR', 'USD', 1.085)).toBe(1085)
    // 333 × 149.5 / 100 is 497.835, which rounds to 498 whole yen.
    expect(convertMinor(333, 'USD', 'JPY', 149.5)).toBe(498)
  })

  it('writes and reads float rates', () => {
    expect(fxRateToString(1)).toBe('1.00000000')
    // Only the first rate fits: 0.000000004 is written as zero, 1e10 needs 11 digits before the
    // point, and the last two are not written as digits.
    const rates = [9999999999.99, 0.000000004, 1e10, Number.NaN, Number.POSITIVE_INFINITY]
    expect(rates.filter(isStorableFxRate)).toEqual([9999999999.99])
    expect(['1,5', '.5', '0', '1e3', '-1', ''].map(parseFxRateInput)).toEqual([
      1.5,
      0.5,
      0,
      null,
      null,
      null,
    ])
  })
})
