import { agreementCheckpoint } from '@/data/contributions/agreementCheckpoint'
import { isAnythingDue } from '@/data/recurring/catchUp'
import { appNow } from '@/i18n'
import { NET_QUERY_DEADLINE_MS } from '@/platform/deadlines'
import { currentSession, SYNC_ENABLED } from '@/services'
import { reconnectSync } from '../connection/start'

/**
 * Lets an account's device hear what happened elsewhere before it posts by itself: the repeat may
 * have been deleted while this device was closed. It doesn't wait longer than for any call, but that
 * long even offline: a laptop that wakes up finds its network only seconds later.
 */
export async function listenFirst({ wasAway }: { wasAway: boolean }): Promise<void> {
  if (!SYNC_ENABLED || currentSession.get() === null || !(await isAnythingDue(appNow()))) return
  // A stream from before looks connected for a while, and may still deliver what it had then.
  if (wasAway) reconnect()

  const begun = Date.now()
  await downloadOrDeadline()
  const hasSlept = Date.now() - begun > 2 * NET_QUERY_DEADLINE_MS
  if (hasSlept) await listenFirst({ wasAway: true })
}

function reconnect(): void {
  reconnectSync().catch((error: unknown) => {
    console.warn('[recurring] поток перед догоном не переподключён', error)
  })
}

async function downloadOrDeadline(): Promise<void> {
  if (agreementCheckpoint.get()) return
  await new Promise<void>((resolve) => {
    const timer = setTimeout(end, NET_QUERY_DEADLINE_MS)
    const unsubscribe = agreementCheckpoint.subscribe(end)
    function end() {
      clearTimeout(timer)
      unsubscribe()
      resolve()
    }
  })
}
