import { expect, test } from 'vitest'
import { rateText } from './useRateText'

test.each([
  ['a rate left alone follows the day', null, '1.2'],
  ['so does one typed as suggested', { pair: 'A>B', text: '1.1', suggested: '1.1' }, '1.2'],
  ['so does one wiped out', { pair: 'A>B', text: '', suggested: '1.1' }, '1.2'],
  ['a typed one stays', { pair: 'A>B', text: '7', suggested: '1.1' }, '7'],
  ['but only for its pair', { pair: 'A>C', text: '7', suggested: '1.1' }, '1.2'],
  ['a field can be emptied', { pair: 'A>B', text: '', suggested: '1.2' }, ''],
])('%s', (_, typed, shown) => {
  expect(rateText(typed, 'A>B', '1.2')).toBe(shown)
})
