import { z } from 'zod'
import { readJson } from '@/platform/readJson'
import { currentSession } from '@/services'
import { db, powerSync } from '../database'
import type { RecurringTransactionRecord } from '../schema/records'
import { TABLES } from '../schema/tables'

/*
 * A template whose edit has not reached the service may still lose to another device's: what it
 * posted meanwhile would be wrong. So it waits for its upload, unless only the engine changed it.
 */

const TEMPLATES = TABLES.recurringTransactions.name

/** Whether an edit of the template still waits for upload and holds its posting back. */
export async function templateEditQueued(template: RecurringTransactionRecord): Promise<boolean> {
  // Without an account nothing ever leaves the queue.
  if (!(await dataHasAccount())) return false
  const { id, agreementSpaceId } = template
  const entries = await powerSync.getAll<{ data: string }>(
    `SELECT data FROM ps_crud
     WHERE json_extract(data, '$.type') = ? AND json_extract(data, '$.id') = ?`,
    [TEMPLATES, id],
  )
  return queuedEditBlocksPosting(
    entries.map(({ data }) => data),
    { templateId: id, agreement: agreementSpaceId !== null },
  )
}

async function dataHasAccount(): Promise<boolean> {
  if (currentSession.get()) return true
  const claim = await db.selectFrom('localUser').select('id').executeTakeFirst()
  return claim !== undefined
}

const queuedEntrySchema = z.object({
  op: z.string(),
  type: z.string(),
  id: z.string(),
  data: z.record(z.string(), z.unknown()).catch({}),
})

const CURSOR_COLUMNS = ['next_date', 'updated_at']
const AGREEMENT_COLUMNS = [...CURSOR_COLUMNS, 'amount', 'currency']

/** The same for entries of the upload queue, given as JSON. */
export function queuedEditBlocksPosting(
  entries: readonly string[],
  { templateId, agreement }: { templateId: string; agreement: boolean },
): boolean {
  const byEngine = agreement ? AGREEMENT_COLUMNS : CURSOR_COLUMNS
  return entries.some((text) => {
    const entry = queuedEntrySchema.safeParse(readJson(text)).data
    if (!entry) return true
    if (entry.type !== TEMPLATES || entry.id !== templateId) return false
    return (
      entry.op !== 'PATCH' || Object.keys(entry.data).some((column) => !byEngine.includes(column))
    )
  })
}
