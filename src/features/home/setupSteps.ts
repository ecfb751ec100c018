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

/** The way to a daily figure, which each month without a limit opens again. */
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
  return steps.map((step, index) => ({ ...step, place: index + 1, current: index === next }))
}
