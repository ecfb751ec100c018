import { addCivilDays, type CivilDay, earlierDay, isCivilDay } from '../calendar'
import { hasAutoRate } from './currencies'
import { crossRate, invertRate, type RateString, toRateString } from './decimal'

/** How many days after its own date a published quote still serves. */
export const FX_QUOTE_MAX_AGE_DAYS = 7
/** How many days of quotes, today included, the device keeps. */
export const FX_DEVICE_WINDOW_DAYS = 35

/** A published quote: units of the currency per US dollar. */
export type FxQuote = {
  currency: string
  date: CivilDay
  perUsd: RateString
  source?: 'erapi' | 'yahoo' | 'peg'
}

/** The user's own rate: units of the quote currency per unit of the base currency. */
export type FxOverride = { baseCurrency: string; quoteCurrency: string; rate: RateString }

/** Which rate leads from one currency to another on a day. */
export type RateQuestion = {
  date: CivilDay
  today: CivilDay
  from: string
  to: string
  overrides: readonly FxOverride[]
  quotes: readonly FxQuote[]
}

/** The rate of a pair and where it comes from. */
export type RateResolution =
  | { kind: 'identity'; rate: RateString }
  | { kind: 'custom'; rate: RateString }
  /** `date` is the older quote's; `erapi` asks for the credit line of the quote source. */
  | { kind: 'auto'; rate: RateString; date: CivilDay; erapi?: true }
  | { kind: 'missing' }

/** The rate by the user's overrides, else by quotes, for any currency that has them. */
export function resolveRate(question: RateQuestion): RateResolution {
  const { date, today, overrides, quotes } = question
  if (!isCivilDay(date)) throw new RangeError('resolveRate: date не YYYY-MM-DD')
  if (!isCivilDay(today)) throw new RangeError('resolveRate: today не YYYY-MM-DD')
  const from = question.from.toUpperCase()
  const to = question.to.toUpperCase()
  if (from === to) return { kind: 'identity', rate: '1' }

  const custom = overrideRate(from, to, overrides)
  if (custom !== undefined) return { kind: 'custom', rate: custom }

  // Tomorrow's rate is not known yet: an operation planned ahead takes today's.
  const quoteDay = earlierDay(date, today)
  const fromQuote = latestQuote(from, quoteDay, quotes)
  const toQuote = latestQuote(to, quoteDay, quotes)
  if (!fromQuote || !toQuote) return { kind: 'missing' }
  return {
    kind: 'auto',
    rate: crossRate(fromQuote.perUsd, toQuote.perUsd),
    date: earlierDay(fromQuote.date, toQuote.date),
    ...((needsCredit(fromQuote) || needsCredit(toQuote)) && { erapi: true }),
  }
}

/** The rate that screens and postings use: quotes count only for currencies with automatic rates. */
export function pickRate(question: RateQuestion): RateResolution {
  const resolution = resolveRate(question)
  const trusted = hasAutoRate(question.from) && hasAutoRate(question.to)
  return resolution.kind === 'auto' && !trusted ? { kind: 'missing' } : resolution
}

/** The first day whose quotes the device keeps. */
export function fxDeviceWindowStart(today: CivilDay, days = FX_DEVICE_WINDOW_DAYS): CivilDay {
  return addCivilDays(today, 1 - days)
}

/** The one orientation in which a pair's override is stored; `inverted` when it turns the pair round. */
export function canonicalFxPair(
  first: string,
  second: string,
): { base: string; quote: string; inverted: boolean } {
  const a = first.toUpperCase()
  const b = second.toUpperCase()
  if (a === b) throw new RangeError('canonicalFxPair: валюты пары совпадают')
  return a < b ? { base: a, quote: b, inverted: false } : { base: b, quote: a, inverted: true }
}

function overrideRate(
  from: string,
  to: string,
  overrides: readonly FxOverride[],
): RateString | undefined {
  for (const { baseCurrency, quoteCurrency, rate } of overrides) {
    const base = baseCurrency.toUpperCase()
    const quote = quoteCurrency.toUpperCase()
    if (base === from && quote === to) return toRateString(rate) ?? rate
    if (base === to && quote === from) return invertRate(rate)
  }
  return undefined
}

function latestQuote(
  currency: string,
  day: CivilDay,
  quotes: readonly FxQuote[],
): FxQuote | undefined {
  // The dollar is its own measure; dated on the day itself, it is never the older of two quotes.
  if (currency === 'USD') return { currency, date: day, perUsd: '1' }
  const oldest = addCivilDays(day, -FX_QUOTE_MAX_AGE_DAYS)
  let latest: FxQuote | undefined
  for (const quote of quotes) {
    if (quote.currency.toUpperCase() !== currency) continue
    if (quote.date < oldest || quote.date > day) continue
    if (!latest || quote.date > latest.date) latest = quote
  }
  return latest
}

function needsCredit({ source }: FxQuote): boolean {
  return source === 'erapi' || source === 'peg'
}
