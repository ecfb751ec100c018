import type { CivilDay, RateResolution, RateString } from '@/core'
import type { MainRatePlan } from '@/data/money/ratePlans'

/** Where the rate of a converted amount comes from. */
export type RateBasis =
  | { kind: 'auto'; date: CivilDay; erapi: boolean }
  /** The user's own rate for all transactions. */
  | { kind: 'custom' }
  /** The rate of this transaction. */
  | { kind: 'record' }

/** What a plan will price the transaction at; null while it has no rate. */
export const rateOfPlan = (plan: MainRatePlan): RateString | null =>
  'rate' in plan ? plan.rate : null

/** Null where there is nothing to tell: no rate, or nothing to convert. */
export function basisOfPlan(plan: MainRatePlan): RateBasis | null {
  switch (plan.kind) {
    case 'auto':
      return plan.date === null
        ? { kind: 'record' }
        : { kind: 'auto', date: plan.date, erapi: plan.erapi }
    case 'custom':
    case 'record':
      return { kind: plan.kind }
    default:
      return null
  }
}

export function basisOfRate(rate: RateResolution): RateBasis {
  if (rate.kind === 'auto') return { kind: 'auto', date: rate.date, erapi: rate.erapi === true }
  return { kind: 'custom' }
}
