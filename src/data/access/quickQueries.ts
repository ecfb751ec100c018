import { z } from 'zod'
import { quickQuerySchema } from '@/core'
import { db } from '../database'
import { intactOnly, isIntactQuickQuery } from '../money/intact'
import type { DataHandle, QuickQueryRecord, RecordPatch } from '../schema/records'
import { PERSONAL_SCOPE } from '../scope/scope'
import { NotFoundError } from './errors'
import { newOwnRow } from './newRow'
import { nextUpdatedAt, ownQuickQuery, requireInScope } from './rules'

export const quickQueriesQuery = {
  list: () =>
    intactOnly(
      db
        .selectFrom('quickQueries')
        .selectAll()
        .where(ownQuickQuery())
        .where('deletedAt', 'is', null)
        .orderBy('sortOrder')
        .orderBy('createdAt'),
      isIntactQuickQuery,
    ),
}

const { label, amount, currency, categoryId, sortOrder } = quickQuerySchema.shape
const fields = { label, amount, currency, categoryId, sortOrder }

const newQuickQuerySchema = z.strictObject({
  ...fields,
  label: label.default(null),
  categoryId: categoryId.default(null),
  sortOrder: sortOrder.default(0),
})
type NewQuickQuery = z.input<typeof newQuickQuerySchema>

const quickQueryPatchSchema = z.strictObject(fields).partial()
type QuickQueryPatch = z.input<typeof quickQueryPatchSchema>

export async function createQuickQuery(input: NewQuickQuery): Promise<QuickQueryRecord> {
  const query = newQuickQuerySchema.parse(input)
  return db.transaction().execute(async (tx) => {
    await requirePersonalCategory(tx, query.categoryId)
    return tx
      .insertInto('quickQueries')
      .values({ ...newOwnRow(), ...query })
      .returningAll()
      .executeTakeFirstOrThrow()
  })
}

export async function updateQuickQuery(
  id: string,
  patch: QuickQueryPatch,
): Promise<QuickQueryRecord> {
  const changes = quickQueryPatchSchema.parse(patch)
  return db.transaction().execute(async (tx) => {
    const row = await requireOwnQuickQuery(tx, id)
    await requirePersonalCategory(tx, changes.categoryId)
    return update(tx, id, { ...changes, updatedAt: nextUpdatedAt(row.updatedAt) })
  })
}

export const softDeleteQuickQuery = (id: string): Promise<void> =>
  db.transaction().execute(async (tx) => {
    const row = await requireOwnQuickQuery(tx, id)
    const at = nextUpdatedAt(row.updatedAt)
    await update(tx, id, { deletedAt: at, updatedAt: at })
  })

async function requireOwnQuickQuery(handle: DataHandle, id: string): Promise<QuickQueryRecord> {
  const row = await handle
    .selectFrom('quickQueries')
    .selectAll()
    .where('id', '=', id)
    .where(ownQuickQuery())
    .where('deletedAt', 'is', null)
    .executeTakeFirst()
  if (!row) throw new NotFoundError('quick_queries', id)
  return row
}

const update = (
  tx: DataHandle,
  id: string,
  patch: RecordPatch<'quickQueries'>,
): Promise<QuickQueryRecord> =>
  tx
    .updateTable('quickQueries')
    .set(patch)
    .where('id', '=', id)
    .where(ownQuickQuery())
    .returningAll()
    .executeTakeFirstOrThrow(() => new NotFoundError('quick_queries', id))

async function requirePersonalCategory(tx: DataHandle, id?: string | null): Promise<void> {
  if (id) await requireInScope(tx, 'categories', id, PERSONAL_SCOPE)
}
