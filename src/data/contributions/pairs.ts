import { type SqlBool, sql } from 'kysely'
import { type CivilDay, isoDateSchema, legacyDueThisPeriod } from '@/core'
import { localDayOf } from '@/i18n'
import { randomUuid } from '@/platform/random'
import { NotFoundError, ValidationError } from '../access/errors'
import { advanceRecurringCursorPast, requireUnchanged } from '../access/recurring'
import {
  liveSpaceIds,
  requireVisibleRow,
  scopeOfRow,
  updateRow,
  visiblePredicate,
} from '../access/rules'
import {
  inMainCurrency,
  occurrenceIdParts,
  occurrenceRecorded,
  softDeleteTransaction,
} from '../access/transactions'
import { noteUnheard } from '../access/unheardPostings'
import { db } from '../database'
import type { ContributionInput, ContributionSide } from '../money/occurrenceInputs'
import { deterministicId } from '../owner/ids'
import { ownerId } from '../owner/owner'
import type {
  DataHandle,
  RecordPatch,
  RecurringTransactionRecord,
  TransactionRecord,
} from '../schema/records'
import { TABLES } from '../schema/tables'
import { forgetLocalEdit } from '../signals/overwriteNotices'
import { agreementCheckpoint } from './agreementCheckpoint'
import { createAgreementContribution } from './agreementPairs'
import { insertPair, pairPlaces, requireEqualAmounts } from './newPair'

/*
 * A contribution moves the owner's own money to an account of a space. It is a pair of
 * transactions that share a `contributionId`: an expense that only the owner sees, and an income
 * that all members of the space see. The two are written, changed and deleted together.
 */

export type { ContributionInput } from '../money/occurrenceInputs'

// ---- Creating --------------------------------------------------------------------------------

/** Gives the new contribution's id. */
export async function createContribution(input: ContributionInput): Promise<string> {
  const places = await pairPlaces(input)
  const contributionId = randomUuid()
  const pair = { ...places, contributionId, byItself: false }
  await db.transaction().execute((tx) => insertPair(tx, input, pair))
  return contributionId
}

/**
 * Records what a template owes for a day, unless that is done, and moves the template past it. A
 * pass also gives the template that it has read, and posts nothing if that has changed.
 */
export async function createContributionOccurrence(
  input: ContributionInput,
  recurringId: string,
  day: CivilDay,
  read?: RecurringTransactionRecord,
): Promise<{ posted: boolean; advanced: boolean }> {
  const places = await pairPlaces(input)
  // The same on all devices: each may post the day before it hears of the others. What the user has
  // dated on another day is a contribution of its own, with a counterpart of its own.
  const parts = occurrenceIdParts(recurringId, day, localDayOf(input.date) !== day)
  const idOf = (role: string) => deterministicId([...parts, role])
  const contributionId = await idOf('link')
  const shared = { id: await idOf('shared') }
  const byItself = read !== undefined
  // Both or neither: left on this day, the template would owe it once more.
  return db.transaction().execute(async (tx) => {
    if (read) await requireUnchanged(tx, read, day)
    const recorded = await occurrenceRecorded(tx, recurringId, day)
    if (!recorded) {
      const personal = { recurringId, occurrenceDay: day }
      const pair = { ...places, contributionId, personal, shared, byItself }
      const posted = await insertPair(tx, input, pair)
      if (byItself && !agreementCheckpoint.get()) await noteUnheard(tx, posted, day)
    }
    const moved = await advanceRecurringCursorPast(recurringId, day, { tx, byItself })
    return { posted: !recorded, ...moved }
  })
}

/** Records a due contribution as the user confirmed it, unless it is recorded already. */
export async function confirmRecurringContribution(
  templateId: string,
  day: CivilDay,
  input: ContributionInput,
): Promise<{ posted: boolean }> {
  const dueDay = isoDateSchema.parse(day)
  const template = await requireVisibleRow(db, 'recurringTransactions', templateId)
  if (template.userId !== ownerId()) {
    throw new ValidationError('only the author confirms a recurring occurrence')
  }
  if (template.type !== 'contribution') {
    throw new ValidationError('the template is not a contribution')
  }
  const spaceId = template.agreementSpaceId
  if (spaceId !== null) {
    if (!legacyDueThisPeriod(localDayOf(input.date), dueDay)) {
      throw new ValidationError('an agreement contribution stays in its period')
    }
    const agreed = { templateId, spaceId, day: dueDay, origin: 'engine' } as const
    const { posted } = await createAgreementContribution(input, agreed)
    return { posted }
  }
  const { posted } = await createContributionOccurrence(input, templateId, dueDay)
  return { posted }
}

// ---- Changing --------------------------------------------------------------------------------

