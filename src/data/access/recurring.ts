import { z } from 'zod'
import {
  type CivilDay,
  isoDateSchema,
  nextOccurrence,
  parseRRule,
  recurringTransactionSchema,
} from '@/core'
import { db } from '../database'
import { intactOnly, isIntactTemplate } from '../money/intact'
import { ownerId } from '../owner/owner'
import type { DataHandle, RecurringTransactionRecord, TransactionRecord } from '../schema/records'
import { activeScope, type Scope } from '../scope/scope'
import { notifyRecurringRetry } from '../signals/recurringRetry'
import { requireCategoryOfType } from './categories'
import { NotFoundError, TemplateChangedError, ValidationError } from './errors'
import { newRow } from './newRow'
import {
  findVisible,
  inTransaction,
  requireInScope,
  requireVisibleRow,
  scopeOfRow,
  scopeWhere,
  softDelete,
  updateRow,
  visiblePredicate,
  yieldingUpdatedAt,
} from './rules'
import { newTransactionSchema } from './transactionInputs'
import { createTransaction, type NewTransaction, occurrenceRecorded } from './transactions'
import { keepPosted } from './unheardPostings'

export const recurringQuery = {
  /** The next due first. */
  list: (scope = activeScope.get()) =>
    intactOnly(
      db
        .selectFrom('recurringTransactions')
        .selectAll()
        .where(scopeWhere('recurringTransactions', scope))
        .where('deletedAt', 'is', null)
        .orderBy('nextDate'),
      isIntactTemplate,
    ),
}

// ---- Templates -------------------------------------------------------------------------------

const {
  type,
  amount,
  currency,
  accountId,
  categoryId,
  rrule,
  nextDate,
  note,
  autoPost,
  targetAccountId,
} = recurringTransactionSchema.shape

const fields = { amount, currency, accountId, categoryId, rrule, nextDate, note, autoPost }

const newTemplateSchema = z
  .strictObject({
    ...fields,
    type,
    categoryId: categoryId.default(null),
    note: note.default(null),
    autoPost: autoPost.default(false),
    targetAccountId: targetAccountId.default(null),
  })
  .refine(({ type, targetAccountId }) => (type === 'contribution') === (targetAccountId !== null), {
    error: 'targetAccountId must be set iff type is contribution',
    path: ['targetAccountId'],
  })
  .refine(({ type, categoryId }) => type !== 'contribution' || categoryId === null, {
    error: 'contribution template has no category',
    path: ['categoryId'],
  })
export type NewRecurringTransaction = z.input<typeof newTemplateSchema>

const templatePatchSchema = z.strictObject(fields).partial()
export type RecurringTransactionPatch = z.input<typeof templatePatchSchema>

export async function createRecurringTransaction(
  input: NewRecurringTransaction,
  { tx, scope = activeScope.get() }: { tx?: DataHandle; scope?: Scope } = {},
): Promise<RecurringTransactionRecord> {
  const template = newTemplateSchema.parse(input)
  const created = await inTransaction(tx, async (handle) => {
    await requireInScope(handle, 'accounts', template.accountId, scope)
    if (template.targetAccountId) await requireTarget(handle, template.targetAccountId, scope)
    if (template.categoryId) await requireCategory(handle, template.categoryId, scope, template)
    return handle
      .insertInto('recurringTransactions')
      .values({ ...newRow(scope), ...template })
      .returningAll()
      .executeTakeFirstOrThrow()
  })
  if (!tx) notifyRecurringRetry('templates')
  return created
}

/** A contribution goes from the owner's own money to an account of a space. */
async function requireTarget(handle: DataHandle, id: string, scope: Scope): Promise<void> {
  if (scope.kind !== 'personal') throw new ValidationError('a contribution template is personal')
  const target = await findVisible(handle, 'accounts', id)
  if (!target?.spaceId) throw new NotFoundError('accounts', id)
}

const requireCategory = (
  handle: DataHandle,
  id: string,
  scope: Scope,
  { type }: { type: string },
) => requireCategoryOfType(handle, id, scope, { kind: 'Recurring', type })

/** Records a transaction and the template that will repeat it. */
export async function createTransactionWithRecurring(
  transaction: NewTransaction,
  template: NewRecurringTransaction,
  { scope = activeScope.get() }: { scope?: Scope } = {},
): Promise<TransactionRecord> {
  const created = await db.transaction().execute(async (tx) => {
    const { id: recurringId } = await createRecurringTransaction(template, { tx, scope })
    return createTransaction(transaction, { tx, scope, recurringId })
  })
  notifyRecurringRetry('templates')
  return created
}

export async function updateRecurringTransaction(
  id: string,
  patch: RecurringTransactionPatch,
): Promise<RecurringTransactionRecord> {
  const changes = templatePatchSchema.parse(patch)
  const updated = await db.transaction().execute(async (tx) => {
    const row = await requireVisibleRow(tx, 'recurringTransactions', id)
    // A newer time alone would only outdate what another device has yet to send.
    if (Object.keys(changes).length === 0) return row
    const scope = scopeOfRow(row)
    if (changes.accountId) await requireInScope(tx, 'accounts', changes.accountId, scope)
    if (changes.categoryId) await requireCategory(tx, changes.categoryId, scope, row)
    await keepPosted(tx, id)
    return updateRow(tx, 'recurringTransactions', row, changes)
  })
  notifyRecurringRetry('templates')
  return updated
}

