import { quickQueriesQuery } from '@/data/access/quickQueries'
import type { Budget } from '@/data/budget/budget'
import { all, type Load } from '@/data/live/load'
import { useSettled } from '@/data/live/settled'
import { useMade } from '@/data/live/useMade'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { useCurrentRates } from '@/data/rates/useCurrentRates'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { useCategories } from '@/data/seeding/useCategories'
import { answerQuickQueries, type QuickQueryItem } from './quickAnswers'

/** The user's saved checks, answered by this budget. */
export function useQuickQueries(budget: Load<Budget>): Load<readonly QuickQueryItem[]> {
  const load = all(
    useScopedQuery(quickQueriesQuery.list),
    useCategories(PERSONAL_SCOPE),
    // Without a main currency there are no answers, but the checks are still there.
    budget.status === 'no-currency' ? NO_BUDGET : budget,
    useCurrentRates(),
  )
  const items = useMade(load, (known) => answerQuickQueries(...known), [])
  return useSettled(items)
}

const NO_BUDGET: Load<null> = { status: 'ready', value: null }
