import { buildMonthlyChain, categoryRemaining, freeToSpend, periodSpent } from '@/core'
import { accountsQuery } from '@/data/access/accounts'
import { allocationsQuery, budgetPeriodsQuery } from '@/data/access/budget'
import { getUserSettings } from '@/data/access/settings'
import { transactionsQuery } from '@/data/access/transactions'
import { dashboardFigures } from '@/data/money/balances'
import { mainCurrencyOf } from '@/data/money/mainCurrency'
import type { TransactionRecord } from '@/data/schema/records'
import { appNow, localDayOf } from '@/i18n'

/** What each account holds, by its name, and all of it in the main currency. */
export async function moneyFigures() {
  const main = mainCurrencyOf((await getUserSettings())?.mainCurrency)
  const figures = dashboardFigures(
    await accountsQuery.list().execute(),
    await transactionsQuery.list().execute(),
    main,
  )
  const balances = figures.accounts.map(({ account, balance }) => [account.name, balance])
  return { ...Object.fromEntries(balances), total: figures.total, main }
}

/** The running month's budget, and what is left in the envelope of a category. */
export async function budgetFigures(categoryId: string) {
  const chain = buildMonthlyChain(
    await budgetPeriodsQuery.list().execute(),
    await allocationsQuery.all().execute(),
    await transactionsQuery.list().execute(),
    localDayOf(appNow()),
  )
  const dayOf = ({ date }: TransactionRecord) => localDayOf(date)
  return {
    currency: chain.at(-1)?.period.currency,
    spent: periodSpent(chain, dayOf),
    free: freeToSpend(chain, dayOf),
    envelope: categoryRemaining(categoryId, chain, dayOf),
  }
}
