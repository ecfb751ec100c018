/*
 * Reads and writes budget periods and the allocations planned in them, and lists what money can
 * still be set aside for. Reads are open queries that leave out deleted rows, while writes that
 * take fields parse them before they open a transaction. Ids are derived from what a row stands
 * for, so a deleted row still occupies its id, and making the same thing again has to revive it. A
 * month is therefore found, else revived, else created, and looked for once more if that fails. A
 * period's currency comes from its scope, not from the input.
 */
import { type Expression, type SqlBool, sql } from 'kysely'
import { z } from 'zod'
import {
  budgetAllocationIdParts,
  budgetAllocationSchema,
  budgetPeriodIdParts,
  budgetPeriodSchema,
  type CivilDay,
} from '@/core'
import { localMonthOf } from '@/i18n'
import { db } from '../database'
import { MERGE_YIELD_AT } from '../owner/clock'
import { deterministicId } from '../owner/ids'
import { ownerId } from '../owner/owner'
import type { BudgetAllocationRecord, BudgetPeriodRecord } from '../schema/records'
import { activeScope, PERSONAL_SCOPE, type Scope, scopeKey } from '../scope/scope'
import { ValidationError } from './errors'
import { newRow } from './newRow'
import {
  liveUndeletedSpaceIds,
  mainCurrencyIn,
  requireInScope,
  requireVisibleRow,
  rowWhere,
  scopeWhere,
  softDelete,
  updateRow,
  yieldingUpdatedAt,
} from './rules'

/**
 * The default scope is read at each call, so a query built earlier keeps the scope that was active
 * then. Callers can narrow the result further, as forPeriod does.
 */
const allocations = (scope = activeScope.get()) =>
  db
    .selectFrom('budgetAllocations')
    .selectAll()
    .where(scopeWhere('budgetAllocations', scope))
    .where('deletedAt', 'is', null)

type ReserveKind = 'account' | 'category' | 'member'

/**
 * The parts of a union need the same columns, so accounts and categories fill spaceId with null,
 * even when they belong to a space.
 */
const OF_NO_SPACE = sql<string | null>`null`

/**
 * The outer parentheses are needed: the callers join this with a test on deletedAt, and as "and"
 * binds tighter than "or", deleted rows of shared spaces would pass without them.
 */
function personalOrShared(table: 'accounts' | 'categories'): Expression<SqlBool> {
  const shared = sql<SqlBool>`${sql.ref(`${table}.spaceId`)} in ${liveUndeletedSpaceIds()}`
  return sql<SqlBool>`(${scopeWhere(table, PERSONAL_SCOPE)} or ${shared})`
}

export const budgetPeriodsQuery = {
  /** The newest first. */
  list: (scope = activeScope.get()) =>
    db
      .selectFrom('budgetPeriods')
      .selectAll()
      .where(scopeWhere('budgetPeriods', scope))
      .where('deletedAt', 'is', null)
      .orderBy('periodStart', 'desc'),
}

export const allocationsQuery = {
  all: allocations,
  forPeriod: (periodId: string, scope = activeScope.get()) =>
    allocations(scope).where('budgetPeriodId', '=', periodId),
}

/** What still exists, in all scopes of the owner: money is set aside only for templates that do. */
export const reserveLiveSetsQuery = {
  // The id means something else in each kind: for a member it is the user's id, which can occur
  // once for each space, so it identifies a row only together with spaceId. A member counts only
  // while neither revoked nor deleted.
  all: () =>
    db
      .selectFrom('accounts')
      .select([sql<ReserveKind>`'account'`.as('kind'), 'id', OF_NO_SPACE.as('spaceId')])
      .where('deletedAt', 'is', null)
      .where(personalOrShared('accounts'))
      .unionAll(
        db
          .selectFrom('categories')
          .select([sql<ReserveKind>`'category'`.as('kind'), 'id', OF_NO_SPACE.as('spaceId')])
          .where('deletedAt', 'is', null)
          .where(personalOrShared('categories')),
      )
      .unionAll(
        db
          .selectFrom('spaceMembers')
          .select([sql<ReserveKind>`'member'`.as('kind'), 'userId as id', 'spaceId'])
          .where('revokedAt', 'is', null)
          .where('deletedAt', 'is', null)
          .where('spaceId', 'in', liveUndeletedSpaceIds()),
      ),
}

type InScope = { scope?: Scope }

// ---- Periods ---------------------------------------------------------------------------------

const { periodType, periodStart, periodEnd, totalLimit } = budgetPeriodSchema.shape

