import { useEffect, useState } from 'react'
import { findOrCreateCurrentMonthlyPeriod } from '@/data/access/budget'
import type { NotReady } from '@/data/live/loadState'
import type { Scope } from '@/data/scope/scope'
import { appNow } from '@/i18n'
import { LOCAL_QUERY_DEADLINE_MS } from '@/platform/deadlines'

/** One attempt to get the period, told from the next by its identity. */
type Wait = { since: number }

const newWait = (): Wait => ({ since: appNow().getTime() })

/**
 * Gives the month of `today` its budget while that is missing. The budget's own queries notice the
 * new period; `state` says what to show until then.
 */
export function useMonthPeriod(
  missing: boolean,
  today: Date,
  scope: Scope,
): { state: NotReady; retry: () => void } {
  const [wait, setWait] = useState(newWait)
  const [failed, setFailed] = useState<Wait | null>(null)
  const [wasMissing, setWasMissing] = useState(missing)
  if (missing !== wasMissing) {
    setWasMissing(missing)
    setWait(newWait())
  }

  useEffect(() => {
    if (!missing) return
    const giveUp = () => setFailed(wait)
    // May run beside an earlier attempt: whoever makes the month's period gives it the same id.
    findOrCreateCurrentMonthlyPeriod(today, scope).catch(giveUp)
    const deadline = setTimeout(giveUp, LOCAL_QUERY_DEADLINE_MS)
    return () => clearTimeout(deadline)
  }, [missing, wait, today, scope])

  const { since } = wait
  return {
    state:
      failed === wait ? { status: 'stuck', since, why: 'timeout' } : { status: 'loading', since },
    retry: () => setWait(newWait()),
  }
}
