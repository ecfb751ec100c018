import { expect, test } from 'vitest'
import { presetAmountInPeriod, resolveQuestionAmount } from './question'

test.each([
  // In the currency of the period a rate is never read.
  ['12,50', 'USD', 'usd', 'nonsense', { ok: true, amount: 1250 }],
  ['100', 'USD', 'JPY', '150,5', { ok: true, amount: 15050 }],
  ['', 'USD', 'USD', '', { ok: false, reason: 'invalid-amount' }],
  ['0', 'USD', 'USD', '', { ok: false, reason: 'invalid-amount' }],
  ['-5', 'USD', 'USD', '', { ok: false, reason: 'invalid-amount' }],
  ['1.234', 'USD', 'USD', '', { ok: false, reason: 'fraction', maxFraction: 2 }],
  ['1.5', 'JPY', 'USD', '0.01', { ok: false, reason: 'fraction', maxFraction: 0 }],
  ['100', 'USD', 'EUR', '', { ok: false, reason: 'invalid-rate' }],
  ['100', 'USD', 'EUR', '0', { ok: false, reason: 'invalid-rate' }],
  ['100', 'USD', 'EUR', '1234567890123', { ok: false, reason: 'invalid-rate' }],
  // The amount would come to nothing, and nothing can always be spent.
  ['0.01', 'USD', 'EUR', '0.1', { ok: false, reason: 'invalid-rate' }],
  ['90000000000000', 'USD', 'EUR', '999', { ok: false, reason: 'out-of-range' }],
])(
  '%s %s in %s at the rate "%s"',
  (amountStr, questionCurrency, periodCurrency, rateInput, result) => {
    expect(
      resolveQuestionAmount({ amountStr, questionCurrency, periodCurrency, rateInput }),
    ).toEqual(result)
  },
)

test('a saved amount is converted only where the currencies differ', () => {
  const convert = (periodCurrency: string, rate: string | null, amount = 1000) =>
    presetAmountInPeriod({ amount, questionCurrency: 'USD', periodCurrency, rate })
  expect(convert('USD', null)).toEqual({ ok: true, amount: 1000 })
  expect(convert('EUR', '0.9')).toEqual({ ok: true, amount: 900 })
  expect(convert('EUR', null)).toEqual({ ok: false, reason: 'no-rate' })
  expect(convert('EUR', '10', Number.MAX_SAFE_INTEGER)).toEqual({
    ok: false,
    reason: 'out-of-range',
  })
})
