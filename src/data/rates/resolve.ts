import {
  type CivilDay,
  earlierDay,
  type FxOverride,
  type FxQuote,
  fxDeviceWindowStart,
  hasAutoRate,
  pickRate,
  type RateResolution,
  type RateString,
} from '@/core'
import { appNow, localDayOf } from '@/i18n'
import { createPlatformKv } from '@/platform/kv'
import { fetchFxRatesOn } from '@/services'
import { sameCurrency } from '../money/mainCurrency'
import { rateOf } from '../money/ratePlans'
import { readFxOverrides } from './overrides'
import {
  clearHistoryCache,
  hasPublishedQuotes,
  readCachedQuotes,
  readFxQuotes,
  readQuotesKeptNear,
  storeHistory,
} from './quotes'

/** A pair and the day its rate is wanted for. */
export type RateRequest = {
  from: string
  to: string
  date: CivilDay
  /** Today on the device's calendar. */
  today: CivilDay
  /** Today in Greenwich, by which the service counts the days it keeps on the device. */
  todayUtc: CivilDay
}

/** Where quotes of older days come from. */
export type HistorySource = {
  fetchHistory(day: CivilDay): Promise<{ quotes: readonly FxQuote[]; published?: boolean }>
}

const serviceHistory: HistorySource = { fetchHistory: fetchFxRatesOn }

export const chooseRate = (
  request: RateRequest,
  quotes: readonly FxQuote[],
  overrides: readonly FxOverride[],
): RateResolution => pickRate({ ...request, quotes, overrides })

/** Finds a rate on the device or, for an older day, with the service. */
export async function resolveRateFor(
  request: RateRequest,
  history: HistorySource = serviceHistory,
): Promise<RateResolution> {
  const pair = [request.from, request.to]
  const day = quoteDay(request)
  const overrides = await readFxOverrides()
  const recent = chooseRate(request, await readFxQuotes(pair, day), overrides)
  if (recent.kind !== 'missing' || !historyMayKnow(request)) return recent

  const chooseCached = async (read = readCachedQuotes) =>
    chooseRate(request, await read(pair, day), overrides)
  await dropOutdatedCache()
  // A device without any quotes can't tell whether the service still publishes those it cached.
  const cacheServes = await hasPublishedQuotes()
  if (cacheServes) {
    const cached = await chooseCached()
    if (cached.kind !== 'missing') return cached
  }
  if (await learnHistory(day, history)) return chooseCached()
  return cacheServes ? chooseCached(readQuotesKeptNear) : { kind: 'missing' }
}

/** The rate of a pair on the day of a moment. */
export function lookUpRate(
  { from, to }: { from: string; to: string },
  date: Date,
): Promise<RateResolution> {
  return resolveRateFor(requestOn(from, to, localDayOf(date), appNow()))
}

const requestOn = (from: string, to: string, date: CivilDay, now: Date): RateRequest => ({
  from,
  to,
  date,
  today: localDayOf(now),
  todayUtc: utcDayOf(now),
})

/** The rate of a day as a text; null when none is known. */
export async function rateOn(
  from: string,
  to: string,
  day: CivilDay,
  now: Date,
): Promise<RateString | null> {
  if (sameCurrency(from, to)) return '1'
  return rateOf(await resolveRateFor(requestOn(from, to, day, now)))
}

/** Whether the rate of a pair on the day of a moment may take as long as the service's answer. */
export const mayTakeLong = ({ from, to }: { from: string; to: string }, date: Date): boolean =>
  historyMayKnow(requestOn(from, to, localDayOf(date), appNow()))

/** Whether the service may know a rate that the quotes on the device don't give. */
export const historyMayKnow = (request: RateRequest): boolean =>
  isOutsideDeviceWindow(quoteDay(request), request.todayUtc) &&
  hasAutoRate(request.from) &&
  hasAutoRate(request.to)

/** An operation planned ahead takes today's rate. */
const quoteDay = ({ date, today }: RateRequest): CivilDay => earlierDay(date, today)

/** Whether the service no longer keeps the quotes of this day on the device. */
const isOutsideDeviceWindow = (day: CivilDay, todayUtc: CivilDay): boolean =>
  day < fxDeviceWindowStart(todayUtc)

export const utcDayOf = (moment: Date): CivilDay => moment.toISOString().slice(0, 10)

async function learnHistory(day: CivilDay, history: HistorySource): Promise<boolean> {
  const answer = await history.fetchHistory(day).catch(() => null)
  if (!answer) return false
  if (answer.published === false) {
    await clearHistoryCache()
    return false
  }
  return storeHistory(day, answer.quotes).then(
    () => true,
    () => false,
  )
}

/** Raised whenever rows cached by an older version of the app must not be used any more. */
const FX_HISTORY_CACHE_VERSION = '2'
const VERSION_KEY = 'kavro.fx.history-cache-version'

const kv = createPlatformKv()
let cacheIsCurrent = false

async function dropOutdatedCache(): Promise<void> {
  if (cacheIsCurrent) return
  const version = await kv.get(VERSION_KEY).catch(() => null)
  if (version !== FX_HISTORY_CACHE_VERSION) {
    await clearHistoryCache()
    // Unless it can be noted, the next start of the app empties the cache again.
    await kv.set(VERSION_KEY, FX_HISTORY_CACHE_VERSION).catch(() => {})
  }
  cacheIsCurrent = true
}
