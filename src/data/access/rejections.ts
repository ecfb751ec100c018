import { db } from '../database'

/** Writes that the service refused, the newest first. */
export const rejectionsQuery = {
  list: () => db.selectFrom('syncRejections').selectAll().orderBy('occurredAt', 'desc'),
}

/** Removes an entry from the list of refused writes; it only ever existed on this device. */
export async function dismissRejection(id: string): Promise<void> {
  await db.deleteFrom('syncRejections').where('id', '=', id).execute()
}
