import { z } from 'zod'
import {
  type AmountMinor,
  accountSchema,
  currencyCodeSchema,
  type RateString,
  toRateString,
} from '@/core'
import { db } from '../database'
import { type InitialTriple, initialTriple, NO_INITIAL_TRIPLE } from '../money/initialTriple'
import { intactOnly, isIntactAccount } from '../money/intact'
import { sameRate } from '../money/ratePlans'
import type { AccountGroupRecord, AccountRecord, DataHandle } from '../schema/records'
import { activeScope, type Scope } from '../scope/scope'
import { AccountCurrencyLockedError } from './errors'
import { rateInputSchema } from './inputs'
import { newRow } from './newRow'
import {
  assertPricedIn,
  findVisible,
  mainCurrencyIn,
  requireInScope,
  requireVisibleRow,
  scopeOfRow,
  scopeWhere,
  updateRow,
} from './rules'

export const accountsQuery = {
  /** Archived ones too. */
  list: (scope = activeScope.get()) =>
    intactOnly(
      db
        .selectFrom('accounts')
        .selectAll()
        .where(scopeWhere('accounts', scope))
        .where('deletedAt', 'is', null)
        .orderBy('sortOrder')
        .orderBy('name'),
      isIntactAccount,
    ),

  /** What entries call their accounts, also those that are too damaged for anything else. */
  names: (scope = activeScope.get()) =>
    db
      .selectFrom('accounts')
      .select(['id', 'name'])
      .where(scopeWhere('accounts', scope))
      .where('deletedAt', 'is', null),
}

export type AccountName = Pick<AccountRecord, 'id' | 'name'>

export const accountGroupsQuery = {
  list: (scope = activeScope.get()) =>
    db
      .selectFrom('accountGroups')
      .selectAll()
      .where(scopeWhere('accountGroups', scope))
      .where('deletedAt', 'is', null)
      .orderBy('sortOrder'),
}

const { groupId, name, type, currency, initialBalance, archived, sortOrder } = accountSchema.shape

// ---- Groups ----------------------------------------------------------------------------------

const newGroupSchema = z.strictObject({ name, sortOrder: sortOrder.default(0) })

export async function createAccountGroup(
  input: z.input<typeof newGroupSchema>,
  { scope = activeScope.get() }: { scope?: Scope } = {},
): Promise<AccountGroupRecord> {
  return db
    .insertInto('accountGroups')
    .values({ ...newRow(scope), ...newGroupSchema.parse(input) })
    .returningAll()
    .executeTakeFirstOrThrow()
}

export const listAccountGroups = () => accountGroupsQuery.list().execute()

// ---- Accounts --------------------------------------------------------------------------------

const fields = {
  groupId,
  name,
  type,
  currency,
  initialBalance,
  /** From the account's currency to the main one; null when it isn't known. */
  initialFxRate: rateInputSchema.nullable(),
  /** The main currency that `initialFxRate` was chosen for. */
  pricedIn: currencyCodeSchema,
  archived,
  sortOrder,
}

const newAccountSchema = z.strictObject({
  ...fields,
  initialBalance: initialBalance.default(0),
  initialFxRate: fields.initialFxRate.optional(),
  pricedIn: fields.pricedIn.optional(),
  archived: archived.default(false),
  sortOrder: sortOrder.default(0),
})
export type NewAccount = z.input<typeof newAccountSchema>

const accountPatchSchema = z.strictObject(fields).partial()
export type AccountPatch = z.input<typeof accountPatchSchema>

export const getAccount = (id: string) => findVisible(db, 'accounts', id)

export async function createAccount(
  input: NewAccount,
  { scope = activeScope.get() }: { scope?: Scope } = {},
): Promise<AccountRecord> {
  const { initialFxRate: rate, pricedIn, ...account } = newAccountSchema.parse(input)
  const { initialBalance: balance, currency } = account
  return db.transaction().execute(async (tx) => {
    await requireInScope(tx, 'accountGroups', account.groupId, scope)
    // An empty account needs no main currency, so it can be made while there is none.
    const triple =
      balance === 0
        ? NO_INITIAL_TRIPLE
        : inMainCurrency({ balance, currency, rate, pricedIn }, await mainCurrencyIn(tx, scope))
    return tx
      .insertInto('accounts')
      .values({ ...newRow(scope), ...account, ...triple })
      .returningAll()
      .executeTakeFirstOrThrow()
  })
}

export async function updateAccount(id: string, patch: AccountPatch): Promise<AccountRecord> {
  const { initialFxRate: rate, pricedIn, ...changes } = accountPatchSchema.parse(patch)
  return db.transaction().execute(async (tx) => {
    const row = await requireVisibleRow(tx, 'accounts', id)
    if (changes.groupId) {
      await requireInScope(tx, 'accountGroups', changes.groupId, scopeOfRow(row))
    }
    const { initialBalance: balance = row.initialBalance, currency = row.currency } = changes
    if (currency !== row.currency && (await accountHistoryQuery(id, tx).executeTakeFirst())) {
      throw new AccountCurrencyLockedError(id)
    }
    return updateRow(tx, 'accounts', row, {
      ...changes,
      ...(await changedTriple(tx, row, { balance, currency, rate, pricedIn })),
    })
  })
}

type Opening = {
  balance: AmountMinor
  currency: string
  /** Undefined leaves the choice to the stored one; null removes it. */
  rate: RateString | null | undefined
  pricedIn: string | undefined
}

function inMainCurrency(opening: Opening, mainCurrency: string): InitialTriple {
  const { balance, currency, rate, pricedIn } = opening
  assertPricedIn(currency, mainCurrency, pricedIn)
  return initialTriple(balance, currency, mainCurrency, rate)
}

/** The opening balance in the main currency after an edit; undefined where the stored one stays. */
async function changedTriple(
  tx: DataHandle,
  row: AccountRecord,
  opening: Opening,
): Promise<InitialTriple | undefined> {
  const { balance, currency, rate } = opening
  const sameMoney = balance === row.initialBalance && currency === row.currency
  if (sameMoney && rate === undefined) return undefined
  if (balance === 0) return NO_INITIAL_TRIPLE

  const mainCurrency = await mainCurrencyIn(tx, scopeOfRow(row))
  const pricedInMain = row.initialMainCurrency === mainCurrency
  if (sameMoney && pricedInMain && rate && isStoredRate(rate, row)) return undefined
  const storedRate = currency === row.currency && pricedInMain ? row.initialFxRate : null
  return inMainCurrency({ ...opening, rate: rate === undefined ? storedRate : rate }, mainCurrency)
}

/** A form shows a long rate shortened, and gives it back like that. */
function isStoredRate(rate: RateString, { initialFxRate, initialBalanceMain }: AccountRecord) {
  if (initialFxRate === null || initialBalanceMain === null) return false
  return sameRate(rate, initialFxRate) || rate === toRateString(initialFxRate)
}

/** One row, perhaps a deleted one, that has an amount in the account's currency; none without any. */
export const accountHistoryQuery = (id: string, handle: DataHandle = db) =>
  handle
    .selectFrom('transactions')
    .select('id')
    .where((where) => where.or([where('accountId', '=', id), where('transferAccountId', '=', id)]))
    .unionAll(handle.selectFrom('recurringTransactions').select('id').where('accountId', '=', id))
    .limit(1)
