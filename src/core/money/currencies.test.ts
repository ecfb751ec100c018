import { describe, expect, it } from 'vitest'
import {
  ALL_CURRENCIES,
  currenciesForNew,
  currencyForRegion,
  defaultLocale,
  defaultMainCurrency,
  hasAutoRate,
  regionForTimeZone,
  TIMEZONE_REGION,
} from './currencies'

describe('currencies', () => {
  it('takes the device currency when it is known', () => {
    expect(defaultMainCurrency('eur')).toBe('EUR')
    expect([defaultMainCurrency('XXX'), defaultMainCurrency()]).toEqual(['USD', 'USD'])
  })

  it('knows which currencies have published rates', () => {
    expect(['usd', 'CLF', 'ABC', 'cuc', 'IRR', 'XUA'].filter(hasAutoRate)).toEqual([
      'usd',
      'CLF',
      'ABC',
    ])
  })

  it('keeps the current choice in its place', () => {
    expect(currenciesForNew()).toHaveLength(160)
    const codes = currenciesForNew('clf')
    expect(codes.slice(codes.indexOf('CHF'), codes.indexOf('CLP') + 1)).toEqual([
      'CHF',
      'CLF',
      'CLP',
    ])
    expect(codes).not.toContain('BOV')
  })

  it('finds a known currency for every known time zone', () => {
    expect(TIMEZONE_REGION.size).toBe(87)
    for (const region of TIMEZONE_REGION.values()) {
      expect(ALL_CURRENCIES).toContain(currencyForRegion(region))
    }
    expect(regionForTimeZone('Europe/Kiev')).toBe('UA')
    expect(regionForTimeZone('constructor')).toBeUndefined()
    expect(currencyForRegion('xk')).toBe('EUR')
    expect(currencyForRegion('LI')).toBe('CHF')
  })

  it('speaks Russian only where the device does', () => {
    expect(['ru', 'RU', 'ru-KZ', 'ru_RU', 'rus', 'uk', undefined].map(defaultLocale)).toEqual([
      'ru',
      'ru',
      'ru',
      'en',
      'en',
      'en',
      'en',
    ])
  })
})
