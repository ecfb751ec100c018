import type { Translate } from '@/i18n'
import type { SetupState } from './heroState'

export type SetupStep = {
  key: 'currency' | 'account' | 'limit' | 'first-expense'
  /** Its place among all steps, from 1 on. */
  place: number
  title: string
  done: boolean
  /** The one to do next. */
  current: boolean
}

/**
 * The way to the first daily figure. Someone who has been here for long sees only the step that a
 * new month opens again, not what they did years ago.
 */
export function setupSteps(state: SetupState, t: Translate): SetupStep[] {
  const steps = [
    {
      key: 'currency',
      title: t('dashboard.setupCurrency', { currency: state.currency }),
      done: true,
    },
    { key: 'account', title: t('dashboard.setupAccount'), done: state.account },
    { key: 'limit', title: t('dashboard.setupLimit'), done: state.limit },
    { key: 'first-expense', title: t('dashboard.setupFirstExpense'), done: state.firstExpense },
  ] as const
  const next = steps.findIndex(({ done }) => !done)
  const all = steps.map((step, index) => ({ ...step, place: index + 1, current: index === next }))
  const open = all.filter(({ done }) => !done)
  return open.length === 1 ? open : all
}
