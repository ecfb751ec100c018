import { expect, test } from 'vitest'
import { formatFxRateInput, formatRate, formatRateChange } from './rateInput'

test.each([
  [' 80.000 ', 'en', '80'],
  ['0.012300', 'en', '0.0123'],
  ['100', 'en', '100'],
  ['117.25', 'ru', '117,25'],
  ['123456789012.12345678901234567891', 'en', '123456789012.12345678901234567891'],
  ['1,25', 'en', '1,25'],
  ['-3', 'ru', '-3'],
  [1.5, 'ru', '1,5'],
  [4e-9, 'en', '0'],
] as const)('the rate %j prefills a %s input as %s', (rate, locale, text) => {
  expect(formatFxRateInput(rate, locale)).toBe(text)
})

test('a rate in a sentence has six digits', () => {
  expect(formatRate('1.08695652174', 'ru')).toBe('1,08696')
  expect(formatRate('0.00947867298578', 'en')).toBe('0.00947867')
  expect(formatRate('117.2', 'en')).toBe('117.2')
})

test('a change of rate can always be seen', () => {
  const change = (before: string, after: string) => formatRateChange({ before, after }, 'en')
  expect(change('0.92276500001', '0.922765')).toEqual({
    before: '0.92276500001',
    after: '0.922765',
  })
  expect(change('1.08695652174', '1.1')).toEqual({ before: '1.08696', after: '1.1' })
})
