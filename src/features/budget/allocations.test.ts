/*
 * Checks how typed text turns into minor units or a refusal.
 */
import { expect, test } from 'vitest'
import { parseLimit, parsePlanned } from './allocations'

// EUR has two decimals, so "1,5" gives 150; JPY has none, so "1.5" is refused as a fraction.
test.each([
  ['1,5', 'EUR', { ok: true, amount: 150 }],
  ['0', 'EUR', { ok: true, amount: 0 }],
  ['', 'EUR', { ok: false, reason: 'invalid-amount' }],
  ['-1', 'EUR', { ok: false, reason: 'invalid-amount' }],
  ['1.5', 'JPY', { ok: false, reason: 'fraction', maxFraction: 0 }],
])('"%s" %s as a planned amount', (text, currency, amount) => {
  expect(parsePlanned(text, currency)).toEqual(amount)
})

test('no text is no limit, which is not a limit of 0', () => {
  expect(parseLimit(' ', 'EUR')).toEqual({ ok: true, amount: null })
  expect(parseLimit('0', 'EUR')).toEqual({ ok: true, amount: 0 })
})
