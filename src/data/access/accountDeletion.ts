import { type AmountMinor, contributionOf } from '@/core'
import { localDayOf } from '@/i18n'
import { serviceNowMs } from '@/services'
import { db } from '../database'
import { accountBalance, totalInMain } from '../money/balances'
import { isIntactAccount, isIntactTransaction } from '../money/intact'
import { ownerId } from '../owner/owner'
import type { AccountRecord, DataHandle, TransactionRecord } from '../schema/records'
import { forgetLocalEdit } from '../signals/overwriteNotices'
import { NotFoundError, UnknownCurrencyError } from './errors'
import {
  liveUndeletedSpaceIds,
  mainCurrencyIn,
  nextUpdatedAt,
  requireVisibleRow,
  scopeOfRow,
  scopeWhere,
  softDeleteRows,
} from './rules'

/*
 * An account is deleted with all that was entered on it. The user is shown a plan of what that
 * changes; the deletion plans again as it writes, and does exactly what was confirmed or nothing.
 */

/** What happens when the account is deleted, or why it has to stay. */
type AccountDeletionPlan = { accountId: string; blockedBy: DeletionBlock } | AccountDeletion

export type DeletionBlock = 'not-owner' | 'shared-not-empty' | 'contributions'

export type AccountDeletion = {
  accountId: string
  blockedBy: null
  isShared: boolean
  /** The transactions that go with it: its own, and transfers from other accounts. */
  transactionIds: readonly string[]
  /** The templates that post from it. */
  templateIds: readonly string[]
  transfers: readonly TransferCounterpart[]
  /** Whether the spending of a finished budget period changes. */
  pastPeriods: boolean
  /** What the account holds; null when its row is damaged. */
  balance: Money | null
  /** By how much the scope's total changes; null when that can't be told. */
  totalChange: Money | null
}

type Money = { amount: AmountMinor; currency: string }

/** An account at the other end of transfers that go. */
export type TransferCounterpart = {
  accountId: string
  /** Empty when the account isn't there. */
  name: string
  count: number
  balanceChange: Money | null
}

/** What was confirmed is no longer what the deletion would do. */
export class AccountDeletionPlanChangedError extends Error {
  override readonly name = 'AccountDeletionPlanChangedError'

  constructor(readonly accountId: string) {
    super(`account ${accountId}: deletion plan changed since confirmation`)
  }
}

export const planAccountDeletion = async (id: string): Promise<AccountDeletionPlan> =>
  planOf(db, await accountRows(db, id))

export async function deleteAccount(confirmed: AccountDeletion): Promise<void> {
  const { accountId, transactionIds } = confirmed
  await db.transaction().execute(async (tx) => {
    const rows = await accountRows(tx, accountId)
    const { account, transactions, templates } = rows
    if (JSON.stringify(await planOf(tx, rows)) !== JSON.stringify(confirmed)) {
      throw new AccountDeletionPlanChangedError(accountId)
    }
    const at = nextUpdatedAt(account.updatedAt)
    await softDeleteRows(tx, 'transactions', transactions, at)
    await softDeleteRows(tx, 'recurringTransactions', templates, at)
    await softDeleteRows(tx, 'accounts', [account], at)
  })
  for (const id of transactionIds) forgetLocalEdit(id)
}

type AccountRows = Awaited<ReturnType<typeof accountRows>>

/** The account with the live rows that would go with it. */
export async function accountRows(handle: DataHandle, id: string) {
  const account = await requireVisibleRow(handle, 'accounts', id)
  const scope = scopeOfRow(account)
  const transactions = await handle
    .selectFrom('transactions')
    .selectAll()
    .where((where) => where.or([where('accountId', '=', id), where('transferAccountId', '=', id)]))
    .where('deletedAt', 'is', null)
    .where(scopeWhere('transactions', scope))
    .orderBy('id')
    .execute()
  // A contribution template into the account belongs to the account it posts from.
  const templates = await handle
    .selectFrom('recurringTransactions')
    .selectAll()
    .where('accountId', '=', id)
    .where('deletedAt', 'is', null)
    .where(scopeWhere('recurringTransactions', scope))
    .orderBy('id')
    .execute()
  return {
    account,
    scope,
    transactions,
    /** Those that figures are computed from. */
    intact: transactions.filter(isIntactTransaction),
    templates,
  }
}

