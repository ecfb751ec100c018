import { useToday } from '@/i18n'
import { useStore } from '@/platform/store'
import { all, type Load } from '../live/load'
import { useSettled } from '../live/settled'
import { useMade } from '../live/useMade'
import type { Scope } from '../scope/scope'
import { activeScope } from '../scope/scope'
import { type Budget, runningBudget } from './budget'
import { monthsOf } from './months'
import { useBudgetRecords } from './useBudgetRecords'
import { useMissingMonth } from './useMissingMonth'

/**
 * The budget of a scope, by default the active one, in the month of today; a month that has none
 * yet gets one. Its figures hold still while their records are read anew.
 */
export function useBudget(scope?: Scope): Load<Budget> {
  const active = useStore(activeScope)
  const of = scope ?? active
  return useSettled(useChangingBudget(of), of.kind === 'space' ? of.spaceId : '')
}

/** The same budget at this very moment, when it may be half renewed. */
function useChangingBudget(scope: Scope): Load<Budget> {
  const today = useToday()
  const load = useMade(
    all(useBudgetRecords(scope)),
    ([{ periods, allocations, transactions, mainCurrency, plannedIn }]) => {
      const months = monthsOf([periods, allocations, transactions], today)
      return runningBudget(months, mainCurrency, today, plannedIn)
    },
    [today],
  )
  const isMissing = load.status === 'ready' && load.value.status === 'no-month'
  const making = useMissingMonth(isMissing, today, scope)
  if (load.status !== 'ready') return load
  const budget = load.value
  if (budget.status === 'no-month') {
    return making.status === 'stuck' ? { ...making, leftOut: budget.excluded.periods } : making
  }
  return budget.status === 'ready' ? { ...load, value: budget.value } : budget
}
