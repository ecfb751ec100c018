import { budgetChainOf, budgetOfMonth } from '../../src/data/budget/budget'
import type {
  BudgetAllocationRecord,
  BudgetPeriodRecord,
  TransactionRecord,
} from '../../src/data/schema/records'
import { transactionRecord } from './records'

/** The day of all that this budget holds. */
export const TODAY = new Date(2026, 2, 22, 12)
export const common = {
  userId: 'me',
  spaceId: null,
  createdAt: TODAY,
  updatedAt: TODAY,
  deletedAt: null,
}

export const march = (fields: Partial<BudgetPeriodRecord> = {}): BudgetPeriodRecord => ({
  ...common,
  id: 'march',
  periodType: 'monthly',
  periodStart: '2026-03-01',
  periodEnd: '2026-03-31',
  totalLimit: 1000,
  currency: 'EUR',
  ...fields,
})

export const allocation = (
  kind: BudgetAllocationRecord['kind'],
  plannedAmount: number | null,
): BudgetAllocationRecord => ({
  ...common,
  id: kind,
  budgetPeriodId: 'march',
  categoryId: kind,
  kind,
  plannedAmount,
  carryOver: false,
})

export const spend = (amountMain: number, date = TODAY, fields: Partial<TransactionRecord> = {}) =>
  transactionRecord({ amountMain, date, ...fields })

/** March with a limit of 1000 euros, as a screen gets it. */
export function budgetOf(
  transactions: TransactionRecord[],
  { allocations = [] as BudgetAllocationRecord[], totalLimit = 1000 as number | null } = {},
) {
  const months = budgetChainOf([march({ totalLimit })], allocations, transactions, TODAY)
  const [month] = months.chain
  if (!month) throw new Error('no month')
  return budgetOfMonth(months, month, 'EUR', TODAY)
}
