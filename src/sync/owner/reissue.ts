import { sql } from 'kysely'
import { budgetAllocationIdParts, budgetPeriodIdParts } from '@/core'
import { MERGE_YIELD_AT, MERGE_YIELD_TO_USER_AT, newUpdatedAt } from '@/data/owner/clock'
import { deterministicId } from '@/data/owner/ids'
import type { CategoryRecord, DataHandle } from '@/data/schema/records'
import { TABLES, type TableHandle } from '@/data/schema/tables'
import { formatSyncTimestamp } from '@/data/schema/timestamps'
import { autoseedRowIds } from '@/data/seeding/seed'

/*
 * Some ids are derived from the owner: those of the seeded group and categories, of the budget
 * periods and their allocations. When the rows move to another owner they are written again, under
 * the ids that all devices of that owner derive. Where the account already has such a row, its own
 * copy wins.
 */

type Reissued = {
  groups: number
  categories: number
  periods: number
  allocations: number
  /** Old rows, by SQL table name, whose queued writes are void. */
  superseded: { table: string; id: string }[]
  /** New ids of the rows that give way to the account's own. */
  yielding: Partial<Record<TableHandle, string[]>>
}

export const yieldingFor = ({ yielding }: Reissued, table: TableHandle): string[] =>
  yielding[table] ?? []

/** One change of owner, inside an open transaction. */
type Change = { tx: DataHandle; from: string; to: string; at: Date }

/** From old ids to new ones. */
type NewIds = ReadonlyMap<string, string>

export async function reissueDerivedIds(
  tx: DataHandle,
  from: string,
  to: string,
  at: Date = newUpdatedAt(),
  { dropUnusedSeedCategories = false } = {},
): Promise<Reissued> {
  const change = { tx, from, to, at }
  const [oldSeeds, newSeeds] = await Promise.all([autoseedRowIds(from), autoseedRowIds(to)])
  const newGroups = pairIds(oldSeeds.groups, newSeeds.groups)
  const newCategories = pairIds(oldSeeds.categories, newSeeds.categories)

  const groups = await copySeedGroups(change, newGroups)
  const seeded = await seedCategories(change, newCategories)
  const used = dropUnusedSeedCategories ? await usedCategoryIds(change) : null
  const kept = used ? seeded.filter(({ id }) => used.has(id)) : seeded
  await copyCategories(change, kept, newCategories)
  const newPeriods = await copyPeriods(change)

  await repoint(change, 'transactions', 'category_id', newCategories)
  await repoint(change, 'recurring_transactions', 'category_id', newCategories)
  await repoint(change, 'quick_queries', 'category_id', newCategories)
  await repoint(change, 'categories', 'parent_id', newCategories)
  await repoint(change, 'accounts', 'group_id', newGroups)
  const allocations = await reissueAllocations(change, newPeriods, newCategories)

  const periods = [...newPeriods.keys()]
  await tx.deleteFrom('budgetPeriods').where('id', 'in', periods).execute()
  await tx.deleteFrom('categories').where('id', 'in', idsOf(seeded)).execute()
  await tx.deleteFrom('accountGroups').where('id', 'in', groups).execute()

  return {
    groups: groups.length,
    categories: kept.length,
    periods: periods.length,
    allocations: allocations.length,
    superseded: [
      ...periods.map((id) => ({ table: TABLES.budgetPeriods.name, id })),
      ...allocations.map((id) => ({ table: TABLES.budgetAllocations.name, id })),
    ],
    yielding: {
      accountGroups: [...newGroups.values()],
      categories: idsOf(kept).map((id) => newCategories.get(id) ?? id),
      budgetPeriods: [...newPeriods.values()],
    },
  }
}

async function copySeedGroups({ tx, from, to }: Change, newIds: NewIds): Promise<string[]> {
  const groups = await tx
    .selectFrom('accountGroups')
    .selectAll()
    .where('userId', '=', from)
    .where('id', 'in', [...newIds.keys()])
    .execute()
  for (const group of groups) {
    const id = newIds.get(group.id) ?? group.id
    const copy = { ...group, id, userId: to, updatedAt: MERGE_YIELD_AT }
    await tx.insertInto('accountGroups').values(copy).execute()
  }
  return idsOf(groups)
}

