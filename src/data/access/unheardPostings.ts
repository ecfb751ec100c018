import type { CivilDay } from '@/core'
import type { DataHandle, TransactionRecord } from '../schema/records'

/** Notes what a repeat has posted for a day, though it may have been cancelled elsewhere. */
export async function noteUnheard(
  tx: DataHandle,
  { id, createdAt: postedAt }: TransactionRecord,
  day: CivilDay,
): Promise<void> {
  // The service may have refused an earlier posting for the day.
  await tx.replaceInto('unheardPostings').values({ id, day, postedAt }).execute()
}

/** Whoever changes or deletes a repeat on this device has seen what it posted here, which then stays. */
export async function keepPosted(tx: DataHandle, recurringId: string): Promise<void> {
  const posted = tx.selectFrom('transactions').select('id').where('recurringId', '=', recurringId)
  await tx.deleteFrom('unheardPostings').where('id', 'in', posted).execute()
}
