import { dayBeginMs } from '@/i18n'
import type {
  BudgetAllocationRecord,
  BudgetPeriodRecord,
  TransactionRecord,
} from '../schema/records'
import { budgetChainOf, type Months } from './budget'

type Records = readonly [
  readonly BudgetPeriodRecord[],
  readonly BudgetAllocationRecord[],
  readonly TransactionRecord[],
]

/** What was last made of each list of transactions. */
const made = new WeakMap<object, { from: readonly unknown[]; months: Months }>()

/**
 * The months up to today. Years of transactions take a while to add up, so all who show a scope's
 * budget share what the first of them has made of the same records on the same day.
 */
export function monthsOf(records: Records, today: Date): Months {
  const [periods, allocations, transactions] = records
  const from = [periods, allocations, dayBeginMs(today)]
  const known = made.get(transactions)
  if (known && from.every((value, index) => value === known.from[index])) return known.months
  const months = budgetChainOf(periods, allocations, transactions, today)
  made.set(transactions, { from, months })
  return months
}
