import { expect, test } from 'vitest'
import { fxPairs } from './fxPairs'

const TODAY = '2026-03-22'
const own = (baseCurrency: string, quoteCurrency: string, rate: string) => ({
  baseCurrency,
  quoteCurrency,
  rate,
})
const quote = (currency: string, perUsd: string, date = TODAY) => ({ currency, perUsd, date })

const list = (currencies: string[], known: Partial<Parameters<typeof fxPairs>[2]> = {}) =>
  fxPairs('EUR', currencies, { overrides: [], quotes: [], today: TODAY, ...known }).map(
    ({ key, rate }) => [key, rate.kind === 'missing' ? null : rate.rate],
  )

test('lists each pair once, the main currency last, in the order of their codes', () => {
  const currencies = ['EUR', 'USD', 'rsd', 'USD']
  const overrides = [
    own('EUR', 'KZT', '500'),
    own('RSD', 'USD', '0.0091'),
    own('EUR', 'RSD', '117.2'),
  ]
  expect(list(currencies, { overrides })).toEqual([
    ['KZT-EUR', '0.002'],
    ['RSD-EUR', '0.00853242320819'],
    ['RSD-USD', '0.0091'],
    ['USD-EUR', null],
  ])
  expect(list(['EUR'])).toEqual([])
})

test('takes a published rate while it is fresh, and only for currencies that have such rates', () => {
  const quotes = [quote('EUR', '0.8'), quote('RSD', '100', '2026-03-14'), quote('CUP', '24')]
  expect(list(['USD', 'RSD', 'CUP'], { quotes })).toEqual([
    ['CUP-EUR', null],
    ['RSD-EUR', null],
    ['USD-EUR', '0.8'],
  ])
})
