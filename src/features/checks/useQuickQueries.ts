import { quickQueriesQuery } from '@/data/access/quickQueries'
import type { Budget } from '@/data/budget/budget'
import { all, dispensable, type Load, leftOutOf } from '@/data/live/load'
import { useSettled } from '@/data/live/settled'
import { useMade } from '@/data/live/useMade'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { useCurrentRates } from '@/data/rates/useCurrentRates'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { useCategories } from '@/data/seeding/useCategories'
import { answerQuickQueries, type QuickQueryItem } from './quickAnswers'

/** The user's saved checks, answered by this budget. */
export function useQuickQueries(budget: Load<Budget>): Load<readonly QuickQueryItem[]> {
  const queries = useScopedQuery(quickQueriesQuery.list)
  const load = all(
    queries,
    useCategories(PERSONAL_SCOPE),
    // Without a budget there are no answers, but the checks are still there.
    dispensable(budget),
    useCurrentRates(),
  )
  const items = useMade(load, (known) => answerQuickQueries(...known), [])
  return useSettled(items.status === 'ready' ? { ...items, leftOut: leftOutOf(queries) } : items)
}
