import { useEffect, useState } from 'react'
import { LOCAL_QUERY_DEADLINE_MS } from '@/platform/deadlines'
import { findOrCreateCurrentMonthlyPeriod } from '../access/budget'
import type { NotReady } from '../live/load'
import { isIntactPeriod } from '../money/intact'
import type { Scope } from '../scope/scope'

/** One attempt to get the month's budget, told from the next by its identity. */
type Attempt = { since: number }

const newAttempt = (): Attempt => ({ since: Date.now() })

/**
 * Gives the month of `today` its budget while that is missing. The budget's own queries notice the
 * new period; what is returned says why there is none until then.
 */
export function useMissingMonth(missing: boolean, today: Date, scope: Scope): NotReady {
  const [attempt, setAttempt] = useState(newAttempt)
  const [failed, setFailed] = useState<Attempt | null>(null)
  const [wasMissing, setWasMissing] = useState(missing)
  if (missing !== wasMissing) {
    setWasMissing(missing)
    setAttempt(newAttempt())
  }

  useEffect(() => {
    if (!missing) return
    const giveUp = () => setFailed(attempt)
    // May run beside an earlier attempt: whoever makes the month's period gives it the same id.
    findOrCreateCurrentMonthlyPeriod(today, scope).then((period) => {
      // A damaged one stays as it is, and there is nothing to wait for.
      if (!isIntactPeriod(period)) giveUp()
    }, giveUp)
    const deadline = setTimeout(giveUp, LOCAL_QUERY_DEADLINE_MS)
    return () => clearTimeout(deadline)
  }, [missing, attempt, today, scope])

  if (failed !== attempt) return { status: 'loading', since: attempt.since }
  return { status: 'stuck', why: 'timeout', retry: () => setAttempt(newAttempt()) }
}
