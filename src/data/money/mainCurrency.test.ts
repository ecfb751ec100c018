import { expect, it } from 'vitest'
import { mainCurrencyOf, mainCurrencyState } from './mainCurrency'

it.each([
  [undefined, { status: 'missing' }, null],
  ['', { status: 'missing' }, null],
  ['rub', { status: 'ok', code: 'RUB' }, 'RUB'],
  ['XYZ', { status: 'unrecognized', raw: 'XYZ' }, null],
])('reads the main currency %s', (stored, state, code) => {
  expect(mainCurrencyState(stored)).toEqual(state)
  expect(mainCurrencyOf(stored)).toBe(code)
})
