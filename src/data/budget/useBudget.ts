import { useEffect, useMemo, useRef, useSyncExternalStore } from 'react'
import { allocationsQuery, budgetPeriodsQuery, reserveLiveSetsQuery } from '@/data/access/budget'
import { recurringQuery } from '@/data/access/recurring'
import { epochQuery } from '@/data/access/settings'
import { spaceAccountsQuery } from '@/data/access/spaces'
import { transactionsQuery } from '@/data/access/transactions'
import { personalContributionCategoryId } from '@/data/contributions/pairs'
import { gate } from '@/data/live/loadState'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { ownerSnapshot, subscribeOwner } from '@/data/owner/owner'
import { useCurrentRates } from '@/data/rates/useCurrentRates'
import type { Scope } from '@/data/scope/scope'
import { useToday } from '@/i18n'
import { createStore, useStore } from '@/platform/store'
import { useSettled } from '../live/settled'
import {
  type BudgetView,
  budgetChainOf,
  budgetPlanned,
  chooseBudgetView,
  splitReserveLiveSets,
} from './budgetView'
import { currentSnapshot, plannedRatePairs } from './localDayMath'

/** A scope's budget of this very moment, which may be half renewed. */
export type BudgetFrame = {
  view: BudgetView
  /** Some of its records or rates are being read anew. */
  refreshing: boolean
  /** It still rests on the rates of former currencies. */
  pinned: boolean
}

/**
 * The budget of a scope, by default the active one, in the month of `now`, by default today. Its
 * figures hold still while their records are read anew.
 */
export function useBudget(now?: Date, scope?: Scope): BudgetView {
  const { view, refreshing, pinned } = useBudgetFrame(now, scope)
  return useSettled(view, refreshing, view.status !== 'blocked', undefined, undefined, pinned)
}

/** The same for a screen that settles these figures together with others of its own. */
export function useBudgetFrame(now?: Date, scope?: Scope): BudgetFrame {
  const runningDay = useToday()
  const today = now ?? runningDay

  const records = gate(
    useScopedQuery(() => budgetPeriodsQuery.list(scope)),
    useScopedQuery(() => allocationsQuery.all(scope)),
    useScopedQuery(() => transactionsQuery.list(scope)),
    useScopedQuery(() => epochQuery(scope)),
    useScopedQuery(() => recurringQuery.list(scope)),
    useScopedQuery(spaceAccountsQuery),
    useScopedQuery(reserveLiveSetsQuery.all),
  )
  const [periods, allocations, transactions, epochs, templates, spaceAccounts, liveRows] =
    records.ready ? records.rows : NOTHING_YET
  const storedCurrency = epochs[0]?.mainCurrency ?? null

  const { chain, excluded } = useMemo(
    () => budgetChainOf(periods, allocations, transactions, today),
    [periods, allocations, transactions, today],
  )
  const live = useMemo(() => splitReserveLiveSets(liveRows), [liveRows])
  const contributionCategoryId = useContributionCategoryId()

  const wasReady = useRef(false)
  const periodCurrency = currentSnapshot(chain, today)?.period.currency ?? null
  const rates = useCurrentRates(plannedRatePairs(templates, periodCurrency), {
    holdFrame: wasReady.current,
  })

  const waiting = records.ready ? rates.state : records.state
  const { rateOf } = rates
  const view = useMemo(
    () =>
      chooseBudgetView({
        waiting,
        storedCurrency,
        chain,
        excluded,
        today,
        plannedIn: (period) =>
          budgetPlanned({
            templates,
            spaceAccounts,
            liveAccounts: live.accounts,
            liveCategories: live.categories,
            liveMembers: live.members,
            today,
            period,
            rateOf,
            contributionCategoryId,
          }),
      }),
    [
      waiting,
      storedCurrency,
      chain,
      excluded,
      today,
      templates,
      spaceAccounts,
      live,
      rateOf,
      contributionCategoryId,
    ],
  )
  wasReady.current = view.status === 'ready'

  const refreshing = records.ready && (records.refreshing || rates.refreshing)
  return { view, refreshing, pinned: rates.held }
}

const NOTHING_YET = [[], [], [], [], [], [], []] as const

/** The ids found so far, by owner. They never change. */
const contributionCategoryIds = createStore<ReadonlyMap<string, string>>(new Map())

/** The category that the owner's contributions to spaces are booked under; null until it is known. */
export function useContributionCategoryId(): string | null {
  const owner = useSyncExternalStore(subscribeOwner, ownerSnapshot, ownerSnapshot)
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
