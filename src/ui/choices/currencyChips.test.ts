import { expect, test } from 'vitest'
import { currencyChipList } from './currencyChips'

test.each([
  ['starts with the chosen currency', 'EUR', 'EUR', 'EUR', 'EUR RSD USD KZT RUB TRY'],
  ['stays after a tap on another one', 'EUR', 'KZT', 'EUR', 'EUR RSD USD KZT RUB TRY'],
  ['adds a rare account currency', 'GBP', 'GBP', 'GBP', 'GBP RSD EUR USD KZT RUB TRY'],
  ['keeps it after a tap', 'GBP', 'USD', 'GBP', 'GBP RSD EUR USD KZT RUB TRY'],
  ['keeps a rare choice of the beginning', 'EUR', 'USD', 'GBP', 'GBP RSD EUR USD KZT RUB TRY'],
  ['knows no chosen currency', 'USD', '', '', 'RSD EUR USD KZT RUB TRY'],
])('the strip %s', (_what, account, value, anchor, codes) => {
  expect(currencyChipList(account, value, anchor).join(' ')).toBe(codes)
})
