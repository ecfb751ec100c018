import { subscribeAppForeground } from '@/platform/foreground'
import { fetchReportSubscriptions, updateReportSubscriptionRequest } from '../api/reportsApi'
import { act, done, load } from '../request/results'
import { currentSession } from '../session/session'
import { deviceReportTimeZone, sameReportTimeZone } from './timeZones'

/** Who needs no further pass in this run of the app. */
let settledUser: string | null = null
let running = false

/** Moves the user's reports to this device's time zone, once a run; returns a stop. */
export function startReportTimeZoneSync(): () => void {
  const stops = [currentSession.subscribe(settle), subscribeAppForeground(settle)]
  settle()
  return () => {
    for (const stop of stops) stop()
  }
}

const signedInUser = () => currentSession.get()?.userId ?? null

async function settle(): Promise<void> {
  const userId = signedInUser()
  if (running || userId === null || userId === settledUser) return
  running = true
  try {
    const reached = await moveReports(userId)
    settledUser = reached ? userId : null
  } finally {
    running = false
  }
  // Somebody else may have signed in meanwhile; the same user waits for the next occasion.
  if (signedInUser() !== userId) void settle()
}

/** False when the service could not be reached; any other refusal would only be repeated. */
async function moveReports(userId: string): Promise<boolean> {
  const timeZone = deviceReportTimeZone()
  // UTC is what a device says that was never told where it is.
  if (timeZone === null || timeZone === 'UTC') return true

  const list = await load('[reports] пояс отчётов не сверен', fetchReportSubscriptions)
  if (list.status !== 'ready') return list.status !== 'offline'
  for (const { id, timeZone: stored } of list.data) {
    if (stored !== null && sameReportTimeZone(stored, timeZone)) continue
    if (signedInUser() !== userId) return true
    const moved = await act('[reports] пояс отчёта не обновлён', () =>
      done(updateReportSubscriptionRequest(id, { timeZone })),
    )
    if (moved.status === 'offline') return false
  }
  return true
}