/** What the template has posted stays. */
export const softDeleteRecurringTransaction = (id: string): Promise<void> =>
  db.transaction().execute(async (tx) => {
    await keepPosted(tx, id)
    await softDelete(tx, 'recurringTransactions', id)
  })

// ---- Occurrences -----------------------------------------------------------------------------

/** The owner's own templates in all scopes, the next due first: others post theirs themselves. */
export const listRecurringTemplatesToPost = (): Promise<RecurringTransactionRecord[]> =>
  db
    .selectFrom('recurringTransactions')
    .selectAll()
    .where('userId', '=', ownerId())
    .where(visiblePredicate('recurringTransactions'))
    .where('deletedAt', 'is', null)
    .orderBy('nextDate')
    .execute()

/** What a posting takes from its template. */
const POSTED_FIELDS = [
  'accountId',
  'amount',
  'autoPost',
  'categoryId',
  'currency',
  'note',
  'rrule',
  'targetAccountId',
] as const

/**
 * The stored template, for a posting that was prepared from an earlier reading of it. Finding the
 * rates takes time, in which the user or another device may have changed what it posts, or when.
 */
export async function requireUnchanged(
  tx: DataHandle,
  template: RecurringTransactionRecord,
  day: CivilDay,
): Promise<RecurringTransactionRecord> {
  const stored = await findVisible(tx, 'recurringTransactions', template.id)
  const unchanged =
    stored &&
    stored.nextDate <= day &&
    POSTED_FIELDS.every((field) => stored[field] === template[field])
  if (!unchanged) throw new TemplateChangedError(template.id)
  return stored
}

/** Records a due occurrence as the user confirmed it, unless it is recorded already. */
export async function confirmRecurringOccurrence(
  templateId: string,
  day: CivilDay,
  input: NewTransaction,
): Promise<{ posted: boolean }> {
  const dueDay = isoDateSchema.parse(day)
  const entry = newTransactionSchema.parse(input)
  return db.transaction().execute(async (tx) => {
    const template = await requireVisibleRow(tx, 'recurringTransactions', templateId)
    requireAuthor(template, 'only the author confirms a recurring occurrence')
    if (entry.type !== template.type) {
      throw new ValidationError(
        `occurrence type ${entry.type} does not match template type ${template.type}`,
      )
    }
    const scope = scopeOfRow(template)
    const recorded = await occurrenceRecorded(tx, templateId, dueDay)
    if (!recorded) {
      const occurrence = { recurringId: templateId, occurrenceDay: dueDay }
      await createTransaction(entry, { tx, scope, ...occurrence })
    }
    await advancePast(tx, template, dueDay)
    return { posted: !recorded }
  })
}

export async function skipRecurringOccurrence(
  templateId: string,
  day: CivilDay,
): Promise<{ skipped: boolean }> {
  const dueDay = isoDateSchema.parse(day)
  return db.transaction().execute(async (tx) => {
    const template = await requireVisibleRow(tx, 'recurringTransactions', templateId)
    requireAuthor(template, 'only the author skips a recurring occurrence')
    if (template.autoPost) {
      throw new ValidationError('an auto-posted recurring occurrence cannot be skipped')
    }
    return { skipped: await advancePast(tx, template, dueDay) }
  })
}

/** For a contribution, whose two halves are recorded apart from its template. */
export async function advanceRecurringCursorPast(
  templateId: string,
  day: CivilDay,
  { tx, byItself = false }: { tx?: DataHandle; byItself?: boolean } = {},
): Promise<{ advanced: boolean }> {
  const dueDay = isoDateSchema.parse(day)
  return inTransaction(tx, async (handle) => {
    const template = await requireVisibleRow(handle, 'recurringTransactions', templateId)
    requireAuthor(template, 'only the author advances a recurring cursor')
    if (template.type !== 'contribution') {
      throw new ValidationError('the cursor is advanced separately only for a contribution')
    }
    return { advanced: await advancePast(handle, template, dueDay, byItself) }
  })
}

function requireAuthor(template: RecurringTransactionRecord, refusal: string): void {
  if (template.userId !== ownerId()) throw new ValidationError(refusal)
}

/** Makes the occurrence after the day the next one; false when the template is there already. */
async function advancePast(
  tx: DataHandle,
  template: RecurringTransactionRecord,
  day: CivilDay,
  byItself = false,
): Promise<boolean> {
  if (template.nextDate > day) return false
  const nextDate = isoDateSchema.parse(nextOccurrence(parseRRule(template.rrule), day))
  const yielding = byItself && { updatedAt: yieldingUpdatedAt(template.updatedAt) }
  await updateRow(tx, 'recurringTransactions', template, { nextDate, ...yielding })
  return true
}
