import { expect, test } from 'vitest'
import { formatFxRateInput } from './rateInput'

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
