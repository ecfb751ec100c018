import { db } from '@/data/database'
import type { DataHandle } from '@/data/schema/records'
import type { MoveLinks } from '@/data/signals/syncSignals'

// A moved transaction has a new row and a deleted old one. Their link lasts until both are uploaded.

export async function readMoveLinks(handle: DataHandle = db): Promise<MoveLinks> {
  const links = await handle.selectFrom('moveLinks').selectAll().execute()
  return new Map(links.map(({ id, oldId }) => [id, oldId]))
}

export async function clearMoveLinks(newIds: string[]): Promise<void> {
  if (newIds.length === 0) return
  await db.deleteFrom('moveLinks').where('id', 'in', newIds).execute()
}
