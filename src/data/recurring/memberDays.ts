import {
  addCivilDays,
  type CivilDay,
  lastOccurrenceOnOrBefore,
  nextOccurrence,
  notBeforeJoined,
  type RRule,
} from '@/core'
import { requireUnchanged } from '../access/recurring'
import { updateRow, yieldingUpdatedAt } from '../access/rules'
import { db } from '../database'
import type { DataHandle, RecurringTransactionRecord, SpaceMemberRecord } from '../schema/records'
import { count, type Turn } from './dueOccurrences'

/**
 * Members owe a space nothing for the time before they joined it, or came back: moves the template
 * past those occurrences in one step, and gives the day to go on from.
 */
export async function passOverDaysBeforeJoining(
  turn: Turn,
  rule: RRule,
  start: CivilDay,
  { joinedAt, joinedDay }: SpaceMemberRecord,
): Promise<CivilDay> {
  const { template } = turn
  const firstDay = notBeforeJoined(rule, start, joinedAt, joinedDay)
  if (firstDay <= template.nextDate) return firstDay
  const passedOver = lastOccurrenceOnOrBefore(rule, template.nextDate, addCivilDays(firstDay, -1))
  if (passedOver) {
    await db.transaction().execute(async (tx) => {
      const stored = await requireUnchanged(tx, template, passedOver)
      await moveOn(tx, stored, nextOccurrence(rule, passedOver))
    })
    count(turn, { posted: false, advanced: true })
  }
  return firstDay
}

/** Makes a day the template's next; gives way to what a user has changed elsewhere. */
export async function moveOn(
  tx: DataHandle,
  stored: RecurringTransactionRecord,
  nextDate: CivilDay,
): Promise<void> {
  const updatedAt = yieldingUpdatedAt(stored.updatedAt)
  await updateRow(tx, 'recurringTransactions', stored, { nextDate, updatedAt })
}
