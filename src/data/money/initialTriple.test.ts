import { expect, it } from 'vitest'
import { initialTriple } from './initialTriple'

const NOTHING = [null, null, null]

it.each([
  ['an empty account', 0, 'USD', '0.9', NOTHING],
  ['the main currency', 5_000, 'eur', null, ['1.00000000', 5_000, 'EUR']],
  ['an unknown rate', 5_000, 'USD', null, NOTHING],
  ['a debt, half to even', -1_005, 'USD', '0.5', ['0.5', -502, 'EUR']],
])('states an opening balance in the main currency: %s', (_, balance, currency, rate, expected) => {
  const triple = initialTriple(balance, currency, 'EUR', rate)
  expect([triple.initialFxRate, triple.initialBalanceMain, triple.initialMainCurrency]).toEqual(
    expected,
  )
})
