/*
 * Pins amounts as the user sees them, with their separators, signs and codes, and the whole
 * percentages shown beside them. Expected strings spell out the no-break spaces and the minus sign
 * as escapes, because they look like ordinary characters in an editor.
 */
import { describe, expect, it } from 'vitest'
import { formatMoney, formatMoneyParts, percentOf, percentShares, splitFraction } from './moneyText'

describe('displayed money', () => {
  it.each([
    [-123456789, 'USD', {}, '\u22121,234,567.89\u00a0USD'],
    [123456, 'usd', {}, '1,234.56\u00a0USD'],
    [1234, 'JPY', { withCode: false }, '1,234'],
    [0, 'USD', { sign: 'always' }, '0.00\u00a0USD'],
    [500, 'USD', { sign: 'always' }, '+5.00\u00a0USD'],
    [-123456789, 'USD', { locale: 'ru' }, '\u22121\u202f234\u202f567,89\u00a0USD'],
    [5, 'KWD', { locale: 'ru', withCode: false }, '0,005'],
  ] as const)('writes %i %s with %o', (amount, currency, options, expected) => {
    expect(formatMoney(amount, currency, options)).toBe(expected)
  })

  it('gives the parts of an amount', () => {
    expect(formatMoneyParts(100, 'gbp')).toEqual({ number: '1.00', code: 'GBP' })
    expect(splitFraction('1,234.50', 'en')).toEqual({ int: '1,234', frac: '.50' })
    expect(splitFraction('1\u202f234,50', 'ru')).toEqual({ int: '1\u202f234', frac: ',50' })
    expect(splitFraction('1,234', 'en')).toEqual({ int: '1,234', frac: '' })
  })
})

describe('percentages', () => {
  // For 1 of 8 the integer sum is (200 + 8) / 16 = 13, so 12.5 rounds up. A small negative share
  // must give 0 and not -0, which `toBe` would reject.
  it.each([
    [1, 8, 13],
    [-1, 8, -13],
    [-1, -8, 13],
    [1, 201, 0],
    [-1, 300, 0],
    [3, 2, 150],
    [5, 0, null],
  ])('%i of %i is %s', (part, whole, expected) => {
    expect(percentOf(part, whole)).toBe(expected)
  })

  // 1 and 7 round down to 12 and 87 with equal remainders, so the missing point goes to the larger
  // part. Six equal parts get 16 each, and the 4 points left go to the earliest positions.
  it.each([
    [
      [1, 1, 1],
      [34, 33, 33],
    ],
    [
      [1, 7],
      [12, 88],
    ],
    [
      [1, 1, 1, 1, 1, 1],
      [17, 17, 17, 17, 16, 16],
    ],
    [
      [0, 5],
      [0, 100],
    ],
    [[0, 0], null],
    [[], null],
    [[5, -1], null],
  ])('shares %j', (parts, expected) => {
    expect(percentShares(parts)).toEqual(expected)
  })

  it('fails beyond the safe integers', () => {
    expect(() => percentOf(2 ** 53, 1)).toThrow(
      new RangeError('percentOf: part and whole must be safe integers'),
    )
    expect(() => percentShares([0.5])).toThrow(
      new RangeError('percentShares: parts must be safe integers'),
    )
  })
})
