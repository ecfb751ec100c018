import { type SqlBool, sql } from 'kysely'
import {
  type AmountMinor,
  amountByRate,
  type CivilDay,
  isOriginalConsistent,
  type RateString,
} from '@/core'
import { localDayOf, startOfLocalDay } from '@/i18n'
import { db } from '../database'
import { sameCurrency } from '../money/mainCurrency'
import { originalColumns, resolveOriginalEdit } from '../money/originals'
import { sameRate } from '../money/ratePlans'
import { MERGE_YIELD_AT } from '../owner/clock'
import { deterministicId } from '../owner/ids'
import type { DataHandle, TransactionRecord } from '../schema/records'
import { formatSyncTimestamp } from '../schema/timestamps'
import { activeScope, type Scope } from '../scope/scope'
import { forgetLocalEdit } from '../signals/overwriteNotices'
import { requireCategoryOfType } from './categories'
import { ValidationError } from './errors'
import { newRow } from './newRow'
import {
  assertPricedIn,
  inTransaction,
  mainCurrencyIn,
  requireInScope,
  requireVisibleRow,
  scopeOfRow,
  scopeWhere,
  softDelete,
  updateRow,
} from './rules'
import {
  type CheckedTransaction,
  type NewTransaction,
  newTransactionSchema,
  type TransactionPatch,
  transactionPatchSchema,
} from './transactionInputs'

const list = (scope = activeScope.get()) =>
  db
    .selectFrom('transactions')
    .selectAll()
    .where(scopeWhere('transactions', scope))
    .where('deletedAt', 'is', null)
    .orderBy('date', 'desc')
    .orderBy('createdAt', 'desc')

/** Those of some local days, from `start` to the one before `end`. */
function within({ start, end }: { start: CivilDay; end: CivilDay }, scope = activeScope.get()) {
  const from = startOfLocalDay(start)
  const to = startOfLocalDay(end)
  const [first, last] = [from, to].map((moment) => formatSyncTimestamp(moment).slice(0, 10))
  const stored = sql.ref('date')
  return (
    list(scope)
      .where('date', '>=', from)
      .where('date', '<', to)
      // These bounds cannot read the index, as moments are stored in two forms. Both begin with the
      // day in Greenwich, by which the index finds the few rows to look at.
      .where(sql<SqlBool>`${stored} >= ${first} and ${stored} < ${last} || '~'`)
  )
}

export const transactionsQuery = {
  /** The newest first. */
  list,
  within,
  /** The one with the id, as long as it is in the scope. */
  one: (id: string, scope = activeScope.get()) => list(scope).where('id', '=', id),
  recent: (limit = 10, scope = activeScope.get()) => list(scope).limit(limit),
}

export type { NewTransaction, TransactionPatch } from './transactionInputs'

type NewTransactionOptions = {
  scope?: Scope
  /** The template that the transaction comes from. */
  recurringId?: string
  /** The day of the template that this records, whatever its date: it can't be recorded twice. */
  occurrenceDay?: CivilDay
  /** Instead of a random id. */
  id?: string
  /** Posted by the app: it gives way to what another device, or its user, has made of it already. */
  byItself?: boolean
}

// ---- Creating --------------------------------------------------------------------------------

/** Checks a new transaction and prices it in the scope's main currency, without storing it. */
export async function buildTransactionRow(
  handle: DataHandle,
  input: NewTransaction,
  options: NewTransactionOptions = {},
): Promise<TransactionRecord> {
  return rowOf(handle, newTransactionSchema.parse(input), options)
}

export async function createTransaction(
  input: NewTransaction,
  { tx, scope = activeScope.get(), ...options }: NewTransactionOptions & { tx?: DataHandle } = {},
): Promise<TransactionRecord> {
  const entry = newTransactionSchema.parse(input)
  return inTransaction(tx, async (handle) => {
    const row = await rowOf(handle, entry, { ...options, scope })
    await handle.insertInto('transactions').values(row).execute()
    return row
  })
}

async function rowOf(
  handle: DataHandle,
  entry: CheckedTransaction,
  { scope = activeScope.get(), recurringId, occurrenceDay, id, byItself }: NewTransactionOptions,
): Promise<TransactionRecord> {
  if (occurrenceDay && !recurringId) {
    throw new ValidationError('occurrenceDay requires recurringId')
  }
  if (occurrenceDay && id) throw new ValidationError('an explicit id excludes occurrenceDay')

  const { original, pricedIn, ...fields } = entry
  const { type, amount, currency, fxRate, categoryId } = fields
  await requireAccounts(handle, fields, scope)
  if (categoryId) {
    await requireCategoryOfType(handle, categoryId, scope, { kind: 'Transaction', type })
  }
  const originals = originalColumns(original)
  if (original && !isOriginalConsistent({ ...originals, amount, currency })) {
    throw new ValidationError('original does not match amount')
  }
  const main = await inMainCurrency(handle, scope, { amount, currency, fxRate, pricedIn })

  const isMoved = localDayOf(fields.date) !== occurrenceDay
  const occurrenceId =
    recurringId && occurrenceDay
      ? await deterministicId(occurrenceIdParts(recurringId, occurrenceDay, isMoved))
      : undefined
  return {
    ...newRow(scope, id ?? occurrenceId),
    ...(byItself && { updatedAt: MERGE_YIELD_AT }),
    ...fields,
    ...originals,
    ...main,
    recurringId: recurringId ?? null,
    contributionId: null,
    agreementOrigin: null,
  }
}

