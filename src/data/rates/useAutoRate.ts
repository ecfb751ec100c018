import { useEffect, useMemo, useState } from 'react'
import type { RateResolution } from '@/core'
import { appNow, localDayOf, useToday } from '@/i18n'
import { createListeners } from '@/platform/listeners'
import { offline } from '@/platform/offline'
import { powerSync } from '../database'
import { useScopedQuery } from '../live/useScopedQuery'
import { fxOverridesQuery, overridesOf } from './overrides'
import { fxQuotesQuery } from './quotes'
import { chooseRate, historyMayKnow, type RateRequest, resolveRateFor, utcDayOf } from './resolve'

/** The rate of a pair on the day of a moment; null while it isn't known. */
export function useAutoRate({
  from,
  to,
  date,
}: {
  from?: string | null | undefined
  to?: string | null | undefined
  date: Date
}): RateResolution | null {
  const day = localDayOf(date)
  const today = localDayOf(useToday())
  const todayUtc = utcDayOf(appNow())
  const request = useMemo<RateRequest | null>(
    () => (from && to ? { from, to, date: day, today, todayUtc } : null),
    [from, to, day, today, todayUtc],
  )

  const overrides = useScopedQuery(fxOverridesQuery)
  const quotes = useScopedQuery(fxQuotesQuery, from && to ? [from, to] : [])
  const overrideRows = overrides.status === 'ready' ? overrides.value : null
  const quoteRows = quotes.status === 'ready' ? quotes.value : null
  const local = useMemo(
    () =>
      request && overrideRows && quoteRows
        ? chooseRate(request, quoteRows, overridesOf(overrideRows))
        : null,
    [request, overrideRows, quoteRows],
  )

  const asked = request && local?.kind === 'missing' && historyMayKnow(request) ? request : null
  const [answer, setAnswer] = useState<{ to: RateRequest; rate: RateResolution } | null>(null)
  useEffect(() => {
    if (!asked) return
    let latest = 0
    function ask(question: RateRequest): void {
      latest += 1
      const run = latest
      resolveRateFor(question).then(
        (rate) => {
          if (run === latest) setAnswer({ to: question, rate })
        },
        () => {}, // Still unknown: the form lets the user type a rate.
      )
    }
    ask(asked)
    // Also when there is one: offline it may be that of an earlier day.
    const endRetries = subscribeRetries(() => ask(asked))
    return () => {
      latest += 1
      endRetries()
    }
  }, [asked])

  if (!asked) return local
  return answer?.to === asked ? answer.rate : null
}

const retries = createListeners()

/** Has every rate that the device lacks looked up once more. */
export const retryRates = retries.tell

/** Calls back when the service may tell what it couldn't before: above all, back online. */
function subscribeRetries(retry: () => void): () => void {
  let { connected } = powerSync.currentStatus
  const ends = [
    retries.add(retry),
    offline.subscribe(() => {
      if (!offline.get()) retry()
    }),
    // A phone doesn't say that it is online, but its connection to the service does.
    powerSync.registerListener({
      statusChanged(status) {
        if (status.connected && !connected) retry()
        connected = status.connected
      },
    }),
  ]
  return () => {
    for (const end of ends) end()
  }
}
