/*
 * Puts together the model of one report from rows that the caller has already loaded. The range
 * and its currency are settled first, because every later sum counts only rows in that currency.
 * The rows are then split between the range and the one before it, which serves the comparison
 * alone. Budget figures come from reportBudget, and category figures from reportCategories.
 */
import { MINUS } from '../money/moneyText'
import { type SummaryRange, summarizePeriod, summaryRange } from './periodSummary'
import { reportBudget, reportCanSpend } from './reportBudget'
import { changeFrom, expenseByCategory, rankCategories } from './reportCategories'
import { isInRange, reportCurrency } from './reportCurrency'
import { LATEST_REPORT_OFFSET, type ReportInput, type ReportModel } from './reportModel'
import type { BudgetAllocationRow, BudgetPeriodRow, ReportRow } from './rows'

/** The report of one completed week or month; null when no currency is known to write it in. */
export function buildReport<
  T extends ReportRow,
  P extends BudgetPeriodRow,
  A extends BudgetAllocationRow,
>(input: ReportInput<T, P, A>): ReportModel | null {
  const { kind, today, weekStart, broken, isContribution } = input
  // An offset above the latest allowed one is cut down to it, so a running or future period is
  // never reported.
  const offset = Math.min(input.offset, LATEST_REPORT_OFFSET)
  const isLatest = offset === LATEST_REPORT_OFFSET
  const range = summaryRange(kind, today, offset, weekStart)
  const previousRange = summaryRange(kind, today, offset - 1, weekStart)

  const main = reportCurrency(range, input)
  if (!main) return null
  const { currency } = main
  const previousMain = reportCurrency(previousRange, input)
  // A currency found only by fallback means that the previous range had no period and no
  // transaction. Damaged rows speak against emptiness, since they may hide spending.
  const previousEmpty =
    (previousMain === null || previousMain.source === 'fallback') &&
    countBroken(broken, previousRange) === 0
  // An empty range compares as 0 in any currency; otherwise sums in two currencies must not be
  // subtracted.
  const comparable = previousEmpty || previousMain?.currency === currency

  const rows: T[] = []
  const previousRows: T[] = []
  for (const row of input.transactions) {
    const day = input.dayOf(row)
    // The ranges meet without overlapping, so a row lands in one list at most, and rows outside
    // both are dropped.
    if (isInRange(day, range)) rows.push(row)
    else if (isInRange(day, previousRange)) previousRows.push(row)
  }
  const summary = summarizePeriod(rows, currency, isContribution)
  const previousSummary = summarizePeriod(previousRows, currency, isContribution)

  // A month gets the budget result and the latest week gets today's amount; no report has both.
  // Without a comparable range, the comparison and each category's change are null.
  return {
    kind,
    offset,
    start: range.start,
    end: range.end,
    isLatest,
    currency,
    summary,
    counted: rows.filter((row) => row.type !== 'transfer' && row.mainCurrency === currency).length,
    budget: kind === 'month' ? reportBudget(range, input) : null,
    canSpend: kind === 'week' && isLatest ? reportCanSpend(input) : null,
    ...rankCategories(
      expenseByCategory(rows, currency, input),
      comparable ? expenseByCategory(previousRows, currency, input) : null,
    ),
    comparison: comparable
      ? { expense: changeFrom(previousSummary.expense, summary.expense), previousEmpty }
      : null,
    excluded: {
      otherMain: summary.otherMain,
      broken: countBroken(broken, range),
      undated: broken.filter((days) => days === null).length,
    },
  }
}

/** A whole percentage as text, with a true minus sign and, when asked, a plus. */
export function percentValueText(value: number, sign: 'negative' | 'always'): string {
  // The value is negated so that its own hyphen doesn't follow the typographic minus.
  if (value < 0) return `${MINUS}${-value}`
  return value > 0 && sign === 'always' ? `+${value}` : String(value)
}

/** The damaged rows that touch a range. */
function countBroken(broken: ReportInput['broken'], range: SummaryRange): number {
  // The last day of a damaged row is inclusive while the end of the range is not. Rows without
  // days are passed over here and counted as undated.
  return broken.filter((days) => days && days.first < range.end && days.last >= range.start).length
}
