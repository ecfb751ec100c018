import { useMemo } from 'react'
import { quickQueriesQuery } from '@/data/access/quickQueries'
import type { Budget } from '@/data/budget/budget'
import { all, type Load, mapLoad } from '@/data/live/load'
import { useSettled } from '@/data/live/settled'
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
    useCurrentRates(),
    // Without a main currency there are no answers, but the checks are still there.
    budget.status === 'no-currency' ? NO_BUDGET : budget,
  )
  const [queries, categories, rateOf, judge] = load.status === 'ready' ? load.value : NOTHING_YET
  const items = useMemo(
    () => answerQuickQueries(queries, categories, judge, rateOf),
    [queries, categories, judge, rateOf],
  )
  return useSettled(mapLoad(load, () => items))
}

const NO_BUDGET: Load<null> = { status: 'ready', value: null }
const NOTHING_YET = [[], [], () => null, null] as const