/** The amounts can't change while the service doesn't know both halves yet. */
export class ContributionPendingSyncError extends Error {
  override readonly name = 'ContributionPendingSyncError'

  constructor(readonly contributionId: string) {
    super(`contribution ${contributionId} has unsent operations`)
  }
}

type NewAmount = Omit<ContributionSide, 'accountId'>

export const setContributionAmount = (
  contributionId: string,
  amounts: { personal: NewAmount; shared: NewAmount },
): Promise<void> =>
  db.transaction().execute(async (tx) => {
    const { personal, shared } = await requireHalves(tx, contributionId)
    if (amounts.personal.amount <= 0 || amounts.shared.amount <= 0) {
      throw new ValidationError('a contribution amount must be positive')
    }
    requireEqualAmounts(
      { amount: amounts.personal.amount, currency: personal.currency },
      { amount: amounts.shared.amount, currency: shared.currency },
    )
    if (await isQueued(tx, [personal.id, shared.id])) {
      throw new ContributionPendingSyncError(contributionId)
    }
    await changeAmount(tx, personal, amounts.personal)
    await changeAmount(tx, shared, amounts.shared)
  })

export const setContributionNote = (contributionId: string, note: string | null): Promise<void> =>
  db.transaction().execute(async (tx) => {
    const { personal, shared } = await requireHalves(tx, contributionId)
    await changeHalf(tx, personal, { note })
    await changeHalf(tx, shared, { note })
  })

export const deleteContribution = (contributionId: string): Promise<void> =>
  db.transaction().execute(async (tx) => {
    const { personal, shared } = await requireHalves(tx, contributionId)
    for (const { id } of [personal, shared]) await softDeleteTransaction(id, { tx })
  })

/** Both halves of the owner's contribution: neither may change without the other. */
async function requireHalves(tx: DataHandle, contributionId: string) {
  const halves = await contributionQuery(contributionId, ownerId(), tx).execute()
  const personal = halves.find(({ spaceId }) => spaceId === null)
  const shared = halves.find(({ spaceId }) => spaceId !== null)
  if (!personal || !shared || halves.length > 2) {
    throw new NotFoundError(TABLES.transactions.name, contributionId)
  }
  return { personal, shared }
}

async function changeHalf(
  tx: DataHandle,
  half: TransactionRecord,
  patch: RecordPatch<'transactions'>,
): Promise<void> {
  await updateRow(tx, 'transactions', half, patch)
  forgetLocalEdit(half.id)
}

async function changeAmount(
  tx: DataHandle,
  half: TransactionRecord,
  money: NewAmount,
): Promise<void> {
  const { currency } = half
  const main = await inMainCurrency(tx, scopeOfRow(half), { ...money, currency })
  await changeHalf(tx, half, { amount: money.amount, ...main })
}

async function isQueued(tx: DataHandle, transactionIds: string[]): Promise<boolean> {
  const { rows } = await sql`
    select id from ps_crud
    where json_extract(data, '$.type') = ${TABLES.transactions.name}
      and json_extract(data, '$.id') in (${sql.join(transactionIds)})
    limit 1`.execute(tx)
  return rows.length > 0
}

// ---- Reading ---------------------------------------------------------------------------------

/** What the owner sees of a member's contribution: of a partner's, only the space's half. */
export const contributionQuery = (
  contributionId: string,
  userId = ownerId(),
  handle: DataHandle = db,
) =>
  handle
    .selectFrom('transactions')
    .selectAll()
    .where('contributionId', '=', contributionId)
    .where('userId', '=', userId)
    .where('deletedAt', 'is', null)
    .where(visiblePredicate('transactions'))

/** A comparison finds them by their index; "is not null" would go through all transactions. */
const isContribution = sql<SqlBool>`${sql.ref('contributionId')} > ''`

/** The space that each of the owner's contributions went to. */
export const contributionSpacesQuery = () =>
  db
    .selectFrom('transactions')
    .select(['contributionId as pair', 'spaceId'])
    .where(isContribution)
    .where('userId', '=', ownerId())
    .where('spaceId', 'in', liveSpaceIds())
    .where('deletedAt', 'is', null)
    .$narrowType<{ pair: string; spaceId: string }>()

// ---- After a space is gone -------------------------------------------------------------------

/** The service deletes a space's half with the space; the owner's stays, as a plain expense. */
export const isDeletedSpaceContribution = (
  row: Pick<TransactionRecord, 'spaceId' | 'type' | 'contributionId' | 'categoryId'>,
  /** The owner's category for money given to spaces; null while it isn't known. */
  categoryId: string | null,
): boolean =>
  categoryId !== null &&
  row.categoryId === categoryId &&
  row.spaceId === null &&
  row.type === 'expense' &&
  row.contributionId === null
