import { type CivilDay, type FxOverride, type FxQuote, pickRate, type RateResolution } from '@/core'

/** A pair of currencies and the rate that new transactions take for it. */
export type FxPair = {
  from: string
  to: string
  /** Names the pair whichever way round it is. */
  key: string
  rate: RateResolution
}

/** The main currency with each of `currencies`, and all pairs that have a rate of the user's own. */
export function fxPairs(
  main: string,
  currencies: readonly string[],
  known: { overrides: readonly FxOverride[]; quotes: readonly FxQuote[]; today: CivilDay },
): FxPair[] {
  const { overrides, quotes, today } = known
  const pairs = new Map<string, Pick<FxPair, 'from' | 'to'>>()
  const add = (a: string, b: string) => {
    const [from, to] = a === main ? [b, a] : [a, b]
    const key = `${from}-${to}`
    if (from !== to && !pairs.has(`${to}-${from}`)) pairs.set(key, { from, to })
  }
  for (const currency of currencies) add(currency.toUpperCase(), main)
  for (const { baseCurrency, quoteCurrency } of overrides) add(baseCurrency, quoteCurrency)

  return [...pairs]
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .map(([key, { from, to }]) => ({
      key,
      from,
      to,
      rate: pickRate({ from, to, date: today, today, quotes, overrides }),
    }))
}
