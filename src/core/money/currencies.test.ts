/*
 * Checks the currency lists against each other and the lookups built on them: the default
 * currency, automatic rates, the choice list, time zones and language. The list tests guard the
 * data itself, so an edit that leaves a code out of order or unknown fails here.
 */
import { describe, expect, it } from 'vitest'
import {
  ALL_CURRENCIES,
  AUTO_RATE_DISABLED,
  CURRENCIES_HIDDEN_FOR_NEW,
  CUSTOM_RATE_ONLY_CURRENCIES,
  currenciesForNew,
  currencyForRegion,
  defaultLocale,
  defaultMainCurrency,
  FREQUENT_CURRENCIES,
  HIDDEN_FOR_NEW_WITH_RATE,
  hasAutoRate,
  regionForTimeZone,
  TIMEZONE_REGION,
} from './currencies'

describe('currencies', () => {
  it('stand in order, each once, and no list names one that is missing', () => {
    // A duplicate would make the right side shorter, and a misplaced code would change its order.
    expect(ALL_CURRENCIES).toEqual([...new Set(ALL_CURRENCIES)].sort())
    const named = [
      FREQUENT_CURRENCIES,
      CURRENCIES_HIDDEN_FOR_NEW,
      CUSTOM_RATE_ONLY_CURRENCIES,
      AUTO_RATE_DISABLED,
      HIDDEN_FOR_NEW_WITH_RATE,
    ].flatMap((codes) => [...codes])
    expect(ALL_CURRENCIES).toEqual(expect.arrayContaining(named))
  })

  it('takes the device currency when it is known', () => {
    expect(defaultMainCurrency('eur')).toBe('EUR')
    expect([defaultMainCurrency('XXX'), defaultMainCurrency()]).toEqual(['USD', 'USD'])
  })

  it('knows which currencies have published rates', () => {
    // Only the exclusion lists are consulted, so the unknown ABC passes, and so does CLF, which is
    // hidden from new choices but keeps its rate.
    expect(['usd', 'CLF', 'ABC', 'cuc', 'IRR', 'XUA'].filter(hasAutoRate)).toEqual([
      'usd',
      'CLF',
      'ABC',
    ])
  })

  it('keeps the current choice in its place', () => {
    expect(currenciesForNew()).not.toContain('CLF')
    const codes = currenciesForNew('clf')
    // CHW stands between CHF and CLF in the full list but stays hidden, since only the current
    // choice is exempt.
    expect(codes.slice(codes.indexOf('CHF'), codes.indexOf('CLP') + 1)).toEqual([
      'CHF',
      'CLF',
      'CLP',
    ])
    expect(codes).not.toContain('BOV')
  })

  it('finds a known currency for every known time zone', () => {
    for (const [timeZone, region] of TIMEZONE_REGION) {
      expect(() => new Intl.DateTimeFormat('en', { timeZone }), timeZone).not.toThrow()
      expect(ALL_CURRENCIES, timeZone).toContain(currencyForRegion(region))
    }
    expect(regionForTimeZone('Europe/Kiev')).toBe('UA')
    // A Map has no inherited keys, whereas a lookup in a plain object would find its constructor.
    expect(regionForTimeZone('constructor')).toBeUndefined()
    expect(currencyForRegion('xk')).toBe('EUR')
    expect(currencyForRegion('LI')).toBe('CHF')
  })

  it('speaks Russian only where the device does', () => {
    // After "ru" the tag must end or go on with a hyphen, so both "rus" and "ru_RU" give English.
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
