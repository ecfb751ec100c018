/*
 * Lists, creates and edits categories, and checks that a category fits whatever refers to it.
 * Input is parsed first for its shape; rules that depend on stored rows are then tested inside the
 * transaction that writes, so a failed rule leaves nothing behind. Transactions and recurring
 * templates share the type check through requireCategoryOfType, which runs on the caller's own
 * database handle.
 */
import { z } from 'zod'
import { categoryDescriptionInputSchema, categorySchema, contributionCategoryIdParts } from '@/core'
import { db } from '../database'
import { deterministicId } from '../owner/ids'
import { ownerId } from '../owner/owner'
import type { CategoryRecord, DataHandle } from '../schema/records'
import { activeScope, type Scope } from '../scope/scope'
import { ValidationError } from './errors'
import { newRow } from './newRow'
import { requireInScope, requireVisibleRow, scopeOfRow, scopeWhere, updateRow } from './rules'

export const categoriesQuery = {
  /** Archived ones too. */
  list: (scope = activeScope.get()) =>
    db
      .selectFrom('categories')
      .selectAll()
      .where(scopeWhere('categories', scope))
      .where('deletedAt', 'is', null)
      .orderBy('sortOrder')
      .orderBy('name'),
}

/** One record that uses the category; no row while none does. */
export const categoryUsesQuery = (id: string) => {
  // Deleted records don't count as uses, so a category referred to only by those gives no row.
  const usesIn = (table: 'transactions' | 'budgetAllocations' | 'recurringTransactions') =>
    db.selectFrom(table).select('id').where('categoryId', '=', id).where('deletedAt', 'is', null)
  // The limit applies to the whole union, not to its last part, so one row at most comes back
  // whichever table it is from.
  return usesIn('transactions')
    .unionAll(usesIn('budgetAllocations'))
    .unionAll(usesIn('recurringTransactions'))
    .limit(1)
}

/** The id of a user's category for money given to spaces, which is always an expense. */
export const contributionCategoryId = (userId: string): Promise<string> =>
  deterministicId(contributionCategoryIdParts(userId))

const { parentId, name, type, icon, color, sortOrder, archived } = categorySchema.shape

/**
 * Shared by creation and editing, and therefore free of defaults: those are added for new
 * categories only, or a patch of sortOrder alone could reset the description.
 */
const fields = {
  parentId,
  name,
  type,
  icon,
  color,
  description: categoryDescriptionInputSchema,
  sortOrder,
  archived,
}

const newCategorySchema = z.strictObject({
  ...fields,
  parentId: parentId.default(null),
  description: fields.description.default(null),
  sortOrder: sortOrder.default(0),
  archived: archived.default(false),
})
export type NewCategory = z.input<typeof newCategorySchema>

const categoryPatchSchema = z.strictObject(fields).partial()
export type CategoryPatch = z.input<typeof categoryPatchSchema>

export async function createCategory(
  input: NewCategory,
  { scope = activeScope.get() }: { scope?: Scope } = {},
): Promise<CategoryRecord> {
  const category = newCategorySchema.parse(input)
  return db.transaction().execute(async (tx) => {
    // The parent must be of the new category's type and in the scope that the row is written to.
    await requireParent(tx, category.parentId, category.type, scope)
    return tx
      .insertInto('categories')
      .values({ ...newRow(scope), ...category })
      .returningAll()
      .executeTakeFirstOrThrow()
  })
}

export async function updateCategory(id: string, patch: CategoryPatch): Promise<CategoryRecord> {
  const changes = categoryPatchSchema.parse(patch)
  return db.transaction().execute(async (tx) => {
    const row = await requireVisibleRow(tx, 'categories', id)
    // Needs its own test, as requireParent compares types and would accept a row as its own parent
    // when the type stays the same.
    if (changes.parentId === id) throw new ValidationError('Category cannot be its own parent')
    // The id is derived only when a patch asks for income; other edits, such as a new name, skip
    // that work.
    if (changes.type === 'income' && id === (await contributionCategoryId(ownerId()))) {
      throw new ValidationError('The category of contributions stays an expense')
    }
    // The type after the edit is what counts, so a patch that sets both type and parent is judged
    // by its new type. The scope is the row's own, which need not be the active one.
    await requireParent(tx, changes.parentId, changes.type ?? row.type, scopeOfRow(row))
    // Writes just the fields of the patch; the stored row supplies the rest.
    return updateRow(tx, 'categories', row, changes)
  })
}

async function requireParent(
  tx: DataHandle,
  id: string | null | undefined,
  childType: CategoryRecord['type'],
  scope: Scope,
): Promise<void> {
  // Null means no parent, and undefined that the patch doesn't mention one; neither needs a
  // lookup.
  if (!id) return
  const parent = await requireInScope(tx, 'categories', id, scope)
  if (parent.type === childType) return
  throw new ValidationError(`Category type ${childType} cannot have parent of type ${parent.type}`)
}

/** The category of a transaction or of its template must be there, and of the same type. */
export async function requireCategoryOfType(
  tx: DataHandle,
  id: string,
  scope: Scope,
  user: { kind: 'Transaction' | 'Recurring'; type: string },
): Promise<void> {
  // The lookup also refuses a category outside the given scope. With an expense that names an
  // income category, the text reads "Transaction type expense cannot use category of type income".
  const category = await requireInScope(tx, 'categories', id, scope)
  if (category.type === user.type) return
  throw new ValidationError(
    `${user.kind} type ${user.type} cannot use category of type ${category.type}`,
  )
}
