import type { CivilDay } from '../calendar/days'
import type { AmountMinor } from '../money/money'
import type { BudgetPeriodRow, DayOf, PeriodChain, SpendingRow } from './rows'

/** What was spent in each period of a chain, in the order of the chain. */
export type ChainSpending = {
  totals: readonly AmountMinor[]
  /** Holds only the categories that something was spent in. */
  byCategory: ReadonlyMap<string | null, readonly AmountMinor[]>
}

/** Whether a transaction counts as spent in a period. */
export function isSpentIn<T extends SpendingRow>(
  period: BudgetPeriodRow,
  row: T,
  dayOf: DayOf<T>,
): boolean {
  return isLiveExpense(row) && row.mainCurrency === period.currency && holds(period, dayOf(row))
}

/** What each chain came to, and by which days. */
const known = new WeakMap<object, { dayOf: unknown; spending: ChainSpending }>()

/**
 * What was spent in a whole chain. Every figure of a budget asks for it, so it is added up only
 * once; a chain never changes.
 */
export function chainSpending<T extends SpendingRow>(
  chain: PeriodChain<T>,
  dayOf: DayOf<T>,
): ChainSpending {
  const last = known.get(chain)
  if (last?.dayOf === dayOf) return last.spending
  const spending = addUp(chain, dayOf)
  known.set(chain, { dayOf, spending })
  return spending
}

/** Looks at each row once, however many periods there are. */
function addUp<T extends SpendingRow>(chain: PeriodChain<T>, dayOf: DayOf<T>): ChainSpending {
  const totals = chain.map(() => 0)
  const byCategory = new Map<string | null, AmountMinor[]>()

  // Snapshots of one chain share their list, so this is a single round.
  for (const transactions of new Set(chain.map((snapshot) => snapshot.transactions))) {
    const periodsOn = periodFinder(chain, transactions)
    for (const row of transactions) {
      if (!isLiveExpense(row)) continue
      for (const { place, period } of periodsOn(dayOf(row))) {
        if (row.mainCurrency !== period.currency) continue
        let sums = byCategory.get(row.categoryId)
        if (!sums) {
          sums = chain.map(() => 0)
          byCategory.set(row.categoryId, sums)
        }
        sums[place] = (sums[place] ?? 0) + row.amountMain
        totals[place] = (totals[place] ?? 0) + row.amountMain
      }
    }
  }
  return { totals, byCategory }
}

function isLiveExpense(row: SpendingRow): boolean {
  return row.type === 'expense' && row.deletedAt === null
}

function holds(period: BudgetPeriodRow, day: CivilDay): boolean {
  return period.periodStart <= day && day <= period.periodEnd
}

/** Finds the periods judged by these transactions that hold a day, searching once per day. */
function periodFinder<T>(chain: PeriodChain<T>, transactions: readonly T[]) {
  const periods = chain
    .map((snapshot, place) => ({ place, ...snapshot }))
    .filter((snapshot) => snapshot.transactions === transactions)
  const byDay = new Map<CivilDay, typeof periods>()
  return (day: CivilDay) => {
    let found = byDay.get(day)
    if (!found) {
      found = periods.filter(({ period }) => holds(period, day))
      byDay.set(day, found)
    }
    return found
  }
}
