import { useEffect, useMemo } from 'react'
import { allocationsQuery, budgetPeriodsQuery, reserveLiveSetsQuery } from '@/data/access/budget'
import { recurringQuery } from '@/data/access/recurring'
import { mainCurrencyQuery } from '@/data/access/settings'
import { spaceAccountsQuery } from '@/data/access/spaces'
import { transactionsQuery } from '@/data/access/transactions'
import { personalContributionCategoryId } from '@/data/contributions/pairs'
import { all, type Load, mapLoad } from '@/data/live/load'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { localOwner } from '@/data/owner/owner'
import { useCurrentRates } from '@/data/rates/useCurrentRates'
import type {
  BudgetAllocationRecord,
  BudgetPeriodRecord,
  TransactionRecord,
} from '@/data/schema/records'
import type { Scope } from '@/data/scope/scope'
import { useToday } from '@/i18n'
import { createStore, useStore } from '@/platform/store'
import { budgetPlanned, splitReserveLiveSets } from './budget'
import type { PlannedObligations } from './localDayMath'

/** All that a scope's budgets and reports are reckoned from. */
export type BudgetRecords = {
  periods: readonly BudgetPeriodRecord[]
  allocations: readonly BudgetAllocationRecord[]
  transactions: readonly TransactionRecord[]
  /** As stored. */
  mainCurrency: string | null
  /** What recurring templates still take out of a period from today on. */
  plannedIn: (period: Pick<BudgetPeriodRecord, 'periodEnd' | 'currency'>) => PlannedObligations
}

export function useBudgetRecords(scope: Scope): Load<BudgetRecords> {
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
  const mainCurrency = settings[0]?.mainCurrency ?? null
  const live = useMemo(() => splitReserveLiveSets(liveRows), [liveRows])

  const records = useMemo(
    (): BudgetRecords => ({
      periods,
      allocations,
      transactions,
      mainCurrency,
      plannedIn: (period) =>
        budgetPlanned({
          templates,
          spaceAccounts,
          live,
          today,
          period,
          rateOf,
          contributionCategoryId,
        }),
    }),
    [
      periods,
      allocations,
      transactions,
      mainCurrency,
      templates,
      spaceAccounts,
      live,
      rateOf,
      contributionCategoryId,
      today,
    ],
  )
  return mapLoad(load, () => records)
}

const NOTHING_YET = [[], [], [], [], [], [], [], () => null] as const

/** The ids found so far, by owner. They never change. */
const contributionCategoryIds = createStore<ReadonlyMap<string, string>>(new Map())

/** The category that the owner's contributions to spaces are booked under; null until it is known. */
function useContributionCategoryId(): string | null {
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
