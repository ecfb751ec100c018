import { type CivilDay, monthlyBounds } from '../calendar/days'
import type { BudgetAllocationRow, BudgetPeriodRow, PeriodSnapshot } from './rows'
import { compareTexts } from './textOrder'

/** The monthly periods up to the month of the day, oldest first, with what they are judged by. */
export function buildMonthlyChain<P extends BudgetPeriodRow, A extends BudgetAllocationRow, T>(
  periods: readonly P[],
  allocations: readonly A[],
  transactions: readonly T[],
  day: CivilDay,
): PeriodSnapshot<T, P, A>[] {
  const monthStart = monthlyBounds(day).start
  const byPeriod = new Map<string, A[]>()
  for (const allocation of allocations) {
    if (allocation.deletedAt !== null) continue
    const siblings = byPeriod.get(allocation.budgetPeriodId)
    if (siblings) siblings.push(allocation)
    else byPeriod.set(allocation.budgetPeriodId, [allocation])
  }
  return periods
    .filter(
      (period) =>
        period.periodType === 'monthly' &&
        period.deletedAt === null &&
        period.periodStart <= monthStart,
    )
    .sort((a, b) => compareTexts(a.periodStart, b.periodStart))
    .map((period) => ({ period, allocations: byPeriod.get(period.id) ?? [], transactions }))
}

/** The day's own month in a chain built for that day; none when that month has no period. */
export function currentSnapshot<S extends PeriodSnapshot<unknown>>(
  chain: readonly S[],
  day: CivilDay,
): S | undefined {
  const newest = chain.at(-1)
  return newest?.period.periodStart === monthlyBounds(day).start ? newest : undefined
}
