import { type AccountName, accountsQuery } from '@/data/access/accounts'
import { mainCurrencyQuery } from '@/data/access/settings'
import { transactionsQuery } from '@/data/access/transactions'
import type { Budget } from '@/data/budget/budget'
import { useBudget } from '@/data/budget/useBudget'
import { all, dispensable, type Load, leftOutOf, mapLoad } from '@/data/live/load'
import { useSettled } from '@/data/live/settled'
import { useMade } from '@/data/live/useMade'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import type { CategoryRecord } from '@/data/schema/records'
import { PERSONAL_SCOPE, type Scope } from '@/data/scope/scope'
import { useCategories } from '@/data/seeding/useCategories'
import type { QuickQueryItem } from '../checks/quickAnswers'
import { useQuickQueries } from '../checks/useQuickQueries'
import { type DashboardView, dashboardView } from './dashboardView'

export type HomeFrame = {
  dashboard: DashboardView
  /** The budget of the scope, or why there is none. */
  budget: Load<Budget>
  /** The saved checks, which ask the user's own budget, whichever is open. */
  checks: Load<readonly QuickQueryItem[]>
  /** What the newest transactions call their accounts. */
  accounts: readonly AccountName[]
  categories: readonly CategoryRecord[]
}

/** All that the home tab shows of a scope, renewed in one piece. */
export function useHomeFrame(scope: Scope): Load<HomeFrame> {
  const isShared = scope.kind === 'space'
  const shown = useScopeRecords(scope)
  const personal = useScopeRecords(PERSONAL_SCOPE)
  const budget = useBudget(scope)
  const checks = useQuickQueries(useBudget(PERSONAL_SCOPE))
  const dashboard = useMade(
    all(shown, personal, dispensable(budget)),
    ([shown, personal, budget]) => dashboardView({ shown, personal, budget, isShared }),
    [isShared],
  )
  const frame = mapLoad(
    // Coming later, the checks would push down all that stands below them.
    all(
      dashboard,
      useScopedQuery(accountsQuery.names, scope),
      useCategories(scope),
      dispensable(checks),
    ),
    ([dashboard, accounts, categories]) => ({
      dashboard,
      budget,
      checks,
      accounts,
      categories,
    }),
  )
  return useSettled(frame, isShared ? scope.spaceId : '')
}

function useScopeRecords(scope: Scope) {
  const accounts = useScopedQuery(accountsQuery.list, scope)
  const leftOut = leftOutOf(accounts)
  return useMade(
    all(
      accounts,
      useScopedQuery(transactionsQuery.list, scope),
      useScopedQuery(mainCurrencyQuery, scope),
    ),
    ([accounts, transactions, [settings]]) => ({
      accounts,
      transactions,
      mainCurrency: settings?.mainCurrency,
      leftOut,
    }),
    [leftOut],
  )
}
