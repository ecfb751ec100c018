import { type AmountMinor, signedAmount } from '@/core'
import type { AccountRecord, TransactionRecord } from '../schema/records'
import { isIntactAccount, splitIntact, splitTransactions } from './intact'
import { sameCurrency } from './mainCurrency'

/** What an account holds, in its own currency. The transactions must be intact. */
export const accountBalance = (
  account: AccountRecord,
  transactions: readonly TransactionRecord[],
): AmountMinor => balancesOf([account], transactions).get(account.id) ?? account.initialBalance

/** The same of several accounts, by their ids, with a single look at the transactions. */
function balancesOf(
  accounts: readonly AccountRecord[],
  transactions: readonly TransactionRecord[],
): ReadonlyMap<string, AmountMinor> {
  const balances = new Map(accounts.map(({ id, initialBalance }) => [id, initialBalance]))
  for (const row of transactions) {
    const { accountId, transferAccountId } = row
    const balance = balances.get(accountId)
    if (balance !== undefined) balances.set(accountId, balance + signedAmount(row.amount, row.type))
    if (transferAccountId === null || transferAccountId === accountId) continue
    const credited = balances.get(transferAccountId)
    if (credited !== undefined) balances.set(transferAccountId, credited + creditedAmount(row))
  }
  return balances
}

function creditedAmount({ id, type, transferAmount }: TransactionRecord): AmountMinor {
  if (transferAmount === null) {
    throw new Error(`balance: перевод ${id} без transfer_amount - строка не соответствует схеме`)
  }
  return signedAmount(transferAmount, type, 'destination')
}

/** An opening balance in the main currency; null when it was converted for another one, or never. */
function initialBalanceInMain(account: AccountRecord, mainCurrency: string): AmountMinor | null {
  const { currency, initialBalance, initialBalanceMain, initialMainCurrency } = account
  if (initialBalance === 0 || sameCurrency(currency, mainCurrency)) return initialBalance
  if (!initialMainCurrency || !sameCurrency(initialMainCurrency, mainCurrency)) return null
  return initialBalanceMain
}

/** All money in the main currency, each amount at the rate that it was stored with. */
export function totalInMain(
  accounts: readonly AccountRecord[],
  transactions: readonly TransactionRecord[],
  mainCurrency: string,
): AmountMinor {
  let total = 0
  for (const account of accounts) total += initialBalanceInMain(account, mainCurrency) ?? 0
  for (const row of transactions) {
    if (row.type === 'transfer' || !sameCurrency(row.mainCurrency, mainCurrency)) continue
    total += signedAmount(row.amountMain, row.type)
  }
  return total
}

/** What `totalInMain` had to leave out. */
type TotalExclusions = {
  /** Transactions priced in an earlier main currency. */
  otherMainCount: number
  /** Accounts whose opening balance has no value in the main currency. */
  withoutInitialRate: number
}

function totalExclusions(
  accounts: readonly AccountRecord[],
  transactions: readonly TransactionRecord[],
  mainCurrency: string,
): TotalExclusions {
  const foreign = transactions.filter(
    (row) => row.type !== 'transfer' && !sameCurrency(row.mainCurrency, mainCurrency),
  )
  const unpriced = accounts.filter(
    (account) => initialBalanceInMain(account, mainCurrency) === null,
  )
  return { otherMainCount: foreign.length, withoutInitialRate: unpriced.length }
}

export type AccountWithBalance = { account: AccountRecord; balance: AmountMinor }

export type DashboardFigures = {
  accounts: AccountWithBalance[]
  archived: AccountWithBalance[]
  /** Null without a main currency. */
  total: AmountMinor | null
  exclusions: TotalExclusions
  /** How many damaged rows the figures leave out. */
  broken: number
}

export function dashboardFigures(
  accountRows: readonly AccountRecord[],
  transactionRows: readonly TransactionRecord[],
  mainCurrency: string | null,
): DashboardFigures {
  const { intact: accounts, broken: brokenAccounts } = splitIntact(accountRows, isIntactAccount)
  const { intact: transactions, broken: brokenTransactions } = splitTransactions(transactionRows)
  const held = balancesOf(accounts, transactions)
  const balances = accounts.map((account) => ({
    account,
    balance: held.get(account.id) ?? account.initialBalance,
  }))
  return {
    accounts: balances.filter(({ account }) => !account.archived),
    archived: balances.filter(({ account }) => account.archived),
    total: mainCurrency === null ? null : totalInMain(accounts, transactions, mainCurrency),
    exclusions:
      mainCurrency === null
        ? { otherMainCount: 0, withoutInitialRate: 0 }
        : totalExclusions(accounts, transactions, mainCurrency),
    broken: brokenAccounts.length + brokenTransactions.length,
  }
}

/** The accounts to choose from; one that the edited record already uses stays on offer. */
export const pickableAccounts = (
  accounts: readonly AccountRecord[],
  keepIds: readonly string[] = [],
): AccountRecord[] => accounts.filter(({ id, archived }) => !archived || keepIds.includes(id))
