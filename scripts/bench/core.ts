import {
  addCivilDays,
  type BudgetAllocationRow,
  type BudgetPeriodRow,
  buildMonthlyChain,
  buildReport,
  canISpend,
  civilDay,
  monthlyBounds,
  NO_PLANNED,
  periodSpent,
  type ReportRow,
} from '@/core'
import { type Figure, measureAgainst } from './figure'

const MONTHS = 24
const CATEGORIES = 50
const FIXED = 20
const TRANSACTIONS = 100_000
const TODAY = '2026-12-15'

type Row = ReportRow & { day: string }

/** What the budget questions cost over years of rows, against one look at the same rows. */
export function coreFigures(): Promise<Figure[]> {
  const { periods, allocations, transactions } = household()
  const dayOf = (row: Row) => row.day
  const chain = buildMonthlyChain(periods, allocations, transactions, TODAY)

  return measureAgainst({ name: 'periodSpent', run: () => periodSpent(chain, dayOf) }, [
    {
      name: 'canISpend',
      limit: 5,
      // A new list each time, since what was spent in the same one is remembered.
      run: () => canISpend(5_000, 'category-7', [...chain], TODAY, dayOf),
    },
    {
      name: 'buildReport',
      limit: 10,
      run: () =>
        buildReport({
          kind: 'month',
          offset: -1,
          today: TODAY,
          weekStart: 'monday',
          scope: 'personal',
          currentMain: 'EUR',
          periods,
          allocations,
          transactions,
          broken: [],
          dayOf,
          knownCategory: () => true,
          isContribution: () => false,
          reserve: () => NO_PLANNED,
        }),
    },
  ])
}

/** Two years of a busy household, the same on every run. */
function household() {
  const periods: BudgetPeriodRow[] = []
  const allocations: BudgetAllocationRow[] = []
  for (let month = 0; month < MONTHS; month += 1) {
    const { start, end } = monthlyBounds(civilDay(2025, month, 1))
    const id = `period-${month}`
    periods.push({
      id,
      periodType: 'monthly',
      periodStart: start,
      periodEnd: end,
      totalLimit: 100_000_000,
      currency: 'EUR',
      deletedAt: null,
    })
    for (let category = 0; category < CATEGORIES; category += 1) {
      allocations.push({
        budgetPeriodId: id,
        categoryId: `category-${category}`,
        kind: category < FIXED ? 'fixed' : 'flexible',
        plannedAmount: 2_000_000,
        carryOver: true,
        deletedAt: null,
      })
    }
  }

  const transactions: Row[] = []
  for (let index = 0; index < TRANSACTIONS; index += 1) {
    const day = addCivilDays('2025-01-01', Math.floor((index * 714) / TRANSACTIONS))
    const date = new Date(`${day}T12:00:00Z`)
    transactions.push({
      id: `transaction-${index}`,
      type: index % 10 === 0 ? 'income' : 'expense',
      categoryId: `category-${(index * 7) % CATEGORIES}`,
      amountMain: 100 + (index % 900),
      mainCurrency: 'EUR',
      date,
      updatedAt: date,
      deletedAt: null,
      day,
    })
  }
  return { periods, allocations, transactions }
}
