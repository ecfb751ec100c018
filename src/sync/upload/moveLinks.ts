import { db } from '@/data/database'
import type { DataHandle } from '@/data/schema/records'
import { TABLES } from '@/data/schema/tables'

/*
 * A transaction that moved between scopes has a new row and a deleted old one. Their link lasts
 * until both are uploaded.
 */

/** From the new id of each moved transaction to its old one. */
export type MoveLinks = ReadonlyMap<string, string>

export type MoveLinkStore = {
  read(): Promise<MoveLinks>
  clear(newIds: string[]): Promise<void>
}

export const NO_MOVE_LINKS: MoveLinkStore = {
  read: async () => new Map(),
  clear: async () => {},
}

export async function readMoveLinks(handle: DataHandle = db): Promise<MoveLinks> {
  const links = await handle.selectFrom('moveLinks').selectAll().execute()
  return new Map(links.map(({ id, oldId }) => [id, oldId]))
}

export async function clearMoveLinks(newIds: string[]): Promise<void> {
  if (newIds.length === 0) return
  await db.deleteFrom('moveLinks').where('id', 'in', newIds).execute()
}

/** One half of a move: the new row or the deleted old one, and the id of the other half. */
export type MoveMark = { role: 'new' | 'old'; pair: string }

type QueuedEntry = { op: string; table: string; id: string; transactionId?: number }

/** Finds the halves of moves among queued entries, for the service to apply both or neither. */
export function moveMarks<Entry extends QueuedEntry>(
  entries: readonly Entry[],
  links: MoveLinks,
): Map<Entry, MoveMark> {
  const marks = new Map<Entry, MoveMark>()
  if (links.size === 0) return marks
  for (const put of entries) {
    const oldId = is(put, 'PUT') ? links.get(put.id) : undefined
    if (oldId === undefined) continue
    marks.set(put, { role: 'new', pair: oldId })
    const deletion = entries.find(
      (entry) =>
        is(entry, 'PATCH') &&
        entry.id === oldId &&
        put.transactionId !== undefined &&
        entry.transactionId === put.transactionId,
    )
    if (deletion) marks.set(deletion, { role: 'old', pair: put.id })
  }
  return marks
}

const is = (entry: QueuedEntry, op: string): boolean =>
  entry.table === TABLES.transactions.name && entry.op.toUpperCase() === op
