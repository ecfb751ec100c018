import { expect, test } from 'vitest'
import {
  formatMinorForInput,
  formatTypedMoney,
  limitMoneyTyping,
  sanitizeRateInput,
} from './moneyInput'

test.each([
  ['USD', '12.34', '12.345', '12.34'],
  // Too many decimals already: they may be edited or shortened, but not grow.
  ['USD', '12.345', '12.3456', '12.345'],
  ['USD', '12.345', '12.346', '12.346'],
  ['USD', '12.345', '12.34', '12.34'],
  ['JPY', '12', '12.', '12'],
  ['JPY', '12.5', '12.', '12.'],
  ['JPY', '12.', '12', '12'],
  ['KWD', '1.23', '1.234', '1.234'],
  ['KWD', '1.234', '1.2345', '1.234'],
  [undefined, '1.2', '1.23', '1.23'],
  [undefined, '1.23', '1.234', '1.23'],
  ['USD', '', '1\u202f234,56', '1234,56'],
  ['USD', '1', '1,234.5', '1'],
  ['USD', '1', '1a', '1'],
  ['USD', '5', '-5', '5'],
  ['USD', '5', '+5', '5'],
  ['USD', '5', '', ''],
  ['USD', '', '.', '.'],
  ['USD', '', '007', '007'],
])('%s: "%s", typed "%s", holds "%s"', (currency, previous, typed, held) => {
  expect(limitMoneyTyping(previous, typed, currency)).toBe(held)
})

test('a minus of either kind is taken only where it is allowed', () => {
  expect(limitMoneyTyping('', '−5', 'USD', { allowNegative: true })).toBe('-5')
  expect(limitMoneyTyping('', '-', 'USD', { allowNegative: true })).toBe('-')
})

test.each([
  ['1.2.3', '1.23'],
  ['x1,5y', '1,5'],
  ['-2', '2'],
  ['12', '12'],
  ['.5', '.5'],
  // Pasted with the thousands apart, it must not become a thousandth.
  ['16,250.50', '16250.50'],
  ['1.016.250,5', '1016250,5'],
])('the rate "%s" is cleaned to "%s"', (typed, clean) => {
  expect(sanitizeRateInput(typed)).toBe(clean)
})

test('amounts fill a form and are echoed in the language of the user', () => {
  expect(formatMinorForInput(123_450, 'USD', 'ru')).toBe('1234,50')
  expect(formatMinorForInput(1500, 'JPY', 'ru')).toBe('1500')
  expect(formatMinorForInput(-5, 'USD', 'en')).toBe('-0.05')
  expect(formatTypedMoney('1234,5', 'USD', 'en')).toBe('1,234.50\u00a0USD')
  expect(formatTypedMoney('12.345', 'USD', 'en')).toBeNull()
})
