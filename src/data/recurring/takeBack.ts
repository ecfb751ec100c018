import { civilDaysUntil, lastOccurrenceOnOrBefore } from '@/core'
import { updateRow, yieldingUpdatedAt } from '../access/rules'
import { contributionQuery } from '../contributions/pairs'
import { db } from '../database'
import { isIntactTemplate, isIntactTransaction } from '../money/intact'
import { MERGE_YIELD_AT, newUpdatedAt } from '../owner/clock'
import { ownerId } from '../owner/owner'
import type {
  DataHandle,
  RecordOf,
  RecurringTransactionRecord,
  TransactionRecord,
} from '../schema/records'
import { readRule } from './presets'

type Posting = RecordOf<'unheardPostings'>

/**
 * Deletes what this device has posted for days that were cancelled elsewhere, now that it has heard
 * of that, and forgets its notes of the rest.
 */
export async function takeBackCancelled(): Promise<void> {
  const postings = await db.selectFrom('unheardPostings').selectAll().execute()
  if (postings.length === 0) return
  await db.transaction().execute(async (tx) => {
    const entries = await tx
      .selectFrom('transactions')
      .selectAll()
      .where('id', 'in', idsOf(postings))
      .where('deletedAt', 'is', null)
      .execute()
    const repeats = await tx
      .selectFrom('recurringTransactions')
      .selectAll()
      .where('id', 'in', [...new Set(entries.flatMap(({ recurringId }) => recurringId ?? []))])
      .execute()
    for (const entry of entries.filter(isUntouched)) {
      const posting = postings.find(({ id }) => id === entry.id)
      const repeat = repeats.find(({ id }) => id === entry.recurringId)
      if (!posting || !repeat || !isIntactTemplate(repeat)) continue
      // Another device may have posted the day before, while it was still owed.
      const isOwn = entry.createdAt.getTime() === posting.postedAt.getTime()
      if (isOwn && wasCancelled(repeat, posting)) await takeBack(tx, entry)
    }
    await tx.deleteFrom('unheardPostings').where('id', 'in', idsOf(postings)).execute()
  })
}

const idsOf = (rows: readonly { id: string }[]): string[] => rows.map(({ id }) => id)

/** Whether the repeat, as the device knows it by now, had lost the day before it was posted. */
function wasCancelled(
  { deletedAt, updatedAt, nextDate, rrule }: RecurringTransactionRecord,
  { day, postedAt, repeatUpdatedAt }: Posting,
): boolean {
  // A repeat that has changed only later still owed the day.
  if ((deletedAt ?? updatedAt) >= postedAt) return false
  if (deletedAt) return true
  if (nextDate > day) {
    // A pass that moves a repeat on makes it a millisecond newer, but a user's change far more.
    const age = updatedAt.getTime() - repeatUpdatedAt.getTime()
    return age > civilDaysUntil(day, nextDate)
  }
  const rule = readRule(rrule)
  return rule !== null && lastOccurrenceOnOrBefore(rule, nextDate, day) !== day
}

/** Whether the row is as a repeat has posted it. */
const isUntouched = (row: TransactionRecord): boolean =>
  isIntactTransaction(row) && row.updatedAt.getTime() === MERGE_YIELD_AT.getTime()

/** Deletes an entry, of a contribution both halves. */
async function takeBack(tx: DataHandle, entry: TransactionRecord): Promise<void> {
  const { contributionId } = entry
  const rows = contributionId
    ? await contributionQuery(contributionId, ownerId(), tx).execute()
    : [entry]
  if (!rows.every(isUntouched)) return
  const deletedAt = newUpdatedAt()
  for (const row of rows) {
    // On its way to the service it gives way to a change that this device has yet to hear of.
    const updatedAt = yieldingUpdatedAt(row.updatedAt)
    await updateRow(tx, 'transactions', row, { deletedAt, updatedAt })
  }
}
