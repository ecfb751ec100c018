import { useMemo, useRef } from 'react'
import type { RateString } from '@/core'
import { appNow, useToday } from '@/i18n'
import { combineLoads, type LoadState, type NotReady } from '../live/loadState'
import { useScopedQuery } from '../live/useScopedQuery'
import { localDayOf } from '../owner/days'
import { fxOverridesQuery, overridesOf } from './overrides'
import { fxQuotesQuery } from './quotes'
import { chooseRate, utcDayOf } from './resolve'

export type CurrencyPair = { from: string; to: string }

export type CurrentRates = {
  ready: boolean
  /** Today's rate; null if there is none, or while they are not ready. */
  rateOf(from: string, to: string): RateString | null
  /** What to show while they are not ready. */
  state: NotReady | null
  refreshing: boolean
  /** The quotes are those of former pairs, and some of the new ones are missing. */
  held: boolean
}

/**
 * Today's rates of several pairs. A screen that has already been drawn whole sets `holdFrame`, to
 * go on with the former quotes while those of new pairs load.
 */
export function useCurrentRates(
  pairs: readonly CurrencyPair[],
  { holdFrame = false }: { holdFrame?: boolean } = {},
): CurrentRates {
  const today = localDayOf(useToday())
  const todayUtc = utcDayOf(appNow())
  const currencies = currenciesOf(pairs)

  const overrides = useScopedQuery(fxOverridesQuery)
  const loaded = useScopedQuery(() => fxQuotesQuery(currencies), { holdOnRelink: true })
  const quotedLast = useRef<readonly string[]>([])
  if (loaded.status === 'ready' && loaded.heldSince === undefined) quotedLast.current = currencies
  const { quotes, held } = usableQuotes(loaded, currencies, quotedLast.current, holdFrame)

  const overrideRows = overrides.status === 'ready' ? overrides.rows : null
  const quoteRows = quotes.status === 'ready' ? quotes.rows : null
  const rateOf = useMemo(() => {
    if (!overrideRows || !quoteRows) return () => null
    const own = overridesOf(overrideRows)
    return (from: string, to: string) => {
      const rate = chooseRate({ from, to, date: today, today, todayUtc }, quoteRows, own)
      return rate.kind === 'missing' ? null : rate.rate
    }
  }, [overrideRows, quoteRows, today, todayUtc])

  const state = combineLoads([overrides, quotes])
  const refreshing = [overrides, quotes].some((load) => load.status === 'ready' && load.refreshing)
  return { ready: state === null, rateOf, state, refreshing, held }
}

const currenciesOf = (pairs: readonly CurrencyPair[]): string[] =>
  [...new Set(pairs.flatMap(({ from, to }) => [from.toUpperCase(), to.toUpperCase()]))].sort()

/** Whether quotes kept from former currencies serve the new ones while theirs load. */
export function usableQuotes<Row>(
  loaded: LoadState<Row>,
  currencies: readonly string[],
  quotedLast: readonly string[],
  holdFrame: boolean,
): { quotes: LoadState<Row>; held: boolean } {
  const since = loaded.status === 'ready' ? loaded.heldSince : undefined
  const held = since !== undefined && !currencies.every((code) => quotedLast.includes(code))
  return { quotes: held && !holdFrame ? { status: 'loading', since } : loaded, held }
}
