import { useEffect, useState } from 'react'
import { findOrCreateCurrentMonthlyPeriod } from '@/data/access/budget'
import type { NotReady } from '@/data/live/loadState'
import type { Scope } from '@/data/scope/scope'
import { appNow } from '@/i18n'
import { LOCAL_QUERY_DEADLINE_MS } from '@/platform/deadlines'

/**
 * Gives the month of `today` its budget while that is missing. The budget's own queries notice the
 * new period; until then `state` says what to show.
 */
export function useMonthPeriod(
  missing: boolean,
  today: Date,
  scope: Scope,
): { state: NotReady; retry: () => void } {
  const [wait, setWait] = useState<Wait | null>(null)
  if (missing !== (wait !== null)) setWait(missing ? newWait() : null)

  useEffect(() => {
    if (!wait) return
    let left = false
    const giveUp = () => {
      if (!left) setStuckWait(wait)
    }
    // May well run beside an earlier one: the month's period has the same id whoever makes it.
    findOrCreateCurrentMonthlyPeriod(today, scope).catch(giveUp)
    const deadline = setTimeout(giveUp, LOCAL_QUERY_DEADLINE_MS)
    return () => {
      left = true
      clearTimeout(deadline)
    }
  }, [wait, today, scope])

  const [stuckWait, setStuckWait] = useState<Wait | null>(null)
  const since = wait?.since ?? appNow().getTime()
  return {
    state:
      wait !== null && wait === stuckWait
        ? { status: 'stuck', since, why: 'timeout' }
        : { status: 'loading', since },
    retry: () => setWait(newWait()),
  }
}

/** One attempt, told from the next by its identity. */
type Wait = { since: number }

const newWait = (): Wait => ({ since: appNow().getTime() })
