/*
 * Pins how a rate is chosen for a pair on a day: equal codes first, then the user's own rate in
 * either direction, then a cross of two published quotes that are recent enough. The cases share
 * the fixed quotes below and change only the parts of the question they are about. The last tests
 * cover the window of kept days and the stored orientation of a pair.
 */
import { describe, expect, it } from 'vitest'
import {
  canonicalFxPair,
  type FxQuote,
  fxDeviceWindowStart,
  pickRate,
  type RateQuestion,
  resolveRate,
} from './rates'

/**
 * The second RSD quote of 9 March must lose, since a later entry wins only with a newer date. The
 * lower-case code checks that case is ignored.
 */
const quotes: FxQuote[] = [
  { currency: 'EUR', date: '2025-03-10', perUsd: '0.92', source: 'erapi' },
  { currency: 'rsd', date: '2025-03-09', perUsd: '107.8', source: 'yahoo' },
  { currency: 'RSD', date: '2025-03-09', perUsd: '999' },
  { currency: 'RSD', date: '2025-03-04', perUsd: '1' },
  { currency: 'CUC', date: '2025-03-10', perUsd: '1' },
]
const overrides = [{ baseCurrency: 'EUR', quoteCurrency: 'RSD', rate: '117.20' }]

function ask(question: Partial<RateQuestion>): RateQuestion {
  const day = '2025-03-16'
  return { date: day, today: day, from: 'EUR', to: 'RSD', overrides: [], quotes, ...question }
}

describe('resolveRate', () => {
  // 107.8 / 0.92 gives 117.173913043. The date is that of the older quote, RSD, and `erapi` comes
  // from the EUR one.
  const crossed = { kind: 'auto', rate: '117.173913043', date: '2025-03-09', erapi: true }

  // A quote serves through its seventh day, so that of 9 March still counts on the 16th but not on
  // the 17th. On 8 March an RSD quote is available, but the EUR one is still in the future, so the
  // pair is missing.
  it.each([
    ['on the last day of the older quote', {}, crossed],
    ['when it is too old', { date: '2025-03-17', today: '2025-03-17' }, { kind: 'missing' }],
    ['for a planned day, as of today', { date: '2025-03-20' }, crossed],
    ['before the quote was published', { date: '2025-03-08' }, { kind: 'missing' }],
    [
      'from dollars',
      { from: 'usd', date: '2025-03-12' },
      { kind: 'auto', rate: '107.8', date: '2025-03-09' },
    ],
    ['by the own rate', { overrides }, { kind: 'custom', rate: '117.2' }],
    [
      'by the own rate turned round',
      { overrides, from: 'rsd', to: 'eur' },
      { kind: 'custom', rate: '0.00853242320819' },
    ],
    ['between equal codes', { overrides, to: 'eur' }, { kind: 'identity', rate: '1' }],
  ])('answers %s', (_, question, expected) => {
    expect(resolveRate(ask(question))).toStrictEqual(expected)
  })

  it('fails for a day that does not exist', () => {
    expect(() => resolveRate(ask({ date: '2025-02-29' }))).toThrow(
      new RangeError('resolveRate: date не YYYY-MM-DD'),
    )
  })
})

describe('pickRate', () => {
  it('takes only own rates for currencies without automatic ones', () => {
    // The CUC quote is recent enough for `resolveRate`, but `pickRate` withholds automatic rates
    // for this currency. The own rate of 4 USD per CUC still applies, turned round to 1 / 4 =
    // 0.25.
    const question = ask({ from: 'USD', to: 'cuc' })
    const own = [{ baseCurrency: 'CUC', quoteCurrency: 'USD', rate: '4' }]
    expect(resolveRate(question).kind).toBe('auto')
    expect(pickRate(question)).toEqual({ kind: 'missing' })
    expect(pickRate({ ...question, overrides: own })).toEqual({ kind: 'custom', rate: '0.25' })
  })
})

it('keeps 35 days of quotes, today included', () => {
  // Today counts as one of the 35 days, so the start lies 34 days back.
  expect(fxDeviceWindowStart('2025-03-31')).toBe('2025-02-25')
  expect(fxDeviceWindowStart('2025-03-31', 1)).toBe('2025-03-31')
})

it('stores a pair in one orientation', () => {
  expect(canonicalFxPair('usd', 'EUR')).toEqual({ base: 'EUR', quote: 'USD', inverted: true })
  expect(canonicalFxPair('EUR', 'usd')).toEqual({ base: 'EUR', quote: 'USD', inverted: false })
  expect(() => canonicalFxPair('EUR', 'eur')).toThrow(
    new RangeError('canonicalFxPair: валюты пары совпадают'),
  )
})