async function requireAccounts(
  handle: DataHandle,
  { accountId, transferAccountId }: { accountId?: string; transferAccountId?: string | null },
  scope: Scope,
): Promise<void> {
  if (accountId) await requireInScope(handle, 'accounts', accountId, scope)
  if (transferAccountId) await requireInScope(handle, 'accounts', transferAccountId, scope)
}

/**
 * All devices derive the same ids for what a template owes for a day, and others for what the user
 * has dated on another day: that no device does by itself.
 */
export const occurrenceIdParts = (
  templateId: string,
  day: CivilDay,
  isMoved: boolean,
): string[] => [isMoved ? 'recurring-occurrence-moved' : 'recurring-occurrence', templateId, day]

/** The id that every device gives to what a template posts for a day. */
export const occurrenceIdOf = (templateId: string, day: CivilDay): Promise<string> =>
  deterministicId(occurrenceIdParts(templateId, day, false))

/** Whether any device has recorded what the template owed for the day, even if deleted since. */
export async function occurrenceRecorded(
  handle: DataHandle,
  templateId: string,
  day: CivilDay,
): Promise<boolean> {
  const ids = [
    await occurrenceIdOf(templateId, day),
    await deterministicId(occurrenceIdParts(templateId, day, true)),
  ]
  const recorded = await handle
    .selectFrom('transactions')
    .select('id')
    .where('id', 'in', ids)
    .executeTakeFirst()
  return recorded !== undefined
}

// ---- Changing --------------------------------------------------------------------------------

/** `patch` may follow from the row as it is by then: another device may have changed it. */
export async function updateTransaction(
  id: string,
  patch: TransactionPatch | ((row: TransactionRecord) => TransactionPatch),
): Promise<TransactionRecord> {
  return db.transaction().execute(async (tx) => {
    const row = await requireVisibleRow(tx, 'transactions', id)
    const checked = transactionPatchSchema.parse(typeof patch === 'function' ? patch(row) : patch)
    // A newer time alone would only outdate what another device has yet to send.
    if (Object.keys(checked).length === 0) return row
    await requireReferences(tx, row, checked)
    const edit = resolveOriginalEdit(row, checked)
    if (!edit.ok) throw new ValidationError(`original edit rejected: ${edit.reason}`)

    const { original, pricedIn, fxRate, transferAmount, transferFxRate, ...fields } = checked
    const money = {
      amount: edit.amount ?? row.amount,
      currency: fields.currency ?? row.currency,
      fxRate: fxRate ?? row.fxRate,
    }
    const moneyChanged =
      money.amount !== row.amount ||
      money.currency !== row.currency ||
      !sameRate(money.fxRate, row.fxRate)
    // What a transfer credited stays as it was, even if its rate is now written in another way.
    const transferStays = row.type === 'transfer' && !moneyChanged && !transferChanged(row, checked)

    const updated = await updateRow(tx, 'transactions', row, {
      ...fields,
      amount: edit.amount,
      ...edit.columns,
      ...(!transferStays && { transferAmount, transferFxRate }),
      // Otherwise its value in the main currency stays, also when that has changed since.
      ...(moneyChanged &&
        (await inMainCurrency(tx, scopeOfRow(row), {
          ...money,
          // The stored rate leads into the main currency of its time.
          pricedIn: fxRate === undefined ? row.mainCurrency : pricedIn,
        }))),
    })
    forgetLocalEdit(id)
    return updated
  })
}

type CheckedPatch = ReturnType<typeof transactionPatchSchema.parse>

async function requireReferences(
  tx: DataHandle,
  row: TransactionRecord,
  patch: CheckedPatch,
): Promise<void> {
  const scope = scopeOfRow(row)
  await requireAccounts(tx, patch, scope)
  const { accountId = row.accountId, transferAccountId = row.transferAccountId } = patch
  const accountsNamed = patch.accountId !== undefined || patch.transferAccountId !== undefined
  if (accountsNamed && accountId === transferAccountId) {
    throw new ValidationError('transferAccountId must differ from accountId')
  }
  if (!patch.categoryId) return
  if (row.type === 'transfer') await requireInScope(tx, 'categories', patch.categoryId, scope)
  else {
    const user = { kind: 'Transaction', type: row.type } as const
    await requireCategoryOfType(tx, patch.categoryId, scope, user)
  }
}

function transferChanged(row: TransactionRecord, patch: CheckedPatch): boolean {
  const { accountId, transferAccountId, transferFxRate } = patch
  return (
    (accountId !== undefined && accountId !== row.accountId) ||
    (transferAccountId !== undefined && transferAccountId !== row.transferAccountId) ||
    (transferFxRate !== undefined && !sameRate(transferFxRate, row.transferFxRate))
  )
}

export const softDeleteTransaction = (
  id: string,
  { tx }: { tx?: DataHandle } = {},
): Promise<void> =>
  inTransaction(tx, async (handle) => {
    await softDelete(handle, 'transactions', id)
    forgetLocalEdit(id)
  })

// ---- In the main currency --------------------------------------------------------------------

type Money = { amount: AmountMinor; currency: string; fxRate: RateString; pricedIn?: string }

/** The columns that state an amount in the scope's main currency. */
export async function inMainCurrency(
  handle: DataHandle,
  scope: Scope,
  { amount, currency, fxRate, pricedIn }: Money,
) {
  const mainCurrency = await mainCurrencyIn(handle, scope)
  assertPricedIn(currency, mainCurrency, pricedIn)
  // Within one currency the rate is 1, whatever was given.
  if (sameCurrency(currency, mainCurrency)) return { amountMain: amount, mainCurrency, fxRate: '1' }
  const amountMain = amountByRate(amount, currency, mainCurrency, fxRate)
  return { amountMain, mainCurrency, fxRate }
}
