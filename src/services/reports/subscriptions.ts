import type { ReportSubscription } from '@/core'
import { fetchPushPreferences, savePushPreferencesRequest } from '../api/dataApi'
import {
  createReportSubscriptionRequest,
  deleteReportSubscriptionRequest,
  fetchReportSubscriptions,
  updateReportSubscriptionRequest,
} from '../api/reportsApi'
import { ApiError } from '../request/apiError'
import { act, load, type RemoteLoadResult } from '../request/results'
import { deviceReportTimeZone } from './timeZones'

/** What the service keeps about the reports it sends to the user. */
export type ReportSettings = {
  subscriptions: readonly ReportSubscription[]
  /** Whether it notifies of reports at all; null on a device that can't show notifications. */
  pushReports: boolean | null
}

/** Whose report (null for the personal budget), and by which way it comes. */
export type ReportRoute = Pick<ReportSubscription, 'spaceId' | 'channel'>
export type ReportPeriod = ReportSubscription['period']

/** How a change ended; "refreshed": another device was faster, so the list has to be read anew. */
export type ReportOutcome =
  | 'done'
  | 'email_not_verified'
  | 'limit'
  | 'refreshed_exists'
  | 'refreshed_gone'
  | 'refreshed_off'
  | 'push_flag_failed'
  | 'offline'
  | 'failed'

/** One change in several calls. Each is noted in `reached` at once, since a later one may fail. */
export type ReportChange = (reached: ReportSettings) => Promise<ReportOutcome>

export const loadReportSettings = (withPush: boolean): Promise<RemoteLoadResult<ReportSettings>> =>
  load('[reports] подписки на отчёты не получены', async () => {
    const [subscriptions, push] = await Promise.all([
      fetchReportSubscriptions(),
      withPush ? fetchPushPreferences() : null,
    ])
    return { subscriptions, pushReports: push?.reports ?? null }
  })

/** Runs a change; gives what it reached, also when it failed on the way. */
export async function changeReports(
  settings: ReportSettings,
  change: ReportChange,
): Promise<{ outcome: ReportOutcome; settings: ReportSettings }> {
  const reached = { ...settings }
  return { outcome: await attempt(reached, change), settings: reached }
}

async function attempt(reached: ReportSettings, change: ReportChange): Promise<ReportOutcome> {
  const refusalOf = (error: ApiError) => {
    const status = REFUSALS[error.code] ?? (isGone(error) ? 'refreshed_gone' : null)
    return status && { status }
  }
  const run = async () => ({ status: await change(reached) })
  return (await act('[reports] отчёты не изменены', run, refusalOf)).status
}

const REFUSALS: Partial<Record<ApiError['code'], ReportOutcome>> = {
  email_not_verified: 'email_not_verified',
  report_limit_reached: 'limit',
  report_subscription_exists: 'refreshed_exists',
}

const isGone = (error: unknown): boolean => error instanceof ApiError && error.status === 404

export const isOnRoute =
  ({ spaceId, channel }: ReportRoute) =>
  (subscription: ReportSubscription): boolean =>
    subscription.spaceId === spaceId && subscription.channel === channel

/** Turns the monthly report on. */
export const turnOn =
  (route: ReportRoute): ReportChange =>
  async (reached) => {
    await create(reached, route, { period: 'month', detailed: false })
    if (route.channel === 'email') return 'done'
    const allowed = await attempt(reached, allowPushReports)
    return allowed === 'done' ? 'done' : 'push_flag_failed'
  }

export const turnOff =
  (route: ReportRoute): ReportChange =>
  async (reached) => {
    const hadPush = hasPush(reached.subscriptions)
    try {
      await remove(reached, reached.subscriptions.filter(isOnRoute(route)))
    } finally {
      if (hadPush && !hasPush(reached.subscriptions)) await forbidPushReports(reached)
    }
    return 'done'
  }

/** Sends the report of this period only. The other one ends last, so that no failure ends both. */
export const keepPeriod =
  (route: ReportRoute, period: ReportPeriod): ReportChange =>
  async (reached) => {
    const own = reached.subscriptions.filter(isOnRoute(route))
    if (own.length === 0) return 'done'
    if (!own.some((subscription) => subscription.period === period)) {
      const detailed = own.some((subscription) => subscription.detailed)
      await create(reached, route, { period, detailed })
    }
    await remove(
      reached,
      own.filter((subscription) => subscription.period !== period),
    )
    return 'done'
  }

/** Chooses whether the mails of a budget tell its figures. */
export const setDetailed =
  (spaceId: string | null, detailed: boolean): ReportChange =>
  async (reached) => {
    for (const { id } of reached.subscriptions
      .filter(isOnRoute({ spaceId, channel: 'email' }))
      .filter((subscription) => subscription.detailed !== detailed)) {
      const changed = await updateReportSubscriptionRequest(id, { detailed }).catch(ifGone(null))
      if (!changed) return 'refreshed_off'
      reached.subscriptions = reached.subscriptions.map((known) =>
        known.id === id ? changed : known,
      )
    }
    return 'done'
  }

/** Lets the service notify of reports. */
export const allowPushReports: ReportChange = async (reached) => {
  reached.pushReports = await writePushReports(true)
  return reached.pushReports ? 'done' : 'failed'
}

/** Changes that waited for the same thing; what another device did meanwhile stops none of them. */
export const inTurn =
  (changes: readonly ReportChange[]): ReportChange =>
  async (reached) => {
    let last: ReportOutcome = 'done'
    for (const change of changes) {
      const outcome = await attempt(reached, change)
      if (outcome === 'refreshed_exists') last = outcome
      else if (outcome !== 'done') return outcome
    }
    return last
  }

const hasPush = (subscriptions: ReportSettings['subscriptions']) =>
  subscriptions.some(({ channel }) => channel === 'push')

async function create(
  reached: ReportSettings,
  { spaceId, channel }: ReportRoute,
  kind: Pick<ReportSubscription, 'period' | 'detailed'>,
): Promise<void> {
  const order = { spaceId, channel, ...kind }
  const timeZone = deviceReportTimeZone()
  const created = await createReportSubscriptionRequest({ ...order, timeZone }).catch(
    (error: unknown) => {
      const isZoneRefused = error instanceof ApiError && error.code === 'validation'
      if (timeZone === null || !isZoneRefused) throw error
      console.warn('[reports] пояс устройства не принят, отчёт включается без него')
      return createReportSubscriptionRequest({ ...order, timeZone: null })
    },
  )
  reached.subscriptions = [...reached.subscriptions, created]
}

async function remove(
  reached: ReportSettings,
  targets: readonly ReportSubscription[],
): Promise<void> {
  for (const target of targets) {
    await deleteReportSubscriptionRequest(target.id).catch(ifGone(undefined))
    reached.subscriptions = reached.subscriptions.filter(({ id }) => id !== target.id)
  }
}

/** Takes a subscription that no longer exists as this value. */
const ifGone =
  <T>(value: T) =>
  (error: unknown): T => {
    if (isGone(error)) return value
    throw error
  }

/** Another device may have turned a report on meanwhile, so the list is read once more. */
async function forbidPushReports(reached: ReportSettings): Promise<void> {
  await act('[reports] уведомления об отчётах не выключены', async () => {
    if (!hasPush(await fetchReportSubscriptions())) {
      reached.pushReports = await writePushReports(false)
    }
    return { status: 'done' }
  })
}

async function writePushReports(reports: boolean): Promise<boolean> {
  const preferences = await fetchPushPreferences()
  if (preferences.reports === reports) return reports
  return (await savePushPreferencesRequest({ ...preferences, reports })).reports
}
