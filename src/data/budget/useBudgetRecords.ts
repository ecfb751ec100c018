import { useMemo } from 'react'
import { allocationsQuery, budgetPeriodsQuery, reserveLiveSetsQuery } from '@/data/access/budget'
import { recurringQuery } from '@/data/access/recurring'
import { mainCurrencyQuery } from '@/data/access/settings'
import { spaceAccountsQuery } from '@/data/access/spaces'
import { transactionsQuery } from '@/data/access/transactions'
import { useContributionCategoryId } from '@/data/contributions/useContributionCategoryId'
import { all, type Load, mapLoad } from '@/data/live/load'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { useCurrentRates } from '@/data/rates/useCurrentRates'
import type {
  BudgetAllocationRecord,
  BudgetPeriodRecord,
  TransactionRecord,
} from '@/data/schema/records'
import type { Scope } from '@/data/scope/scope'
import { useToday } from '@/i18n'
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
