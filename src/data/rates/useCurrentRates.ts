import type { RateString } from '@/core'
import { appNow, localDayOf, useToday } from '@/i18n'
import { useHeld } from '../live/held'
import { all, type Load } from '../live/load'
import { useMade } from '../live/useMade'
import { useScopedQuery } from '../live/useScopedQuery'
import { fxOverridesQuery, overridesOf } from './overrides'
import { latestQuotesQuery } from './quotes'
import { chooseRate, utcDayOf } from './resolve'

/** Today's rate from one currency to another; null if there is none. */
export type RateOf = (from: string, to: string) => RateString | null

export function useCurrentRates(): Load<RateOf> {
  const today = localDayOf(useToday())
  const todayUtc = utcDayOf(appNow())
  const load = all(
    useScopedQuery(fxOverridesQuery),
    useHeld(useScopedQuery(latestQuotesQuery, today)),
  )
  return useMade(
    load,
    ([overrides, quotes]): RateOf => {
      const own = overridesOf(overrides)
      return (from, to) => {
        const rate = chooseRate({ from, to, date: today, today, todayUtc }, quotes, own)
        return rate.kind === 'missing' ? null : rate.rate
      }
    },
    [today, todayUtc],
  )
}
