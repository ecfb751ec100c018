import { useEffect, useMemo } from 'react'
import { allocationsQuery, budgetPeriodsQuery, reserveLiveSetsQuery } from '@/data/access/budget'
import { recurringQuery } from '@/data/access/recurring'
import { mainCurrencyQuery } from '@/data/access/settings'
import { spaceAccountsQuery } from '@/data/access/spaces'
import { transactionsQuery } from '@/data/access/transactions'
import { personalContributionCategoryId } from '@/data/contributions/pairs'
import { all, type Load } from '@/data/live/load'
import { useSettled } from '@/data/live/settled'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { localOwner } from '@/data/owner/owner'
import { useCurrentRates } from '@/data/rates/useCurrentRates'
import type { Scope } from '@/data/scope/scope'
import { activeScope } from '@/data/scope/scope'
import { useToday } from '@/i18n'
import { createStore, useStore } from '@/platform/store'
import { type Budget, budgetPlanned, runningBudget, splitReserveLiveSets } from './budget'
import { monthsOf } from './months'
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
  const load = all(
    useScopedQuery(() => budgetPeriodsQuery.list(scope)),
    useScopedQuery(() => allocationsQuery.all(scope)),
    useScopedQuery(() => transactionsQuery.list(scope)),
    useScopedQuery(() => mainCurrencyQuery(scope)),
    useScopedQuery(() => recurringQuery.list(scope)),
    useScopedQuery(spaceAccountsQuery),
    useScopedQuery(reserveLiveSetsQuery.all),
    useCurrentRates(),
  )
  const contributionCategoryId = useContributionCategoryId()

  const [periods, allocations, transactions, settings, templates, spaceAccounts, liveRows, rateOf] =
    load.status === 'ready' ? load.value : NOTHING_YET
  const stored = settings[0]?.mainCurrency
  const live = useMemo(() => splitReserveLiveSets(liveRows), [liveRows])

  const budget = useMemo(() => {
    const months = monthsOf([periods, allocations, transactions], today)
    return runningBudget(months, stored, today, (period) =>
      budgetPlanned({
        templates,
        spaceAccounts,
        live,
        today,
        period,
        rateOf,
        contributionCategoryId,
      }),
    )
  }, [
    periods,
    allocations,
    transactions,
    stored,
    templates,
    spaceAccounts,
    live,
    rateOf,
    contributionCategoryId,
    today,
  ])

  const missing = load.status === 'ready' && budget.status === 'no-month'
  const making = useMissingMonth(missing, today, scope)
  if (load.status !== 'ready') return load
  if (budget.status === 'no-month') return making
  return budget.status === 'ready' ? { ...load, value: budget.value } : budget
}

const NOTHING_YET = [[], [], [], [], [], [], [], () => null] as const

/** The ids found so far, by owner. They never change. */
const contributionCategoryIds = createStore<ReadonlyMap<string, string>>(new Map())

/** The category that the owner's contributions to spaces are booked under; null until it is known. */
export function useContributionCategoryId(): string | null {
  const owner = useStore(localOwner)
  const ids = useStore(contributionCategoryIds)
  useEffect(() => {
    if (owner === null || contributionCategoryIds.get().has(owner)) return
    personalContributionCategoryId(owner).then(
      (id) => contributionCategoryIds.set(new Map(contributionCategoryIds.get()).set(owner, id)),
      () => {}, // Contributions are then planned without a category.
    )
  }, [owner])
  return owner === null ? null : (ids.get(owner) ?? null)
}
