import { type CivilDay, civilDaysUntil } from '../calendar/days'
import type { AmountMinor } from '../money/money'
import { envelopeFrom } from './envelopes'
import type { BudgetPeriodRow, DayOf, PeriodChain, PeriodSnapshot, SpendingRow } from './rows'
import { type ChainSpending, chainSpending, isSpentIn } from './spending'

/** One expected outflow, in the current period's currency. */
export type Obligation = {
  categoryId: string | null
  day: CivilDay
  amountMain: AmountMinor
}

/** The money held back: planned obligations, and what fixed allocations need beyond them. */
export type ReserveBreakdown = {
  total: AmountMinor
  planned: AmountMinor
  fixedBeyondPlanned: AmountMinor
}

/** Spent in the current period. */
export function periodSpent<T extends SpendingRow>(
  chain: PeriodChain<T>,
  dayOf: DayOf<T>,
): AmountMinor {
  const { period, transactions } = currentOf(chain)
  let spent = 0
  for (const row of transactions) {
    if (isSpentIn(period, row, dayOf)) spent += row.amountMain
  }
  return spent
}

export function reserveBreakdown<T extends SpendingRow>(
  chain: PeriodChain<T>,
  dayOf: DayOf<T>,
  obligations: readonly Obligation[] = [],
): ReserveBreakdown {
  return reserveFrom(chain, chainSpending(chain, dayOf), obligations)
}

export function reserved<T extends SpendingRow>(
  chain: PeriodChain<T>,
  dayOf: DayOf<T>,
  obligations: readonly Obligation[] = [],
): AmountMinor {
  return reserveBreakdown(chain, dayOf, obligations).total
}

/** What may still be spent in the current period; null without a total limit. */
export function freeToSpend<T extends SpendingRow>(
  chain: PeriodChain<T>,
  dayOf: DayOf<T>,
  obligations: readonly Obligation[] = [],
): AmountMinor | null {
  return freeFrom(chain, chainSpending(chain, dayOf), obligations)
}

/** What the total limit leaves beside all planned allocations; null without a total limit. */
export function discretionaryPool(snapshot: PeriodSnapshot<unknown>): AmountMinor | null {
  if (snapshot.period.totalLimit === null) return null
  let pool = snapshot.period.totalLimit
  for (const { deletedAt, kind, plannedAmount } of snapshot.allocations) {
    if (deletedAt === null && kind !== 'discretionary') pool -= plannedAmount ?? 0
  }
  return pool
}

/** Share of the limit that is used up; above 1 when overspent. */
export function limitUsage(spent: AmountMinor, limit: AmountMinor): number {
  if (limit <= 0) return spent > 0 ? 1 : 0
  return spent / limit
}

/** Days left in the period, today included; 0 or less once it is over. */
export function daysLeftInPeriod(
  today: CivilDay,
  period: Pick<BudgetPeriodRow, 'periodEnd'>,
): number {
  return civilDaysUntil(today, period.periodEnd)
}

/** What may be spent a day until the period ends; null without a total limit. */
export function dailyPace<T extends SpendingRow>(
  chain: PeriodChain<T>,
  today: CivilDay,
  dayOf: DayOf<T>,
  obligations: readonly Obligation[] = [],
): AmountMinor | null {
  const free = freeToSpend(chain, dayOf, obligations)
  return free === null ? null : paceOf(free, daysLeftInPeriod(today, currentOf(chain).period))
}

export function paceOf(free: AmountMinor, daysLeft: number): AmountMinor {
  return daysLeft > 0 ? Math.floor(free / daysLeft) : free
}

/** The current period; callers ask only once there is one. */
export function currentOf<T>(chain: PeriodChain<T>): PeriodSnapshot<T> {
  const current = chain.at(-1)
  if (!current) throw new Error('safe-to-spend: empty period chain')
  return current
}

/** Free to spend, from spending that is already added up. */
export function freeFrom(
  chain: PeriodChain<unknown>,
  spending: ChainSpending,
  obligations: readonly Obligation[],
): AmountMinor | null {
  const { totalLimit } = currentOf(chain).period
  if (totalLimit === null) return null
  const spent = spending.totals[chain.length - 1] ?? 0
  return totalLimit - spent - reserveFrom(chain, spending, obligations).total
}

function reserveFrom(
  chain: PeriodChain<unknown>,
  spending: ChainSpending,
  obligations: readonly Obligation[],
): ReserveBreakdown {
  const { period, allocations } = currentOf(chain)

  // Obligations of earlier days count too: they are not yet posted or confirmed.
  let planned = 0
  const plannedIn = new Map<string | null, AmountMinor>()
  for (const { categoryId, day, amountMain } of obligations) {
    if (day > period.periodEnd || amountMain <= 0) continue
    planned += amountMain
    plannedIn.set(categoryId, (plannedIn.get(categoryId) ?? 0) + amountMain)
  }

  let fixedBeyondPlanned = 0
  for (const { categoryId, deletedAt, kind, plannedAmount } of allocations) {
    if (deletedAt !== null || kind !== 'fixed' || plannedAmount === null) continue
    const remaining = envelopeFrom(categoryId, chain, spending).remaining ?? 0
    fixedBeyondPlanned += Math.max(0, remaining - (plannedIn.get(categoryId) ?? 0))
  }
  return { total: planned + fixedBeyondPlanned, planned, fixedBeyondPlanned }
}
