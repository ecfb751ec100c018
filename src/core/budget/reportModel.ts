import type { CivilDay, WeekStart } from '../calendar/days'
import type { AmountMinor } from '../money/money'
import type { PeriodSummary } from './periodSummary'
import type { PlannedResult } from './planned'
import type { BudgetAllocationRow, BudgetPeriodRow, DayOf, ReportRow } from './rows'

/** The reports there are, in the order of the report screen's selector. */
export const REPORT_KINDS = ['month', 'week'] as const
export type ReportKind = (typeof REPORT_KINDS)[number]

/** The last completed period: nothing is reported while a period still runs. */
export const LATEST_REPORT_OFFSET = -1

/** The categories a report names; the rest is summed up as "other". */
export const TOP_CATEGORIES = 5

export type ReportInput<
  T extends ReportRow = ReportRow,
  P extends BudgetPeriodRow = BudgetPeriodRow,
  A extends BudgetAllocationRow = BudgetAllocationRow,
> = {
  kind: ReportKind
  /** Periods from the running one: -1 is the last completed. */
  offset: number
  today: CivilDay
  weekStart: WeekStart
  scope: 'personal' | 'space'
  /** The scope's current main currency. */
  currentMain: string | null
  periods: readonly P[]
  allocations: readonly A[]
  transactions: readonly T[]
  /** The days that each damaged row spans; null for a row without a usable day. */
  broken: readonly ({ first: CivilDay; last: CivilDay } | null)[]
  dayOf: DayOf<T>
  /** Whether the report can name a category. */
  knownCategory: (categoryId: string) => boolean
  isContribution: (transaction: T) => boolean
  reserve: (period: P) => Pick<PlannedResult, 'obligations' | 'withoutRate'>
}

/** A difference from the period before; no percentage when there was nothing then. */
export type ReportChange = { diff: AmountMinor; percent: number | null }

/** The month's budget as it ended. */
export type ReportBudget = {
  currency: string
  limit: AmountMinor | null
  spent: AmountMinor
  percent: number | null
  /** By how much each overspent envelope was passed. */
  overspent: { categoryId: string; amount: AmountMinor }[]
  /** Carried into the next month; null when that month has no budget. */
  carryOver: AmountMinor | null
}

/** What the current month still allows today. */
export type ReportCanSpend = { amount: AmountMinor | null; currency: string; withoutRate: number }

export type ReportCategory = {
  /** Null for all expenses without a category that the report can name. */
  categoryId: string | null
  amount: AmountMinor
  percent: number | null
  change: ReportChange | null
}

export type ReportModel = {
  kind: ReportKind
  offset: number
  start: CivilDay
  end: CivilDay
  isLatest: boolean
  currency: string
  summary: PeriodSummary
  /** Rows that the figures rest on; 0 for an empty period. */
  counted: number
  /** Only in monthly reports. */
  budget: ReportBudget | null
  /** Only in the latest weekly report. */
  canSpend: ReportCanSpend | null
  categories: ReportCategory[]
  other: { amount: AmountMinor; percent: number | null; count: number } | null
  /** Null when the period before was kept in another currency. */
  comparison: { expense: ReportChange; previousEmpty: boolean } | null
  excluded: { otherMain: number; broken: number; undated: number }
}
