import { addCivilDays } from '../calendar/days'
import type { AmountMinor } from '../money/money'
import type { DayOf, PeriodChain, PeriodSnapshot, SpendingRow } from './rows'
import { type ChainSpending, chainSpending } from './spending'

/** A category's money in one period; planned and remaining are null when nothing is planned. */
export type CategoryEnvelope = {
  planned: AmountMinor | null
  spent: AmountMinor
  remaining: AmountMinor | null
}

/** The category's envelope in the current period, with what earlier periods carried into it. */
export function categoryEnvelope<T extends SpendingRow>(
  categoryId: string,
  chain: PeriodChain<T>,
  dayOf: DayOf<T>,
): CategoryEnvelope {
  return envelopeFrom(categoryId, chain, chainSpending(chain, dayOf))
}

export function categoryRemaining<T extends SpendingRow>(
  categoryId: string,
  chain: PeriodChain<T>,
  dayOf: DayOf<T>,
): AmountMinor | null {
  return categoryEnvelope(categoryId, chain, dayOf).remaining
}

/** Answers for any number of categories after a single look at the transactions. */
export function categoryEnvelopes<T extends SpendingRow>(
  chain: PeriodChain<T>,
  dayOf: DayOf<T>,
): (categoryId: string) => CategoryEnvelope {
  const spending = chainSpending(chain, dayOf)
  return (categoryId) => envelopeFrom(categoryId, chain, spending)
}

/** The envelope as it stands after the last period of a chain whose spending is known. */
export function envelopeFrom(
  categoryId: string,
  chain: PeriodChain<unknown>,
  spending: ChainSpending,
): CategoryEnvelope {
  const spentIn = spending.byCategory.get(categoryId)
  let envelope: CategoryEnvelope = { planned: null, spent: 0, remaining: null }
  let previous: PeriodSnapshot<unknown> | undefined

  for (const [place, snapshot] of chain.entries()) {
    const spent = spentIn?.[place] ?? 0
    const allocation = snapshot.allocations.find(
      (candidate) => candidate.categoryId === categoryId && candidate.deletedAt === null,
    )
    if (!allocation || allocation.plannedAmount === null) {
      envelope = { planned: null, spent, remaining: null }
    } else {
      // Only unspent money moves on, never a debt.
      const carried =
        allocation.carryOver && follows(snapshot, previous)
          ? Math.max(0, envelope.remaining ?? 0)
          : 0
      const planned = allocation.plannedAmount + carried
      envelope = { planned, spent, remaining: planned - spent }
    }
    previous = snapshot
  }
  return envelope
}

/** Money moves on from the day before, and only as the same money: another currency starts anew. */
function follows(
  snapshot: PeriodSnapshot<unknown>,
  previous: PeriodSnapshot<unknown> | undefined,
): boolean {
  return (
    previous !== undefined &&
    previous.period.currency === snapshot.period.currency &&
    addCivilDays(previous.period.periodEnd, 1) === snapshot.period.periodStart
  )
}
