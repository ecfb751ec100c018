import type { Kv } from '@/platform/kv'
import { ownerNotes } from '@/platform/ownerNotes'
import { SCOPED_TABLES } from '../schema/tableGroups'
import { TABLES } from '../schema/tables'

/** A write that the service passed over, as its row no longer exists there. */
export type MissedWrite = { table: string; id: string; data: Record<string, unknown> | null }

const scopedTables: ReadonlySet<string> = new Set(SCOPED_TABLES.map((table) => TABLES[table].name))
const unsentKey = (spaceId: string): string => `kavro.space-unsent.${spaceId}`

/** Remembers the spaces of missed writes, until each one's closing notice tells of them. */
export async function noteSpaceUnsent(
  writes: readonly MissedWrite[],
  spaceOf: (table: string, id: string) => Promise<string | null>,
  kv: Kv = ownerNotes,
): Promise<void> {
  const spaces = new Set<string>()
  for (const { table, id, data } of writes) {
    if (!scopedTables.has(table)) continue
    const sent = data?.space_id
    const space = typeof sent === 'string' ? sent : await spaceOf(table, id)
    if (space) spaces.add(space)
  }
  for (const space of spaces) await kv.set(unsentKey(space), '1')
}

/** Whether writes to this space were lost; tells so once. */
export async function takeSpaceUnsent(spaceId: string, kv: Kv = ownerNotes): Promise<boolean> {
  if ((await kv.get(unsentKey(spaceId))) === null) return false
  await kv.remove(unsentKey(spaceId))
  return true
}