async function planOf(handle: DataHandle, rows: AccountRows): Promise<AccountDeletionPlan> {
  const { account, transactions, intact, templates } = rows
  const accountId = account.id
  const blockedBy = await blockOf(handle, rows)
  if (blockedBy) return { accountId, blockedBy }
  return {
    accountId,
    blockedBy,
    isShared: account.spaceId !== null,
    transactionIds: transactions.map(({ id }) => id),
    templateIds: templates.map(({ id }) => id),
    transfers: await transferCounterparts(handle, rows),
    pastPeriods: await touchesPastPeriods(handle, rows),
    balance: isIntactAccount(account)
      ? money(accountBalance(account, intact), account.currency)
      : null,
    totalChange: await totalChange(handle, rows),
  }
}

async function blockOf(
  handle: DataHandle,
  { account, transactions, templates }: AccountRows,
): Promise<DeletionBlock | null> {
  if (account.spaceId !== null) {
    if (!(await ownsSpace(handle, account.spaceId))) return 'not-owner'
    if (transactions.length + templates.length > 0) return 'shared-not-empty'
  }
  return transactions.some((row) => contributionOf(row) !== null) ? 'contributions' : null
}

async function ownsSpace(handle: DataHandle, spaceId: string): Promise<boolean> {
  const space = await handle
    .selectFrom('spaces')
    .select('ownerUserId')
    .where('id', '=', spaceId)
    .where('id', 'in', liveUndeletedSpaceIds())
    .executeTakeFirst()
  return space?.ownerUserId === ownerId()
}

async function transferCounterparts(
  handle: DataHandle,
  { account, scope, transactions }: AccountRows,
): Promise<TransferCounterpart[]> {
  const transfers = new Map<string, TransactionRecord[]>()
  for (const row of transactions) {
    const other = row.accountId === account.id ? row.transferAccountId : row.accountId
    if (row.type !== 'transfer' || !other || other === account.id) continue
    const known = transfers.get(other)
    if (known) known.push(row)
    else transfers.set(other, [row])
  }
  if (transfers.size === 0) return []

  // Deleted ones too: their transfers have stayed.
  const others = await handle
    .selectFrom('accounts')
    .selectAll()
    .where('id', 'in', [...transfers.keys()])
    .where(scopeWhere('accounts', scope))
    .execute()
  const counterparts = [...transfers].map(([accountId, rows]) => {
    const other = others.find(({ id }) => id === accountId)
    return {
      accountId,
      name: other?.name ?? '',
      count: rows.length,
      balanceChange: other && isIntactAccount(other) ? changeWithout(rows, other) : null,
    }
  })
  return counterparts.sort(
    (a, b) => a.name.localeCompare(b.name) || a.accountId.localeCompare(b.accountId),
  )
}

function changeWithout(transfers: readonly TransactionRecord[], account: AccountRecord): Money {
  const moved = accountBalance(account, transfers.filter(isIntactTransaction))
  return money(account.initialBalance - moved, account.currency)
}

async function touchesPastPeriods(
  handle: DataHandle,
  { scope, intact }: AccountRows,
): Promise<boolean> {
  const counted = intact.filter(({ type }) => type !== 'transfer')
  const days = new Set(counted.map(({ date }) => localDayOf(date)))
  if (days.size === 0) return false
  const finished = await handle
    .selectFrom('budgetPeriods')
    .select(['periodStart', 'periodEnd'])
    .where('periodEnd', '<', localDayOf(new Date(serviceNowMs())))
    .where('deletedAt', 'is', null)
    .where(scopeWhere('budgetPeriods', scope))
    .execute()
  return finished.some(({ periodStart, periodEnd }) =>
    [...days].some((day) => periodStart <= day && day <= periodEnd),
  )
}

async function totalChange(
  handle: DataHandle,
  { account, scope, intact }: AccountRows,
): Promise<Money | null> {
  if (!isIntactAccount(account)) return null
  try {
    const main = await mainCurrencyIn(handle, scope)
    return money(0 - totalInMain([account], intact, main), main)
  } catch (error) {
    if (error instanceof NotFoundError || error instanceof UnknownCurrencyError) return null
    throw error
  }
}

const money = (amount: AmountMinor, currency: string): Money => ({
  amount,
  currency: currency.toUpperCase(),
})
