import type { CivilDay } from '../calendar/days'
import type { AmountMinor } from '../money/money'

// The core depends on no database: these types name only the fields that the budget and the
// reports read, so that stored records fit as they are and are handed back with their own type.

/** A transaction, as far as budgets read it. */
export type SpendingRow = {
  type: 'income' | 'expense' | 'transfer'
  categoryId: string | null
  amountMain: AmountMinor
  mainCurrency: string
  deletedAt: Date | null
}

/** A transaction, as far as reports read it. */
export type ReportRow = SpendingRow & {
  id: string
  date: Date
  updatedAt: Date
}

export type BudgetPeriodRow = {
  id: string
  periodType: 'monthly' | 'weekly' | 'custom'
  /** First and last day; both belong to the period. */
  periodStart: CivilDay
  periodEnd: CivilDay
  totalLimit: AmountMinor | null
  currency: string
  deletedAt: Date | null
}

export type BudgetAllocationRow = {
  budgetPeriodId: string
  categoryId: string
  kind: 'fixed' | 'flexible' | 'discretionary'
  /** Null exactly for the kind "discretionary". */
  plannedAmount: AmountMinor | null
  carryOver: boolean
  deletedAt: Date | null
}

/** A recurring transaction, as far as planned obligations read it. */
export type RecurringTemplateRow = {
  id: string
  type: 'income' | 'expense' | 'contribution'
  userId: string
  spaceId: string | null
  accountId: string
  categoryId: string | null
  /** The space account that a contribution goes to. */
  targetAccountId: string | null
  rrule: string
  autoPost: boolean
  nextDate: CivilDay
  createdAt: Date
  amount: AmountMinor
  currency: string
}

/** The day a transaction belongs to: the local day on a device. */
export type DayOf<T> = (transaction: T) => CivilDay

/** One budget period with what it is judged by. */
export type PeriodSnapshot<
  T = SpendingRow,
  P = BudgetPeriodRow,
  A extends BudgetAllocationRow = BudgetAllocationRow,
> = {
  period: P
  allocations: readonly A[]
  /** All of the scope's transactions, shared by every snapshot of a chain. */
  transactions: readonly T[]
}

/** Budget periods, oldest first; the last one is the current period. */
export type PeriodChain<T = SpendingRow> = readonly PeriodSnapshot<T>[]
