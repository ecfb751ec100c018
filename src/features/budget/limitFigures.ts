import { type AmountMinor, limitUsage } from '@/core'
import type { Budget } from '@/data/budget/budget'
import type { ProgressTone } from '@/ui/states/ProgressBar'

/** Why nothing is free, and the amount to name: the excess, or all that is held back. */
type Overspend = { reason: 'limit' | 'reserve'; amount: AmountMinor }

export function overspend({ free, spent, reserved, current }: Budget): Overspend | null {
  if (free === null || free >= 0) return null
  const excess = spent - (current.totalLimit ?? 0)
  return excess > 0 ? { reason: 'limit', amount: excess } : { reason: 'reserve', amount: reserved }
}

/** What the limit card shows below the limit. */
export type PeriodLimitFigures = {
  spent: AmountMinor
  free: AmountMinor
  pace: AmountMinor
  reserved: AmountMinor
  /** The part of the limit that is spent; above 1 when overspent. */
  usage: number
  over: Overspend | null
  barTone: ProgressTone
}

/** Null without a total limit. */
export function periodFigures(view: Budget): PeriodLimitFigures | null {
  const { spent, free, pace, reserved, current } = view
  if (current.totalLimit === null || free === null || pace === null) return null
  const over = overspend(view)
  const usage = limitUsage(spent, current.totalLimit)
  return { spent, free, pace, reserved, usage, over, barTone: limitBarTone(over) }
}

function limitBarTone(over: Overspend | null): ProgressTone {
  if (!over) return 'brand'
  return over.reason === 'limit' ? 'danger' : 'warning'
}
