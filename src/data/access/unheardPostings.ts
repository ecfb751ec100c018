import type { CivilDay } from '@/core'
import { MERGE_YIELD_AT } from '../owner/clock'
import type { DataHandle, TransactionRecord } from '../schema/records'
import { yieldingUpdatedAt } from './rules'

/** Notes what a repeat has posted for a day, though it may have been cancelled elsewhere. */
export async function noteUnheard(
  tx: DataHandle,
  { id, createdAt: postedAt }: TransactionRecord,
  day: CivilDay,
): Promise<void> {
  // The service may have refused an earlier posting for the day.
  await tx.replaceInto('unheardPostings').values({ id, day, postedAt }).execute()
}

/**
 * Whoever changes or deletes a repeat on this device has seen what it posted here, which then stays:
 * also on a device that has posted it as well, and takes it for cancelled when it hears of the change.
 */
export async function keepPosted(tx: DataHandle, recurringId: string): Promise<void> {
  const posted = tx.selectFrom('transactions').select('id').where('recurringId', '=', recurringId)
  const unheard = tx.selectFrom('unheardPostings').select('id').where('id', 'in', posted)
  await tx
    .updateTable('transactions')
    .set({ updatedAt: yieldingUpdatedAt(MERGE_YIELD_AT) })
    .where('id', 'in', unheard)
    .where('updatedAt', '=', MERGE_YIELD_AT)
    .execute()
  await tx.deleteFrom('unheardPostings').where('id', 'in', posted).execute()
}
