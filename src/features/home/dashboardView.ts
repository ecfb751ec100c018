import type { AmountMinor } from '@/core'
import type { Budget } from '@/data/budget/budget'
import { type DashboardFigures, dashboardFigures } from '@/data/money/balances'
import { splitTransactions } from '@/data/money/intact'
import { mainCurrencyOf } from '@/data/money/mainCurrency'
import type { AccountRecord, TransactionRecord } from '@/data/schema/records'
import { newestByDay, type TransactionDayGroup } from '../transactions/list/groups'
import { type HomeHeroState, hideAccountsOnHome, homeHeroState } from './heroState'

/** The records of one scope that the home tab reads. */
type ScopeRecords = {
  accounts: readonly AccountRecord[]
  transactions: readonly TransactionRecord[]
  mainCurrency: string | null | undefined
  /** How many damaged accounts are missing. */
  leftOut: number
}

export type DashboardView = {
  hero: HomeHeroState
  /** The user's own money, whichever budget is open; null while there is nothing to tell of it. */
  balance: PersonalBalance | null
  /** The accounts of the open budget; null while the first steps lead to them. */
  accounts: Pick<DashboardFigures, 'accounts' | 'archived'> | null
  recent: readonly TransactionDayGroup[]
}

export type PersonalBalance = Pick<DashboardFigures, 'exclusions' | 'broken'> & {
  total: AmountMinor | null
  currency: string | null
  active: number
  archived: number
}

/** How many transactions the home tab shows. */
const RECENT_COUNT = 8

/** All that the home tab shows of a scope and of the user's own money. */
export function dashboardView({
  shown,
  budget,
  personal,
  isShared,
}: {
  shown: ScopeRecords
  /** None while it can't be told. */
  budget: Budget | null
  personal: ScopeRecords
  /** Whether a shared budget is the one that is open. */
  isShared: boolean
}): DashboardView {
  const figures = figuresOf(shown)
  const own = isShared ? figuresOf(personal) : figures
  const count = figures.accounts.length + figures.archived.length
  const expenses = shown.transactions.filter(({ type }) => type === 'expense').length
  const hero = homeHeroState(budget, { accounts: count, expenses })
  const hidesAccounts = hideAccountsOnHome(hero, count)
  return {
    hero,
    balance:
      hidesAccounts && !isShared
        ? null
        : {
            total: own.total,
            currency: mainCurrencyOf(personal.mainCurrency),
            active: own.accounts.length,
            archived: own.archived.length,
            exclusions: own.exclusions,
            broken:
              own.broken +
              personal.leftOut +
              (budget ? budget.excluded.periods + budget.excluded.allocations : 0),
          },
    accounts: hidesAccounts ? null : figures,
    recent: newestByDay(splitTransactions(shown.transactions).intact, RECENT_COUNT),
  }
}

const figuresOf = ({ accounts, transactions, mainCurrency }: ScopeRecords): DashboardFigures =>
  dashboardFigures(accounts, transactions, mainCurrencyOf(mainCurrency))