/**
 * Days are compared as year-month-day text, which sorts like the calendar: '2026-02-01' is greater
 * than '2026-01-31' and is refused as a start. A period of a single day passes. Unknown keys, such
 * as a currency, are rejected.
 */
const newPeriodSchema = z
  .strictObject({ periodType, periodStart, periodEnd, totalLimit: totalLimit.default(null) })
  .refine((period) => period.periodStart <= period.periodEnd, {
    error: 'periodStart must be on or before periodEnd',
    path: ['periodEnd'],
  })
type NewBudgetPeriod = z.input<typeof newPeriodSchema>

/**
 * Only the limit can be edited, as type and start are built into the id. Leaving it out keeps the
 * stored limit, while null removes it.
 */
const periodPatchSchema = z.strictObject({ totalLimit }).partial()
type BudgetPeriodPatch = z.input<typeof periodPatchSchema>

/** All devices give a period of a scope the same id, so that it can't come to exist twice. */
const periodId = (scope: Scope, type: BudgetPeriodRecord['periodType'], start: CivilDay) =>
  deterministicId(budgetPeriodIdParts(scopeKey(scope, ownerId()), type, start))

export async function createBudgetPeriod(
  input: NewBudgetPeriod,
  { scope = activeScope.get() }: InScope = {},
): Promise<BudgetPeriodRecord> {
  const period = newPeriodSchema.parse(input)
  // The end is not part of the id, so two custom periods of one scope that start on the same day
  // get the same id.
  const id = await periodId(scope, period.periodType, period.periodStart)
  // Each device begins the month by itself, and must not wipe the limit that another has set since.
  const updated = period.totalLimit === null ? { updatedAt: MERGE_YIELD_AT } : {}
  return db.transaction().execute(async (tx) => {
    // Read within the transaction that inserts the row, so that the period starts in the currency
    // that holds at that point.
    const currency = await mainCurrencyIn(tx, scope)
    // Later spreads win: the yielding stamp must follow newRow to take effect. A period created
    // with a limit has no such override.
    return tx
      .insertInto('budgetPeriods')
      .values({ ...newRow(scope, id), ...updated, ...period, currency })
      .returningAll()
      .executeTakeFirstOrThrow()
  })
}

/**
 * The type is tested as well, because a custom period may start on the first of the month too.
 */
async function selectMonthlyPeriodByStart(
  start: CivilDay,
  scope: Scope,
): Promise<BudgetPeriodRecord | null> {
  const period = await budgetPeriodsQuery
    .list(scope)
    .where('periodType', '=', 'monthly')
    .where('periodStart', '=', start)
    .executeTakeFirst()
  return period ?? null
}

/** The budget of the local month that contains the moment; every month gets one by itself. */
export async function findOrCreateCurrentMonthlyPeriod(
  moment: Date,
  scope: Scope = activeScope.get(),
): Promise<BudgetPeriodRecord> {
  // For 31 January 2026, 23:30 local time, these are 2026-01-01 and 2026-01-31.
  const { start, end } = localMonthOf(moment)
  const find = () => selectMonthlyPeriodByStart(start, scope)
  const found = await find()
  // The usual case ends here, without a transaction or a write.
  if (found) return found
  try {
    const month = { periodType: 'monthly', periodStart: start, periodEnd: end } as const
    // Reviving comes first because find doesn't see a deleted row, whose id a new insert would
    // need. The awaits must stay inside the try, or a rejection would bypass the second search.
    return (await reviveMonthlyPeriod(start, scope)) ?? (await createBudgetPeriod(month, { scope }))
  } catch (error) {
    // Another caller, or the service, may have brought it in the meantime.
    const created = await find()
    // The error is dropped only if the month is there now. Otherwise the caller gets the original
    // reason, such as a missing space.
    if (created) return created
    throw error
  }
}

/**
 * A deleted period still holds the id of its month: it returns as a new one would begin, and gives
 * way to a limit that it has got since on another device.
 */
async function reviveMonthlyPeriod(
  start: CivilDay,
  scope: Scope,
): Promise<BudgetPeriodRecord | null> {
  const id = await periodId(scope, 'monthly', start)
  return db.transaction().execute(async (tx) => {
    const deleted = await tx
      .selectFrom('budgetPeriods')
      .selectAll()
      .where(rowWhere('budgetPeriods', id, scope))
      .where('deletedAt', 'is not', null)
      .executeTakeFirst()
    // Also the result when a live row holds the id. The caller then tries to insert, and its
    // second search picks that row up.
    if (!deleted) return null
    const currency = await mainCurrencyIn(tx, scope)
    // Based on the stamp of the deleted row, not on the present time, so a limit set elsewhere
    // after the deletion keeps the later stamp.
    const updatedAt = yieldingUpdatedAt(deleted.updatedAt)
    const afresh = { totalLimit: null, currency, deletedAt: null, updatedAt }
    return updateRow(tx, 'budgetPeriods', deleted, afresh)
  })
}

