import { createHash, randomUUID } from 'node:crypto'
import {
  deterministicIdInput,
  formatDeterministicUuid,
  type IdParts,
  SYNCED_TABLES,
  type SyncedTable,
} from '@/core'
import { createListeners } from '@/platform/listeners'

export type Value = string | number | null
export type Row = { readonly id: string; readonly [column: string]: Value }

/** One change as the sync stream tells it; `data` is null for a row that is gone. */
export type Operation = {
  readonly id: number
  readonly table: SyncedTable
  readonly rowId: string
  readonly data: string | null
}

export type Rows = ReturnType<typeof createRows>

/** Every synchronised row, and for each group of readers (a "bucket") the history of its rows. */
export function createRows() {
  const tables = new Map<SyncedTable, Map<string, Row>>()
  const buckets = new Map<string, Operation[]>()
  const changed = createListeners()
  let lastOperation = 0
  // A name of this run's own: devices still hold the last run's rates, under the same numbers.
  const rates = `rates:${randomUUID()}`

  function bucketOf(table: SyncedTable, row: Row): string {
    if (table === 'fx_rates') return rates
    if (table === 'spaces') return `space:${row.id}`
    return row.space_id ? `space:${row.space_id}` : `user:${row.user_id}`
  }

  const rowsOf = (table: SyncedTable): Map<string, Row> => entryOf(tables, table, () => new Map())

  function tell(bucket: string, table: SyncedTable, rowId: string, data: string | null): void {
    lastOperation += 1
    entryOf(buckets, bucket, () => []).push({ id: lastOperation, table, rowId, data })
    changed.tell()
  }

  const rows = {
    subscribe: changed.add,
    lastOperation: () => lastOperation,
    operationsOf: (bucket: string): readonly Operation[] => buckets.get(bucket) ?? [],

    get: (table: SyncedTable, id: string): Row | undefined => rowsOf(table).get(id),

    /** The rows of a table whose columns hold these values. */
    find(table: SyncedTable, values: Readonly<Record<string, Value>> = {}): Row[] {
      const wanted = Object.entries(values)
      return [...rowsOf(table).values()].filter((row) =>
        wanted.every(([column, value]) => (row[column] ?? null) === value),
      )
    },

    put(table: SyncedTable, row: Row): void {
      const before = rowsOf(table).get(row.id)
      const bucket = bucketOf(table, row)
      if (before && bucketOf(table, before) !== bucket) rows.remove(table, row.id)
      rowsOf(table).set(row.id, row)
      tell(bucket, table, row.id, JSON.stringify(row))
    },

    patch(table: SyncedTable, row: Row, values: Readonly<Record<string, Value>>): void {
      rows.put(table, { ...row, ...values, updated_at: new Date().toISOString() })
    },

    remove(table: SyncedTable, id: string): void {
      const row = rowsOf(table).get(id)
      if (!row) return
      rowsOf(table).delete(id)
      tell(bucketOf(table, row), table, id, null)
    },

    /** Removes the rows with these values from some tables, or from all. */
    removeAll(
      values: Readonly<Record<string, Value>>,
      from: readonly SyncedTable[] = SYNCED_TABLES,
    ): void {
      for (const table of from) {
        for (const { id } of rows.find(table, values)) rows.remove(table, id)
      }
    },

    /** Their memberships that are neither ended nor deleted. */
    membershipsOf: (userId: string): Row[] =>
      rows.find('space_members', { user_id: userId, revoked_at: null, deleted_at: null }),

    /** The buckets that a user receives. */
    bucketsOf: (userId: string): string[] => [
      rates,
      `user:${userId}`,
      ...rows.membershipsOf(userId).map((member) => `space:${member.space_id}`),
    ],
  }
  return rows
}

/** The id that every device derives for a row from the same texts. */
export const derivedId = (parts: IdParts): string =>
  formatDeterministicUuid(createHash('sha256').update(deterministicIdInput(parts)).digest('hex'))

/** The columns that rows of the service's own making end with. */
export function freshTimestamps(): { created_at: string; updated_at: string; deleted_at: null } {
  const now = new Date().toISOString()
  return { created_at: now, updated_at: now, deleted_at: null }
}

function entryOf<Key, Entry>(map: Map<Key, Entry>, key: Key, make: () => Entry): Entry {
  let entry = map.get(key)
  if (entry === undefined) {
    entry = make()
    map.set(key, entry)
  }
  return entry
}
