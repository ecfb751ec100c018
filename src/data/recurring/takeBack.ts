import { type CivilDay, lastOccurrenceOnOrBefore, type RRule } from '@/core'
import { startOfLocalDay } from '@/i18n'
import { updateRow, yieldingUpdatedAt } from '../access/rules'
import { contributionQuery } from '../contributions/pairs'
import { db } from '../database'
import { isIntactTemplate, isIntactTransaction } from '../money/intact'
import { MERGE_YIELD_AT, newUpdatedAt } from '../owner/clock'
import { ownerId } from '../owner/owner'
import type { DataHandle, RecurringTransactionRecord, TransactionRecord } from '../schema/records'
import { readRule } from './presets'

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
      if (isOwn && wasCancelled(repeat, posting.day)) await takeBack(tx, entry)
    }
    await tx.deleteFrom('unheardPostings').where('id', 'in', idsOf(postings)).execute()
  })
}

const idsOf = (rows: readonly { id: string }[]): string[] => rows.map(({ id }) => id)

/**
 * Whether the repeat, as the device knows it by now, had surely lost the day before anybody posted
 * it. In doubt the entry stays: users see a payment too many, but not that one is missing.
 */
function wasCancelled(
  { deletedAt, updatedAt, nextDate, rrule }: RecurringTransactionRecord,
  day: CivilDay,
): boolean {
  // From its beginning on a day is owed, whether or not anybody has posted it by then.
  if ((deletedAt ?? updatedAt) >= startOfLocalDay(day)) return false
  // In another time zone it may have begun earlier: there the repeat has moved past it.
  if (deletedAt) return nextDate <= day
  const rule = readRule(rrule)
  return rule !== null && !isInRhythm(rule, day, nextDate)
}

/** Whether a repeat with this rule and next date has the day, or has had it. */
function isInRhythm(rule: RRule, day: CivilDay, nextDate: CivilDay): boolean {
  const isDay = (anchor: CivilDay, each: CivilDay) =>
    lastOccurrenceOnOrBefore(rule, anchor, each) === each
  return nextDate > day ? isDay(day, day) && isDay(day, nextDate) : isDay(nextDate, day)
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
  // Once the owner has left a shared budget, its half is out of their reach.
  const isWhole = rows.length === (contributionId ? 2 : 1)
  if (!isWhole || !rows.every(isUntouched)) return
  const deletedAt = newUpdatedAt()
  for (const row of rows) {
    // On its way to the service it gives way to a change that this device has yet to hear of.
    const updatedAt = yieldingUpdatedAt(row.updatedAt)
    await updateRow(tx, 'transactions', row, { deletedAt, updatedAt })
  }
}
