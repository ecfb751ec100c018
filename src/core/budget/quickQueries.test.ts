/*
 * Checks the rounding of prices to nice numbers first and then the default questions built on it:
 * listed prices, prices converted from the euro, and the cases that give null.
 */
import { describe, expect, it } from 'vitest'
import { defaultQuickQueryAmounts, defaultQuickQueryRows, roundToNiceSeries } from './quickQueries'

describe('roundToNiceSeries', () => {
  // Between two nice numbers the nearer wins and a tie goes up: 34 falls to 30, while 35, halfway
  // to 40, becomes 40.
  it.each([
    [15n, 100n, { digits: 15n, scale: 2 }],
    [11n, 1n, { digits: 12n, scale: 0 }],
    [34n, 1n, { digits: 30n, scale: 0 }],
    [35n, 1n, { digits: 40n, scale: 0 }],
    [95n, 1n, { digits: 100n, scale: 0 }],
    [1_234_567n, 1n, { digits: 1_200_000n, scale: 0 }],
  ])('%i / %i', (numerator, denominator, nice) => {
    expect(roundToNiceSeries(numerator, denominator)).toEqual(nice)
  })

  it('refuses what is not above 0', () => {
    expect(() => roundToNiceSeries(0n, 1n)).toThrow(new RangeError('roundToNiceSeries: > 0'))
  })
})

describe('default questions', () => {
  const rates = new Map([
    ['EUR', ' 0.92 '],
    ['GBP', '0.79'],
    ['JPY', '150'],
    ['KWD', '0.31'],
    ['ISK', '0.03'],
    ['XAU', '0'],
  ])
  // A currency missing from the map gives undefined, which leaves CHF without a price.
  const perUsd = (currency: string) => rates.get(currency)

  it.each([
    ['rub', [300_000, 100_000, 400_000]],
    ['GBP', [3_000, 1_200, 4_000]],
    ['JPY', [7_000, 2_500, 8_000]],
    ['KWD', [12_000, 5_000, 15_000]],
    // 1.2 of a currency without decimals.
    ['ISK', null],
    ['XAU', null],
    ['CHF', null],
  ])('are priced in %s', (currency, amounts) => {
    // For GBP, 40 × 0.79 / 0.92 is about 34.35, which rounds to 30 and is stored as 3,000 minor
    // units.
    expect(defaultQuickQueryAmounts(currency, perUsd)).toEqual(amounts)
  })

  it('become rows in the language of the user', () => {
    const rows = defaultQuickQueryRows('usd', 'ru', () => null)
    expect(rows?.[1]).toEqual({
      key: 'taxi-home',
      categoryKey: 'transport',
      label: 'Поедем домой на такси?',
      amount: 2_000,
      currency: 'USD',
      order: 1,
    })
    // USD above has listed prices and needs no rate; GBP has none, so a lookup without rates
    // leaves no rows.
    expect(defaultQuickQueryRows('GBP', 'en', () => null)).toBeNull()
  })
})
