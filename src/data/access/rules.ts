import { type Expression, expressionBuilder, type SqlBool, sql } from 'kysely'
import { currencyCodeSchema } from '@/core'
import { serviceNowMs } from '@/services'
import { db } from '../database'
import { ownerId } from '../owner/owner'
import type {
  DataHandle,
  KavroTables,
  RecordOf,
  RecordPatch,
  SpaceMemberRecord,
} from '../schema/records'
import type { ScopedTable } from '../schema/tableGroups'
import { TABLES, type TableHandle } from '../schema/tables'
import { formatSyncTimestamp } from '../schema/timestamps'
import { PERSONAL_SCOPE, type Scope } from '../scope/scope'
import { MainCurrencyChangedError, NotFoundError, UnknownCurrencyError } from './errors'

/** Tables whose rows belong to one user, never to a space. */
type PersonalTable = 'userSettings' | 'quickQueries'

const tables = expressionBuilder<KavroTables>()

// ---- Which rows ------------------------------------------------------------------------------

/** Ids of the spaces that the owner is a member of now. */
export const liveSpaceIds = () =>
  tables
    .selectFrom('spaceMembers')
    .select('spaceMembers.spaceId')
    .where('spaceMembers.userId', '=', ownerId())
    .where('spaceMembers.revokedAt', 'is', null)
    .where('spaceMembers.deletedAt', 'is', null)

/** Those of `liveSpaceIds` whose space still exists. */
export const liveUndeletedSpaceIds = () =>
  tables
    .selectFrom('spaces')
    .select('spaces.id')
    .where('spaces.deletedAt', 'is', null)
    .where('spaces.id', 'in', liveSpaceIds())

/** Rows of one scope, deleted ones included. */
export function scopeWhere(table: ScopedTable, scope: Scope): Expression<SqlBool> {
  const spaceId = sql.ref(`${table}.spaceId`)
  if (scope.kind === 'space') {
    return sql<SqlBool>`(${spaceId} = ${scope.spaceId} and ${spaceId} in ${liveSpaceIds()})`
  }
  return sql<SqlBool>`(${sql.ref(`${table}.userId`)} = ${ownerId()} and ${spaceId} is null)`
}

/** Rows that the owner may see in any scope, deleted ones included. */
export function visiblePredicate(table: ScopedTable): Expression<SqlBool> {
  const inLiveSpace = sql<SqlBool>`${sql.ref(`${table}.spaceId`)} in ${liveSpaceIds()}`
  return sql<SqlBool>`(${scopeWhere(table, PERSONAL_SCOPE)} or ${inLiveSpace})`
}

/** One row of a scope, deleted or not. */
export const rowWhere = (table: ScopedTable, id: string, scope: Scope): Expression<SqlBool> =>
  sql<SqlBool>`(${sql.ref(`${table}.id`)} = ${id} and ${scopeWhere(table, scope)})`

export const ownSettings = (): Expression<SqlBool> => ownRows('userSettings')
export const ownQuickQuery = (): Expression<SqlBool> => ownRows('quickQueries')

const ownRows = (table: PersonalTable): Expression<SqlBool> =>
  sql<SqlBool>`${sql.ref(`${table}.userId`)} = ${ownerId()}`

// ---- Finding rows ----------------------------------------------------------------------------

/** The undeleted row with this id, in any scope that the owner may see. */
export async function findVisible<Table extends ScopedTable>(
  handle: DataHandle,
  table: Table,
  id: string,
): Promise<RecordOf<Table> | null> {
  return findRow(handle, table, id, visiblePredicate(table))
}

/** As `findVisible`, for a row that must be there. */
export async function requireVisibleRow<Table extends ScopedTable>(
  handle: DataHandle,
  table: Table,
  id: string,
): Promise<RecordOf<Table>> {
  return (await findVisible(handle, table, id)) ?? notFound(table, id)
}

/** The undeleted row with this id in this scope: what a write checks before it refers to a row. */
export async function requireInScope<Table extends ScopedTable>(
  handle: DataHandle,
  table: Table,
  id: string,
  scope: Scope,
): Promise<RecordOf<Table>> {
  return (await findRow(handle, table, id, scopeWhere(table, scope))) ?? notFound(table, id)
}

export const getAccountInScope = (accountId: string, scope: Scope) =>
  requireInScope(db, 'accounts', accountId, scope)

async function findRow<Table extends ScopedTable>(
  handle: DataHandle,
  table: Table,
  id: string,
  where: Expression<SqlBool>,
): Promise<RecordOf<Table> | null> {
  const row = await handle
    .selectFrom<ScopedTable>(table)
    .selectAll()
    .where('id', '=', id)
    .where('deletedAt', 'is', null)
    .where(where)
    .$castTo<RecordOf<Table>>()
    .executeTakeFirst()
  return row ?? null
}

function notFound(table: TableHandle, id: string): never {
  throw new NotFoundError(TABLES[table].name, id)
}

// ---- Writing rows ----------------------------------------------------------------------------

/** Runs a write in the caller's open transaction, or in one of its own. */
export const inTransaction = <Result>(
  open: DataHandle | undefined,
  write: (tx: DataHandle) => Promise<Result>,
): Promise<Result> => (open ? write(open) : db.transaction().execute(write))

/** The scope that a row belongs to; its updates stay there, whichever scope is active. */
export const scopeOfRow = (row: { spaceId: string | null }): Scope =>
  row.spaceId === null ? PERSONAL_SCOPE : { kind: 'space', spaceId: row.spaceId }