export async function updateBudgetPeriod(
  id: string,
  patch: BudgetPeriodPatch,
): Promise<BudgetPeriodRecord> {
  const changes = periodPatchSchema.parse(patch)
  return db.transaction().execute(async (tx) => {
    const row = await requireVisibleRow(tx, 'budgetPeriods', id)
    return updateRow(tx, 'budgetPeriods', row, changes)
  })
}

// ---- Allocations -----------------------------------------------------------------------------

const { budgetPeriodId, categoryId, plannedAmount, kind } = budgetAllocationSchema.shape
/**
 * Has no default here, because the patch schema shares it and a patch that leaves it out must not
 * reset the stored value.
 */
const carryOver = z.boolean()

const KIND_RULE = 'plannedAmount must be null iff kind is discretionary'

/**
 * Both sides must agree: fixed with 500 gives false and false and passes, while fixed with null,
 * or discretionary with 500, gives one of each and fails.
 */
const followsKindRule = (row: Pick<BudgetAllocationRecord, 'kind' | 'plannedAmount'>): boolean =>
  (row.kind === 'discretionary') === (row.plannedAmount === null)

/**
 * The rule sees the values after defaults are filled in, so the amount can be left out only for
 * the discretionary kind.
 */
const newAllocationSchema = z
  .strictObject({
    budgetPeriodId,
    categoryId,
    plannedAmount: plannedAmount.default(null),
    kind,
    carryOver: carryOver.default(true),
  })
  .refine(followsKindRule, { error: KIND_RULE, path: ['plannedAmount'] })
type NewBudgetAllocation = z.input<typeof newAllocationSchema>

/**
 * The period and the category can't be changed, since the id is derived from them. The kind rule
 * is missing here because a patch may hold just one of the two fields; updateBudgetAllocation
 * tests it on the merged row.
 */
const allocationPatchSchema = z.strictObject({ plannedAmount, kind, carryOver }).partial()
type BudgetAllocationPatch = z.input<typeof allocationPatchSchema>

/** Plans a category's money for a period; an allocation it already had there takes the new plan. */
export async function createBudgetAllocation(
  input: NewBudgetAllocation,
  { scope = activeScope.get() }: InScope = {},
): Promise<BudgetAllocationRecord> {
  const allocation = newAllocationSchema.parse(input)
  const { budgetPeriodId, categoryId, ...plan } = allocation
  const key = scopeKey(scope, ownerId())
  const id = await deterministicId(budgetAllocationIdParts(key, budgetPeriodId, categoryId))
  return db.transaction().execute(async (tx) => {
    await requireInScope(tx, 'budgetPeriods', budgetPeriodId, scope)
    await requireInScope(tx, 'categories', categoryId, scope)
    // Deleted rows are not filtered out, because they hold the id as well and have to be found
    // here to be revived.
    const known = await tx
      .selectFrom('budgetAllocations')
      .selectAll()
      .where(rowWhere('budgetAllocations', id, scope))
      .executeTakeFirst()
    // The whole plan is replaced, defaults included: if the input leaves carryOver out, a stored
    // false becomes true.
    if (known) return updateRow(tx, 'budgetAllocations', known, { ...plan, deletedAt: null })
    return tx
      .insertInto('budgetAllocations')
      .values({ ...newRow(scope, id), ...allocation })
      .returningAll()
      .executeTakeFirstOrThrow()
  })
}

export async function updateBudgetAllocation(
  id: string,
  patch: BudgetAllocationPatch,
): Promise<BudgetAllocationRecord> {
  const changes = allocationPatchSchema.parse(patch)
  return db.transaction().execute(async (tx) => {
    const row = await requireVisibleRow(tx, 'budgetAllocations', id)
    // Defaults step in only for undefined, so an explicit null amount counts as a change. With a
    // stored fixed 500, a patch of just the discretionary kind gives discretionary with 500, which
    // is refused.
    const { kind = row.kind, plannedAmount = row.plannedAmount } = changes
    if (!followsKindRule({ kind, plannedAmount })) throw new ValidationError(KIND_RULE)
    return updateRow(tx, 'budgetAllocations', row, changes)
  })
}

/**
 * The row remains under its id, which lets createBudgetAllocation bring it back later.
 */
export const softDeleteBudgetAllocation = (id: string): Promise<void> =>
  db.transaction().execute((tx) => softDelete(tx, 'budgetAllocations', id))
