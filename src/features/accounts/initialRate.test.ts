/*
 * Pins down which rate the form suggests for an opening balance and what the preview shows for
 * another main currency. The cases share one saved dollar account whose own rate leads into euros.
 */
import { expect, test } from 'vitest'
import { accountRecord } from '../../../testing/data/records'
import { initialPreview, suggestedRate } from './initialRate'

/**
 * The amounts fit the rate: 10,000 at 0.9 makes 9,000.
 */
const card = accountRecord({
  currency: 'USD',
  initialBalance: 10_000,
  initialFxRate: '0.90000000',
  initialBalanceMain: 9_000,
  initialMainCurrency: 'EUR',
})

test.for([
  ['a new account', undefined, 'USD', 'EUR', '1,25'],
  ['one in the main currency', undefined, 'EUR', 'EUR', ''],
  ['one without a main currency', undefined, 'USD', null, ''],
  ['a saved account', card, 'USD', 'EUR', '0,9'],
  ['a saved account in a new currency', card, 'GBP', 'EUR', '1,25'],
  ['a saved account after a change of main currency', card, 'USD', 'RUB', ''],
] as const)('%s is suggested its rate', ([, account, currency, mainCurrency, text]) => {
  // The day's 1.250 reads 1,25 in this locale, so 0,9 can only come from the account.
  const rate = suggestedRate({ account, currency, mainCurrency, dayRate: '1.250', locale: 'ru' })
  expect(rate).toBe(text)
})

// At 90, 10,000 becomes 900,000, while "before" repeats the stored euros.
test('the preview shows what counts now and what would', () => {
  expect(initialPreview(card, 'RUB', '90')).toEqual({
    ok: true,
    before: { amount: 9_000, currency: 'EUR' },
    after: { amount: 900_000, currency: 'RUB' },
  })
  expect(initialPreview(card, 'RUB', '999999999999')).toEqual({ ok: false, reason: 'invalid-rate' })
})
