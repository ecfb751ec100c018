import { useToday } from '@/i18n'
import { allocationsQuery, budgetPeriodsQuery, reserveLiveSetsQuery } from '../access/budget'
import { recurringQuery } from '../access/recurring'
import { mainCurrencyQuery } from '../access/settings'
import { spaceAccountsQuery } from '../access/spaces'
import { transactionsQuery } from '../access/transactions'
import { useContributionCategoryId } from '../contributions/useContributionCategoryId'
import { all, type Load } from '../live/load'
import { useMade } from '../live/useMade'
import { useScopedQuery } from '../live/useScopedQuery'
import { useCurrentRates } from '../rates/useCurrentRates'
import type {
  BudgetAllocationRecord,
  BudgetPeriodRecord,
  TransactionRecord,
} from '../schema/records'
import type { Scope } from '../scope/scope'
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
  const contributionCategoryId = useContributionCategoryId()
  const load = all(
    useScopedQuery(budgetPeriodsQuery.list, scope),
    useScopedQuery(allocationsQuery.all, scope),
    useScopedQuery(transactionsQuery.list, scope),
    useScopedQuery(mainCurrencyQuery, scope),
    useScopedQuery(recurringQuery.list, scope),
    useScopedQuery(spaceAccountsQuery),
    useScopedQuery(reserveLiveSetsQuery.all),
    useCurrentRates(),
  )
  return useMade(
    load,
    ([
      periods,
      allocations,
      transactions,
      [settings],
      templates,
      spaceAccounts,
      liveRows,
      rateOf,
    ]) => {
      const live = splitReserveLiveSets(liveRows)
      const sources = { templates, spaceAccounts, live, today, rateOf, contributionCategoryId }
      return {
        periods,
        allocations,
        transactions,
        mainCurrency: settings?.mainCurrency ?? null,
        plannedIn: (period) => budgetPlanned({ ...sources, period }),
      }
    },
    [today, contributionCategoryId],
  )
}
