import * as core from '@/core'
import { localDayOf } from '@/i18n'
import type {
  BudgetAllocationRecord,
  BudgetPeriodRecord,
  RecurringTransactionRecord,
  TransactionRecord,
} from '../schema/records'

// The budget arithmetic of the core on the calendar of this device: what was spent at 23:30 on the
// last day of a month belongs to that month, whatever day it is in Greenwich. Screens take these
// functions, never those of the core.

/** What was spent on one local day in one category, as if in one transaction. */
type DaySpending = core.SpendingRow & { day: core.CivilDay; expenses: number }

/** One month of a scope's budget, with the records it is judged by. */
export type BudgetMonth = core.PeriodSnapshot<
  DaySpending,
  BudgetPeriodRecord,
  BudgetAllocationRecord
>

/** The months of a scope's budget, the oldest first. */
export type BudgetChain = readonly BudgetMonth[]

export type PlannedObligations = core.PlannedResult<RecurringTransactionRecord>
export type PlannedItem = core.PlannedItem<RecurringTransactionRecord>

// These know no days.
export { discretionaryPool, NO_PLANNED } from '@/core'

type Obligations = readonly core.Obligation[]

const txDay = (spending: DaySpending) => spending.day

/**
 * Every figure of the budget adds up all that was ever spent, and a local day is slow to find out:
 * with years of transactions, answers come at once only when both are done beforehand.
 */
function spendingByDay(transactions: readonly TransactionRecord[]): DaySpending[] {
  const sums = new Map<string, DaySpending>()
  for (const { type, categoryId, amountMain, mainCurrency, deletedAt, date } of transactions) {
    if (type !== 'expense' || deletedAt !== null) continue
    const day = localDayOf(date)
    const key = [day, mainCurrency, categoryId].join()
    const sum = sums.get(key)
    if (!sum) {
      sums.set(key, { type, categoryId, amountMain, mainCurrency, deletedAt, day, expenses: 1 })
      continue
    }
    sum.amountMain += amountMain
    sum.expenses += 1
  }
  return [...sums.values()]
}

export const buildMonthlyChain = (
  periods: readonly BudgetPeriodRecord[],
  allocations: readonly BudgetAllocationRecord[],
  transactions: readonly TransactionRecord[],
  today: Date,
): BudgetMonth[] =>
  core.buildMonthlyChain(periods, allocations, spendingByDay(transactions), localDayOf(today))

export const currentSnapshot = (chain: BudgetChain, today: Date): BudgetMonth | undefined =>
  core.currentSnapshot(chain, localDayOf(today))

/** The month's expenses that no figure counts: they were recorded under another main currency. */
export function otherMainExpenses({ period, transactions }: BudgetMonth): number {
  let left = 0
  for (const { mainCurrency, day, expenses } of transactions) {
    const inMonth = period.periodStart <= day && day <= period.periodEnd
    if (inMonth && mainCurrency !== period.currency) left += expenses
  }
  return left
}

export const periodSpent = (chain: BudgetChain) => core.periodSpent(chain, txDay)

/** For a list of categories: looks at the transactions only once. */
export const categoryEnvelopes = (chain: BudgetChain) => core.categoryEnvelopes(chain, txDay)

export const reserveBreakdown = (chain: BudgetChain, obligations?: Obligations) =>
  core.reserveBreakdown(chain, txDay, obligations)

export const freeToSpend = (chain: BudgetChain, obligations?: Obligations) =>
  core.freeToSpend(chain, txDay, obligations)

export const dailyPace = (chain: BudgetChain, today: Date, obligations?: Obligations) =>
  core.dailyPace(chain, localDayOf(today), txDay, obligations)

export const canISpend = (
  amount: core.AmountMinor,
  categoryId: string,
  chain: BudgetChain,
  today: Date,
  obligations?: Obligations,
) => core.canISpend(amount, categoryId, chain, localDayOf(today), txDay, obligations)

/** What recurring templates still take out of the period, by the app's rule for reminders. */
export const plannedObligations = (
  input: Omit<core.PlannedInput<RecurringTransactionRecord>, 'reminderPendingSince'>,
): PlannedObligations =>
  core.plannedObligations({ ...input, reminderPendingSince: core.REMINDER_PENDING_SINCE })
