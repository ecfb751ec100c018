import { db } from '@/data/database'
import type { DataHandle } from '@/data/schema/records'
import { SCOPED_TABLES, type ScopedTable } from '@/data/schema/tableGroups'
import { TABLES } from '@/data/schema/tables'

/**
 * The space of a row on this device; null for a personal or unknown one. The table's name may come
 * from outside: only those in our own list are ever looked into.
 */
export async function localSpaceOf(
  table: string,
  id: string,
  handle: DataHandle = db,
): Promise<string | null> {
  const known = SCOPED_TABLES.find((name) => TABLES[name].name === table)
  if (!known) return null
  const row = await handle
    .selectFrom<ScopedTable>(known)
    .select('spaceId')
    .where('id', '=', id)
    .executeTakeFirst()
  return row?.spaceId ?? null
}
