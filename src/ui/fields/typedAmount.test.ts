import { expect, test } from 'vitest'
import { parseAmount, parseBalance, parseLimit, parsePlanned } from './typedAmount'

const invalid = { ok: false, reason: 'invalid-amount' }

test.each([
  ['1,5', 'EUR', { ok: true, amount: 150 }],
  ['0', 'EUR', { ok: true, amount: 0 }],
  ['', 'EUR', invalid],
  ['-1', 'EUR', invalid],
  ['1.5', 'JPY', { ok: false, reason: 'fraction', maxFraction: 0 }],
])('"%s" %s as a planned amount', (text, currency, amount) => {
  expect(parsePlanned(text, currency)).toEqual(amount)
})

test('nothing can be planned, but not spent', () => {
  expect(parseAmount('0.01', 'EUR')).toEqual({ ok: true, amount: 1 })
  expect(parseAmount('0', 'EUR')).toEqual(invalid)
})

test('no text is no limit, which is not a limit of 0', () => {
  expect(parseLimit(' ', 'EUR')).toEqual({ ok: true, amount: null })
  expect(parseLimit('0', 'EUR')).toEqual({ ok: true, amount: 0 })
})

test('an account may hold nothing or owe', () => {
  expect(parseBalance(' ', 'EUR')).toEqual({ ok: true, amount: 0 })
  expect(parseBalance('-1,5', 'EUR')).toEqual({ ok: true, amount: -150 })
  expect(parseBalance('-', 'EUR')).toEqual(invalid)
})
