import { useMemo, useRef } from 'react'
import { categoriesQuery } from '@/data/access/categories'
import { quickQueriesQuery } from '@/data/access/quickQueries'
import type { BudgetView } from '@/data/budget/budgetView'
import { gate } from '@/data/live/loadState'
import { useSettled } from '@/data/live/settled'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { type CurrencyPair, useCurrentRates } from '@/data/rates/useCurrentRates'
import type { CategoryRecord, QuickQueryRecord } from '@/data/schema/records'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { useCategories } from '@/data/seeding/useCategories'
import { answerQuickQueries, type QuickQueriesView } from './quickAnswers'

/** The user's saved checks, answered by this budget. */
export function useQuickQueries(budget: BudgetView): QuickQueriesView {
  const load = gate(useScopedQuery(quickQueriesQuery.list), useCategories(personalCategories))
  const wasReady = useRef(false)
  const rates = useCurrentRates(pairsFor(budget), { holdFrame: wasReady.current })
  const { rateOf } = rates

  const [queries, categories] = load.ready ? load.rows : NOTHING
  const items = useMemo(
    () => answerQuickQueries(queries, categories, budget, rateOf),
    [queries, categories, budget, rateOf],
  )

  const budgetState = budget.status === 'blocked' ? budget.state : null
  const state = load.ready ? (budgetState ?? rates.state) : load.state
  const view: QuickQueriesView = state ? { status: 'blocked', state } : { status: 'ready', items }
  const ready = view.status === 'ready'
  wasReady.current = ready
  const refreshing = (load.ready && load.refreshing) || rates.refreshing
  return useSettled(view, refreshing, ready, undefined, undefined, rates.held)
}

const personalCategories = () => categoriesQuery.active(PERSONAL_SCOPE)

const NOTHING: readonly [readonly QuickQueryRecord[], readonly CategoryRecord[]] = [[], []]

/** Checks are in the main currency; a month keeps the currency it began with. */
function pairsFor(budget: BudgetView): CurrencyPair[] {
  if (budget.status !== 'ready') return []
  const { mainCurrency: from, current } = budget
  return from === current.currency ? [] : [{ from, to: current.currency }]
}
