import type { ReportSubscription } from '@/core'
import { isOnRoute, type ReportPeriod, type ReportRoute } from '@/services/reports/subscriptions'

/** One way in which the report of a budget can come. */
export type ChannelRow = ReportRoute & {
  on: boolean
  /** Null while the report is off, or comes for weeks and months both. */
  period: ReportPeriod | null
  bothPeriods: boolean
  detailed: boolean
}

export function channelRow(
  subscriptions: readonly ReportSubscription[],
  { spaceId, channel }: ReportRoute,
): ChannelRow {
  const own = subscriptions.filter(isOnRoute({ spaceId, channel }))
  const periods = [...new Set(own.map(({ period }) => period))]
  return {
    spaceId,
    channel,
    on: own.length > 0,
    period: periods.length === 1 ? (periods[0] ?? null) : null,
    bothPeriods: periods.length > 1,
    detailed: own.length > 0 && own.every(({ detailed }) => detailed),
  }
}

/** What comes for weeks and months both, but stands in no row: another device or a space left. */
export function hiddenDuplicates(
  subscriptions: readonly ReportSubscription[],
  shown: readonly ReportRoute[],
): ReportRoute[] {
  const hidden: ReportRoute[] = []
  for (const subscription of subscriptions) {
    const isSame = ({ spaceId, channel }: ReportRoute) =>
      isOnRoute({ spaceId, channel })(subscription)
    if ([...shown, ...hidden].some(isSame)) continue
    if (channelRow(subscriptions, subscription).bothPeriods) hidden.push(subscription)
  }
  return hidden
}
