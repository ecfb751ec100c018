import type { CivilDay } from '../calendar/days'
import type { AmountMinor } from '../money/money'
import { currentOf, daysLeftInPeriod, freeFrom, type Obligation, paceOf } from './budget'
import { envelopeFrom } from './envelopes'
import type { DayOf, PeriodChain, SpendingRow } from './rows'
import { chainSpending } from './spending'

/** "YES_BUT": the money is there, but the category's envelope is not enough. */
export type SpendVerdict = 'NO' | 'YES_BUT' | 'YES'

export type CanISpendResult =
  /** Neither a total limit nor an envelope to judge by. */
  | { status: 'no-grounds' }
  | {
      status: 'answered'
      verdict: SpendVerdict
      currency: string
      categoryRemaining: AmountMinor | null
      categoryAfter: AmountMinor | null
      free: AmountMinor | null
      freeAfter: AmountMinor | null
      daysLeft: number
      dailyPaceAfter: AmountMinor | null
    }

/** Judges an expense in the current period's currency before it is made. */
export function canISpend<T extends SpendingRow>(
  amount: AmountMinor,
  categoryId: string,
  chain: PeriodChain<T>,
  today: CivilDay,
  dayOf: DayOf<T>,
  obligations: readonly Obligation[] = [],
): CanISpendResult {
  const { period } = currentOf(chain)
  const spending = chainSpending(chain, dayOf)
  const free = freeFrom(chain, spending, obligations)
  const categoryRemaining = envelopeFrom(categoryId, chain, spending).remaining
  if (free === null && categoryRemaining === null) return { status: 'no-grounds' }

  const daysLeft = daysLeftInPeriod(today, period)
  const freeAfter = free === null ? null : free - amount
  const categoryAfter = categoryRemaining === null ? null : categoryRemaining - amount
  return {
    status: 'answered',
    verdict: verdictOf(freeAfter, categoryAfter),
    currency: period.currency,
    categoryRemaining,
    categoryAfter,
    free,
    freeAfter,
    daysLeft,
    dailyPaceAfter: freeAfter === null ? null : paceOf(freeAfter, daysLeft),
  }
}

function verdictOf(freeAfter: AmountMinor | null, categoryAfter: AmountMinor | null): SpendVerdict {
  if (freeAfter !== null && freeAfter < 0) return 'NO'
  if (categoryAfter !== null && categoryAfter < 0) return 'YES_BUT'
  return 'YES'
}
