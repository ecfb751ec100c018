/*
 * Decides which currency a report is written in. A space uses its current one; a personal report
 * looks for evidence in the range itself, first a monthly period, then the latest transaction, and
 * takes the current currency only when both are missing. The small helpers below fix the order
 * among candidates, so that the same rows give the same answer however they are sorted.
 */
import { addCivilDays, type CivilDay } from '../calendar/days'
import type { SummaryRange } from './periodSummary'
import type { ReportInput } from './reportModel'
import type { BudgetAllocationRow, BudgetPeriodRow, ReportRow } from './rows'
import { compareTexts } from './textOrder'

/** The currency a report is written in, and where it was found. */
export type ReportCurrency = {
  currency: string
  /**
   * More than a label: buildReport reads "fallback" as a sign that the range held nothing.
   */
  source: 'space' | 'period' | 'transaction' | 'fallback'
}

/** Finds the main currency that the scope had in the range; it may have changed since. */
export function reportCurrency<
  T extends ReportRow,
  P extends BudgetPeriodRow,
  A extends BudgetAllocationRow,
>(range: SummaryRange, input: ReportInput<T, P, A>): ReportCurrency | null {
  const { currentMain } = input
  if (input.scope === 'space') {
    return currentMain === null ? null : { currency: currentMain, source: 'space' }
  }
  // Looking at the last day picks the period in force when the range ended, even if an earlier one
  // covered its start.
  const period = latestPeriodOn(addCivilDays(range.end, -1), input.periods)
  if (period) return { currency: period.currency, source: 'period' }
  // Deleted rows don't count as evidence of a currency.
  const transaction = latestRow(
    input.transactions.filter(
      (row) => row.deletedAt === null && isInRange(input.dayOf(row), range),
    ),
  )
  if (transaction) return { currency: transaction.mainCurrency, source: 'transaction' }
  return currentMain === null ? null : { currency: currentMain, source: 'fallback' }
}

export function isInRange(day: CivilDay, range: SummaryRange): boolean {
  // Days are ISO texts, so comparing them as strings follows the calendar. The end is excluded,
  // which lets neighbouring ranges share a boundary.
  return range.start <= day && day < range.end
}

function latestPeriodOn(day: CivilDay, periods: readonly BudgetPeriodRow[]) {
  // Unlike a range, a period includes its last day.
  return firstBy(
    periods.filter(
      (period) =>
        period.periodType === 'monthly' &&
        period.deletedAt === null &&
        period.periodStart <= day &&
        day <= period.periodEnd,
    ),
    (a, b) => compareTexts(b.periodStart, a.periodStart) || compareIds(a, b),
  )
}

function latestRow(rows: readonly ReportRow[]) {
  // Rows of the same moment are settled by the later update and then by id.
  return firstBy(
    rows,
    (a, b) =>
      b.date.getTime() - a.date.getTime() ||
      b.updatedAt.getTime() - a.updatedAt.getTime() ||
      compareIds(a, b),
  )
}

function compareIds(a: { id: string }, b: { id: string }): number {
  // Letter case is ignored, so ids that differ only in case compare as equal.
  return compareTexts(a.id.toLowerCase(), b.id.toLowerCase())
}

/** What would stand first after sorting, without sorting years of rows. */
function firstBy<T>(items: readonly T[], compare: (a: T, b: T) => number): T | undefined {
  // Undefined for an empty list. Only a strictly smaller item replaces the first, so among equals
  // the earliest stays, as in a stable sort.
  let first = items[0]
  for (const item of items) {
    if (first !== undefined && compare(item, first) < 0) first = item
  }
  return first
}
