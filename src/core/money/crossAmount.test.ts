/*
 * Checks how an operation in one currency is charged to an account in another, and how the
 * original kept beside the charge is read back, rescaled and compared with it. A refused amount or
 * rate comes back as a result with a reason, while an argument that breaks the integer rule
 * throws. Some cases rest on the order of the checks, such as an unreadable rate that goes unread
 * between equal currencies.
 */
import { describe, expect, it } from 'vitest'
import {
  expenseAmountMinor,
  isOriginalConsistent,
  originalTolerance,
  rescaleDebited,
  resolveCrossAmount,
  transactionOriginalOf,
} from './crossAmount'

describe('resolveCrossAmount', () => {
  // One won at 0.00069 is 0.069 cents, which rounds to 0 and is refused as too small. One cent
  // debited as 10^13 yen implies a rate of 10^15, whose 16 integer digits exceed the 12 that a
  // stored rate may have.
  it.each([
    [1000, 'EUR', 'USD', { rate: '1,085' }, { ok: true, amount: 1085, fxRateAudit: '1.085' }],
    [1000, 'EUR', 'USD', { debitedMinor: 1090 }, { ok: true, amount: 1090, fxRateAudit: '1.09' }],
    [1000, 'EUR', 'eur', { rate: 'abc' }, { ok: true, amount: 1000, fxRateAudit: '1' }],
    [1000, 'EUR', 'USD', { rate: '0' }, { ok: false, reason: 'bad_rate' }],
    [1000, 'EUR', 'USD', { debitedMinor: 0 }, { ok: false, reason: 'too_small' }],
    [0, 'EUR', 'USD', { rate: '1' }, { ok: false, reason: 'too_small' }],
    [1, 'KRW', 'USD', { rate: '0.00069' }, { ok: false, reason: 'too_small' }],
    [1, 'USD', 'JPY', { debitedMinor: 10 ** 13 }, { ok: false, reason: 'bad_rate' }],
  ])('charges %i %s to a %s account by %o', (amount, from, to, basis, expected) => {
    expect(resolveCrossAmount(amount, from, to, basis)).toEqual(expected)
  })

  it('fails for a fraction of a minor unit', () => {
    expect(() => resolveCrossAmount(1.5, 'EUR', 'USD', { rate: '1' })).toThrow(
      new Error('resolveCrossAmount: originalMinor is not an integer'),
    )
  })
})

it('rescales a debited amount', () => {
  // 1085 * 1500 / 1000 is 1627.5, a tie that goes to the even 1628.
  expect(rescaleDebited(1085, 1000, 1500)).toBe(1628)
  expect(rescaleDebited(1085, 1000, 2000)).toBe(2170)
  expect(() => rescaleDebited(1085, 0, 1)).toThrow(
    new Error('rescaleDebited: oldOriginal must be positive'),
  )
})

describe('originals', () => {
  const row = {
    amount: 1085,
    currency: 'USD',
    originalAmount: 1000,
    originalCurrency: 'EUR',
    originalFxRate: '1.085',
  }

  it('tells a missing original from a damaged one', () => {
    expect(transactionOriginalOf({ originalAmount: null })).toBeNull()
    expect(transactionOriginalOf({ originalAmount: 5 })).toBe('partial')
    expect(transactionOriginalOf(row)).toEqual({ amount: 1000, currency: 'EUR', fxRate: '1.085' })
  })

  // For 10^12 the quotient is 10^14 / (2 * 10^10) = 5000, and the extra unit makes 5001. For 1000
  // it is far below 1 but is rounded up to 1, which gives 2.
  it.each([
    [1000, 'EUR', 'USD', 2],
    [10 ** 12, 'EUR', 'USD', 5001],
    [0, 'EUR', 'USD', 1],
    [10 ** 6, 'JPY', 'USD', 2],
  ])('tolerates for %i %s in %s a difference of %i', (amount, from, to, expected) => {
    expect(originalTolerance(amount, from, to)).toBe(expected)
  })

  // The tolerance for this row is 2, so 1087 still agrees with the expected 1085 and 1088 does
  // not. An original in the account's own currency is refused, in whatever case it is written.
  it.each([
    [{}, true],
    [{ amount: 1087 }, true],
    [{ amount: 1088 }, false],
    [{ originalCurrency: 'usd' }, false],
    [{ originalFxRate: '1,085' }, false],
    [{ originalFxRate: null }, false],
  ])('with %o is consistent: %s', (change, expected) => {
    expect(isOriginalConsistent({ ...row, ...change })).toBe(expected)
  })
})

it.each([
  [{ amount: 1250 }, { ok: true, minor: 1250 }],
  [{ amountText: '12.50' }, { ok: true, minor: 1250 }],
  [{ amountText: '12,50' }, { ok: false, reason: 'separator', maxFraction: null }],
  [{ amountText: '12.505' }, { ok: false, reason: 'fraction', maxFraction: 2 }],
  [{ amountText: '' }, { ok: false, reason: 'invalid', maxFraction: 2 }],
  [{ amountText: '-5' }, { ok: false, reason: 'invalid', maxFraction: null }],
  [{ amount: 1.5 }, { ok: false, reason: 'invalid', maxFraction: null }],
  [
    { amount: 1, amountText: '1' },
    { ok: false, reason: 'invalid', maxFraction: null },
  ],
  [{}, { ok: false, reason: 'invalid', maxFraction: null }],
])('reads the expense %o', (input, expected) => {
  expect(expenseAmountMinor(input, 'usd')).toEqual(expected)
  // The currency is tested before the input, so even an empty input reports the currency.
  expect(expenseAmountMinor(input, 'XXX')).toMatchObject({ reason: 'currency' })
})