const seedCategories = ({ tx, from }: Change, newIds: NewIds): Promise<CategoryRecord[]> =>
  tx
    .selectFrom('categories')
    .selectAll()
    .where('userId', '=', from)
    .where('id', 'in', [...newIds.keys()])
    .execute()

/** Categories that a row of the former owner names, deleted or not. */
async function usedCategoryIds({ tx, from }: Change): Promise<ReadonlySet<string | null>> {
  const { rows } = await sql<{ id: string | null }>`
    select category_id as id from transactions where user_id = ${from}
    union select category_id from recurring_transactions where user_id = ${from}
    union select category_id from quick_queries where user_id = ${from}
    union select category_id from budget_allocations where user_id = ${from}
    union select parent_id from categories where user_id = ${from}
  `.execute(tx)
  return new Set(rows.map(({ id }) => id))
}

async function copyCategories(
  { tx, to }: Change,
  categories: readonly CategoryRecord[],
  newIds: NewIds,
): Promise<void> {
  for (const category of categories) {
    const id = newIds.get(category.id) ?? category.id
    const parentId = category.parentId && (newIds.get(category.parentId) ?? category.parentId)
    const copy = { ...category, id, parentId, userId: to, updatedAt: MERGE_YIELD_AT }
    await tx.insertInto('categories').values(copy).execute()
  }
}

async function copyPeriods({ tx, from, to }: Change): Promise<NewIds> {
  const periods = await tx
    .selectFrom('budgetPeriods')
    .selectAll()
    .where('userId', '=', from)
    .execute()
  const newIds = new Map<string, string>()
  for (const period of periods) {
    const { periodType, periodStart } = period
    const id = await deterministicId(budgetPeriodIdParts(to, periodType, periodStart))
    newIds.set(period.id, id)
    // All devices begin the month by themselves, and most without a limit.
    const updatedAt = period.totalLimit === null ? MERGE_YIELD_AT : MERGE_YIELD_TO_USER_AT
    const copy = { ...period, id, userId: to, updatedAt }
    await tx.insertInto('budgetPeriods').values(copy).execute()
  }
  return newIds
}

/** Writes the allocations anew; they get their new owner with all other rows. Gives the old ids. */
async function reissueAllocations(
  { tx, from, to }: Change,
  newPeriods: NewIds,
  newCategories: NewIds,
): Promise<string[]> {
  const allocations = await tx
    .selectFrom('budgetAllocations')
    .selectAll()
    .where('userId', '=', from)
    .execute()
  for (const allocation of allocations) {
    const budgetPeriodId = newPeriods.get(allocation.budgetPeriodId) ?? allocation.budgetPeriodId
    const categoryId = newCategories.get(allocation.categoryId) ?? allocation.categoryId
    const id = await deterministicId(budgetAllocationIdParts(to, budgetPeriodId, categoryId))
    const copy = { ...allocation, id, budgetPeriodId, categoryId }
    await tx.insertInto('budgetAllocations').values(copy).execute()
    await tx.deleteFrom('budgetAllocations').where('id', '=', allocation.id).execute()
  }
  return idsOf(allocations)
}

/** Lets the former owner's rows name the new ids, in one pass over the table. */
async function repoint(
  { tx, from, at }: Change,
  table: string,
  column: string,
  newIds: NewIds,
): Promise<void> {
  const named = sql.ref(column)
  const pairs = JSON.stringify(Object.fromEntries(newIds))
  await sql`
    update ${sql.table(table)}
    set ${named} = (select value from json_each(${pairs}) where key = ${named}),
      updated_at = ${laterThanBefore(at)}
    where user_id = ${from} and ${named} in (select key from json_each(${pairs}))
  `.execute(tx)
}

/**
 * The `updatedAt` of a row that moves: `at`, but later than before also where a clock ran ahead. The
 * service would pass over anything older, and the row go on naming what is gone.
 */
export const laterThanBefore = (at: Date) => sql<Date>`max(
  ${formatSyncTimestamp(at)},
  ifnull(strftime('%Y-%m-%dT%H:%M:%fZ', ${sql.ref('updated_at')}, '+0.001 seconds'), '')
)`

/** Joins the two ids that the same seed has with either owner. */
const pairIds = (old: ReadonlyMap<string, string>, fresh: ReadonlyMap<string, string>): NewIds =>
  new Map([...old].map(([key, id]) => [id, fresh.get(key) ?? id]))

const idsOf = (rows: readonly { id: string }[]): string[] => rows.map(({ id }) => id)
