import { db } from '../database'

/** Removes an entry from the list of refused writes; it only ever existed on this device. */
export async function dismissRejection(id: string): Promise<void> {
  await db.deleteFrom('syncRejections').where('id', '=', id).execute()
}
