import { monthlyBounds } from '../calendar/days'
import type {
  BudgetAllocationRow,
  BudgetPeriodRow,
  PeriodChain,
  RecurringTemplateRow,
  ReportRow,
} from './rows'

// Small rows for the tests of this folder: each test names only the fields it is about.

export type TestRow = ReportRow & { day: string }

export const dayOf = (row: TestRow) => row.day

export function expense(day: string, amountMain: number, fields: Partial<TestRow> = {}): TestRow {
  const date = new Date(`${day}T12:00:00Z`)
  return {
    id: `${day}-${amountMain}`,
    type: 'expense',
    categoryId: 'food',
    amountMain,
    mainCurrency: 'EUR',
    date,
    updatedAt: date,
    deletedAt: null,
    day,
    ...fields,
  }
}

/** The monthly period of "YYYY-MM", which is its id too. */
export function month(id: string, fields: Partial<BudgetPeriodRow> = {}): BudgetPeriodRow {
  const { start, end } = monthlyBounds(`${id}-01`)
  return {
    id,
    periodType: 'monthly',
    periodStart: start,
    periodEnd: end,
    totalLimit: null,
    currency: 'EUR',
    deletedAt: null,
    ...fields,
  }
}

export function allocation(
  budgetPeriodId: string,
  plannedAmount: number | null,
  fields: Partial<BudgetAllocationRow> = {},
): BudgetAllocationRow {
  return {
    budgetPeriodId,
    categoryId: 'food',
    kind: plannedAmount === null ? 'discretionary' : 'flexible',
    plannedAmount,
    carryOver: true,
    deletedAt: null,
    ...fields,
  }
}

export function chainOf(
  periods: readonly BudgetPeriodRow[],
  allocations: readonly BudgetAllocationRow[],
  transactions: readonly TestRow[],
): PeriodChain<TestRow> {
  return periods.map((period) => ({
    period,
    allocations: allocations.filter(({ budgetPeriodId }) => budgetPeriodId === period.id),
    transactions,
  }))
}

export function template(fields: Partial<RecurringTemplateRow> = {}): RecurringTemplateRow {
  return {
    id: 'template',
    type: 'expense',
    userId: 'me',
    spaceId: null,
    accountId: 'card',
    categoryId: 'food',
    targetAccountId: null,
    rrule: 'FREQ=WEEKLY;BYDAY=MO',
    autoPost: false,
    nextDate: '2025-03-03',
    createdAt: new Date('2025-01-01T12:00:00Z'),
    amount: 1_000,
    currency: 'EUR',
    ...fields,
  }
}
