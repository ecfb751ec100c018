import { expect, test } from 'vitest'
import { applyNumpadEntry, type NumpadEntry, type NumpadKey, numpadKeyOf } from './numpadKeys'

const KEYS: Record<string, NumpadKey> = { '.': 'sep', '<': 'back', _: '00' }

/** Presses keys one after the other: "." is the separator, "<" erases, "_" is the double zero. */
function press(keys: string, start: Partial<NumpadEntry> = {}, maxFraction = 2, separator = '.') {
  let entry = { value: '', armed: false, ...start }
  for (const key of keys) {
    entry = applyNumpadEntry(entry, KEYS[key] ?? numpadKeyOf(key) ?? 'back', {
      separator,
      maxFraction,
    })
  }
  return entry.value
}

test.each([
  ['12.34', '12.34'],
  ['12.345<6', '12.36'],
  ['07', '7'],
  ['00_', '0'],
  ['5_', '500'],
  ['1.2_', '1.20'],
  ['.5..', '0.5'],
  ['<', ''],
])('the keys %s write "%s"', (keys, text) => expect(press(keys)).toBe(text))

test('a currency without decimals takes digits only', () => {
  expect(press('1.5_', {}, 0)).toBe('1500')
  expect(press('.7', { value: '45', armed: true }, 0)).toBe('7')
})

test('the separator is that of the language, and a text has one at most', () => {
  expect(press('.5', {}, 2, ',')).toBe('0,5')
  expect(press('.5', { value: '1.' }, 2, ',')).toBe('1.5')
})

test('the first key replaces an armed text; erasing keeps it', () => {
  const prefilled = { value: '45.00', armed: true }
  expect(press('71', prefilled)).toBe('71')
  expect(press('<7', prefilled)).toBe('45.07')
})