/** The `spaceId` of a row written in this scope. */
export const spaceIdOf = (scope: Scope): string | null =>
  scope.kind === 'space' ? scope.spaceId : null

/** The next `updatedAt` of a row: always later than its last, even on a clock that runs behind. */
export const nextUpdatedAt = (updatedAt: Date): Date =>
  new Date(Math.max(serviceNowMs(), updatedAt.getTime() + 1))

/**
 * The `updatedAt` of a row that the app changes by itself: hardly later than the version that it has
 * read, so that what a user has changed on another device since then wins.
 */
export const yieldingUpdatedAt = (updatedAt: Date): Date => new Date(updatedAt.getTime() + 1)

/** A row that has been read, and is about to change. */
type StoredRow = { id: string; spaceId: string | null; updatedAt: Date }

/** Changes the named fields of a row in its own scope. */
export async function updateRow<Table extends ScopedTable>(
  handle: DataHandle,
  table: Table,
  row: StoredRow,
  patch: RecordPatch<Table>,
): Promise<RecordOf<Table>> {
  const updated = await handle
    .updateTable<ScopedTable>(table)
    .set({ updatedAt: nextUpdatedAt(row.updatedAt), ...patch })
    .where(rowWhere(table, row.id, scopeOfRow(row)))
    .returningAll()
    .$castTo<RecordOf<Table>>()
    .executeTakeFirst()
  return updated ?? notFound(table, row.id)
}

/** Deletes the owner's visible row with this id; it stays as a tombstone for other devices. */
export async function softDelete(
  handle: DataHandle,
  table: ScopedTable,
  id: string,
): Promise<void> {
  const row = await requireVisibleRow(handle, table, id)
  await softDeleteRows(handle, table, [row], nextUpdatedAt(row.updatedAt))
}

/** Deletes rows that the open transaction has read, all at one moment, however many they are. */
export async function softDeleteRows(
  tx: DataHandle,
  table: ScopedTable,
  rows: readonly StoredRow[],
  at: Date,
): Promise<void> {
  const changes = rows.map(({ id, updatedAt }) => {
    const changed = Math.max(at.getTime(), updatedAt.getTime() + 1)
    return [id, formatSyncTimestamp(new Date(changed))]
  })
  await sql`
    update ${sql.table(TABLES[table].name)} as stored
    set deleted_at = ${formatSyncTimestamp(at)}, updated_at = change.value
    from json_each(${JSON.stringify(Object.fromEntries(changes))}) as change
    where stored.id = change.key
  `.execute(tx)
}

// ---- The main currency -----------------------------------------------------------------------

/** The main currency of a scope, in which a write also states its amount. */
export async function mainCurrencyIn(handle: DataHandle, scope: Scope): Promise<string> {
  const stored =
    scope.kind === 'space'
      ? await currencyOfSpace(handle, scope.spaceId)
      : await currencyOfOwner(handle)
  if (!currencyCodeSchema.safeParse(stored).success) throw new UnknownCurrencyError(stored)
  return stored.toUpperCase()
}

export const mainCurrencyOfScope = (scope: Scope): Promise<string> => mainCurrencyIn(db, scope)

/** The owner's, as stored; none while the account's data has not arrived. */
export const ownMainCurrency = (handle: DataHandle = db) =>
  handle
    .selectFrom('userSettings')
    .select('mainCurrency')
    .where(ownSettings())
    .where('deletedAt', 'is', null)

async function currencyOfOwner(handle: DataHandle): Promise<string> {
  const settings = await ownMainCurrency(handle).executeTakeFirst()
  return settings ? settings.mainCurrency : notFound('userSettings', ownerId())
}

async function currencyOfSpace(handle: DataHandle, spaceId: string): Promise<string> {
  const space = await handle
    .selectFrom('spaces')
    .select('currency')
    .where('id', '=', spaceId)
    .where('deletedAt', 'is', null)
    .executeTakeFirst()
  return space ? space.currency : notFound('spaces', spaceId)
}

/** Refuses a rate that was chosen for a main currency which the scope has since left. */
export function assertPricedIn(rowCurrency: string, currentMain: string, pricedIn?: string): void {
  if (pricedIn === undefined) return
  const main = currentMain.toUpperCase()
  if (rowCurrency.toUpperCase() === main || pricedIn.toUpperCase() === main) return
  throw new MainCurrencyChangedError(pricedIn, currentMain)
}

// ---- The owner's spaces ----------------------------------------------------------------------

/** The owner's membership in this space; null when they are no member of it now. */
export async function myLiveMembership(spaceId: string): Promise<SpaceMemberRecord | null> {
  const member = await db
    .selectFrom('spaceMembers')
    .selectAll()
    .where('spaceId', '=', spaceId)
    .where('userId', '=', ownerId())
    .where('revokedAt', 'is', null)
    .where('deletedAt', 'is', null)
    .executeTakeFirst()
  return member ?? null
}

export const hasLiveMembership = async (spaceId: string): Promise<boolean> =>
  (await myLiveMembership(spaceId)) !== null

/** Any space that the owner is a member of now. */
export async function myLiveSpaceId(): Promise<string | null> {
  const space = await db
    .selectFrom('spaces')
    .select('id')
    .where('id', 'in', liveUndeletedSpaceIds())
    .executeTakeFirst()
  return space?.id ?? null
}
