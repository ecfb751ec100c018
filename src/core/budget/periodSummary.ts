import {
  addCivilDays,
  type CivilDay,
  civilDay,
  fieldsOf,
  startOfWeekDay,
  type WeekStart,
} from '../calendar/days'
import { type AmountMinor, signedAmount } from '../money/money'
import type { SpendingRow } from './rows'

/** The spans that the transactions list can be summed up over, in the order of its selector. */
export const SUMMARY_PERIOD_KINDS = ['week', 'month', 'quarter', 'year'] as const
export type SummaryPeriodKind = (typeof SUMMARY_PERIOD_KINDS)[number]

export const DEFAULT_SUMMARY_PERIOD: SummaryPeriodKind = 'month'

/** A span of days; `end` is the first day after it. */
export type SummaryRange = {
  kind: SummaryPeriodKind
  start: CivilDay
  end: CivilDay
}

export type PeriodSummary = {
  expense: AmountMinor
  income: AmountMinor
  /** Both halves of contributions, which count as neither expense nor income. */
  contributions: AmountMinor
  net: AmountMinor
  /** Rows left out because they were recorded in another main currency. */
  otherMain: number
}

/** The week, month, quarter or year `offset` spans away from today's. */
export function summaryRange(
  kind: SummaryPeriodKind,
  today: CivilDay,
  offset: number,
  weekStart: WeekStart,
): SummaryRange {
  switch (kind) {
    case 'week': {
      const start = addCivilDays(startOfWeekDay(today, weekStart), 7 * offset)
      return { kind, start, end: addCivilDays(start, 7) }
    }
    case 'month':
      return { kind, ...monthSpan(today, offset, 1) }
    case 'quarter':
      return { kind, ...monthSpan(today, offset, 3) }
    case 'year':
      return { kind, ...monthSpan(today, offset, 12) }
  }
}

/** Adds up the rows of one range in one main currency. */
export function summarizePeriod<T extends SpendingRow>(
  transactions: readonly T[],
  currency: string,
  isContribution: (transaction: T) => boolean,
): PeriodSummary {
  const summary = { expense: 0, income: 0, contributions: 0, net: 0, otherMain: 0 }
  for (const row of transactions) {
    if (row.type === 'transfer') continue
    if (row.mainCurrency !== currency) {
      summary.otherMain += 1
      continue
    }
    summary.net += signedAmount(row.amountMain, row.type)
    summary[isContribution(row) ? 'contributions' : row.type] += row.amountMain
  }
  return summary
}

/** The contribution that a transaction is one half of. */
export function contributionOf(transaction: { contributionId?: string | null }): string | null {
  return transaction.contributionId ?? null
}

/** Spans of `length` months, laid out from January. */
function monthSpan(today: CivilDay, offset: number, length: number) {
  const { year, month } = fieldsOf(today)
  const first = (Math.floor((month - 1) / length) + offset) * length
  return { start: civilDay(year, first, 1), end: civilDay(year, first + length, 1) }
}
