import type { AmountMinor, CivilDay } from '@/core'
import type { Budget } from '@/data/budget/budget'
import type { PlainMessageKey } from '@/i18n'
import { overspend } from '../budget/limitFigures'

/** What the home tab says about spending today. Amounts are in the budget's own currency. */
export type HomeHeroState =
  | {
      kind: 'pace'
      /** What may be spent a day until the month ends. */
      pace: AmountMinor
      free: AmountMinor
      reserved: AmountMinor
      currency: string
      periodEnd: CivilDay
      otherMain: number
    }
  | {
      kind: 'over'
      reason: 'limit' | 'reserve'
      amount: AmountMinor
      currency: string
      /** Expenses of the month that its figures leave out. */
      otherMain: number
    }
  | { kind: 'empty'; missing: MissingForHero; steps: SetupState }
  | { kind: 'unknown' }

type MissingForHero = 'account-and-limit' | 'account' | 'limit'

/** How far the user has come in setting up. */
export type SetupState = {
  currency: string
  account: boolean
  limit: boolean
  firstExpense: boolean
}

export const HERO_EMPTY_TITLE_KEY = {
  'account-and-limit': 'dashboard.heroEmptyAccountAndLimit',
  account: 'dashboard.heroEmptyAccount',
  limit: 'dashboard.heroEmptyLimit',
} as const satisfies Record<MissingForHero, PlainMessageKey>

export function homeHeroState(
  budget: Budget | null,
  counts: { accounts: number; expenses: number },
): HomeHeroState {
  if (!budget) return { kind: 'unknown' }
  const { free, pace, reserved, mainCurrency, otherMain, current } = budget
  const { currency, periodEnd, totalLimit } = current
  const over = overspend(budget)
  if (over) return { kind: 'over', ...over, currency, otherMain }
  if (pace !== null && free !== null) {
    return { kind: 'pace', pace, free, reserved, currency, periodEnd, otherMain }
  }
  const account = counts.accounts > 0
  const limit = totalLimit !== null
  const missing = account ? 'limit' : limit ? 'account' : 'account-and-limit'
  const firstExpense = counts.expenses > 0
  return { kind: 'empty', missing, steps: { currency: mainCurrency, account, limit, firstExpense } }
}

/** A newcomer is led to the first account by the steps, not by an empty card as well. */
export const hideAccountsOnHome = (hero: HomeHeroState, accounts: number): boolean =>
  hero.kind === 'empty' && accounts === 0
