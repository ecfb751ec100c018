import { useState } from 'react'
import type { SummaryRange } from '@/core'
import { type AccountName, accountsQuery } from '@/data/access/accounts'
import { mainCurrencyQuery } from '@/data/access/settings'
import { transactionsQuery } from '@/data/access/transactions'
import { all, type Load, mapLoad } from '@/data/live/load'
import { useSettled } from '@/data/live/settled'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { mainCurrencyOf } from '@/data/money/mainCurrency'
import type { CategoryRecord, TransactionRecord } from '@/data/schema/records'
import type { Scope } from '@/data/scope/scope'
import { useCategories } from '@/data/seeding/useCategories'

/** The transactions of a period, the newest first, with what they refer to. */
export type Activity = {
  /** Read anew for each period, while all else stays on the screen. */
  period: Load<readonly TransactionRecord[]>
  /** What they are the transactions of: for a moment still the period chosen before. */
  periodShown: SummaryRange
  accounts: readonly AccountName[]
  categories: readonly CategoryRecord[]
  currency: string | null
  /** The scope has no transaction in any period. */
  unused: boolean
}

/**
 * The activity of a scope in a period, and apart from it all of the scope's transactions: reading
 * those takes long after years, so they may come later.
 */
export function useActivity(
  scope: Scope,
  range: SummaryRange,
): { load: Load<Activity>; whole: readonly TransactionRecord[] | undefined } {
  const period = useScopedQuery(transactionsQuery.within, range, scope)
  const whole = useScopedQuery(transactionsQuery.list, scope)
  // The first period is waited for with the screen, each later one in its list alone.
  const [opened, setOpened] = useState<Scope | null>(null)
  const isOpen = opened === scope
  const isUsed =
    (period.status === 'ready' && period.value.length > 0) || (isOpen && whole.status !== 'ready')
  const load = useSettled(
    all(
      isOpen || period.status === 'ready' ? inItsPlace(period) : period,
      useScopedQuery(accountsQuery.names, scope),
      useCategories(scope),
      useScopedQuery(mainCurrencyQuery, scope),
      isUsed ? IN_USE : mapLoad(whole, (rows) => rows.length === 0),
      { status: 'ready', value: range },
    ),
    scope.kind === 'space' ? scope.spaceId : '',
  )
  const activity = mapLoad(
    load,
    ([period, accounts, categories, [settings], unused, periodShown]) => ({
      period,
      periodShown,
      accounts,
      categories,
      currency: mainCurrencyOf(settings?.mainCurrency),
      unused,
    }),
  )
  if (!isOpen && activity.status === 'ready' && !activity.value.unused) setOpened(scope)
  return { load: activity, whole: whole.status === 'ready' ? whole.value : undefined }
}

const IN_USE: Load<boolean> = { status: 'ready', value: false }

/** A load as part of what is shown, which need not wait for it longer than for steady figures. */
const inItsPlace = <Value>(load: Load<Value>): Load<Load<Value>> => ({
  status: 'ready',
  value: load,
  ...((load.status === 'loading' || (load.status === 'ready' && load.refreshing)) && {
    refreshing: true,
  }),
})
