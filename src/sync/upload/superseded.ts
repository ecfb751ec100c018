import { db } from '@/data/database'
import type { DataHandle } from '@/data/schema/records'
import { lastQueuedId } from './uploadQueue'

/*
 * When local data moves into an account, some rows are created anew under other ids. What was
 * queued for the old rows up to that moment, their deletion included, must never reach the service.
 */

/** Rows whose queued writes are void, up to a position in the queue. */
export type SupersededSet = { boundary: number; keys: ReadonlySet<string> }

export type SupersededStore = {
  read(): Promise<SupersededSet | null>
  clear(): Promise<void>
}

export const NO_SUPERSEDED: SupersededStore = { read: async () => null, clear: async () => {} }

export const supersededKey = (table: string, id: string): string => `${table}/${id}`

/** Marks rows, given by SQL table name, whose writes queued so far are void. */
export async function writeSuperseded(
  tx: DataHandle,
  rows: readonly { table: string; id: string }[],
): Promise<void> {
  if (rows.length === 0) return
  const crudBoundary = await lastQueuedId(tx)
  for (const { table, id } of rows) {
    const mark = { id: supersededKey(table, id), tableName: table, rowId: id, crudBoundary }
    await tx.insertInto('migrationSuperseded').values(mark).execute()
  }
}

export async function readSuperseded(): Promise<SupersededSet | null> {
  const marks = await db.selectFrom('migrationSuperseded').select(['id', 'crudBoundary']).execute()
  if (marks.length === 0) return null
  return {
    boundary: marks.reduce((highest, mark) => Math.max(highest, mark.crudBoundary), 0),
    keys: new Set(marks.map(({ id }) => id)),
  }
}

export async function clearSuperseded(): Promise<void> {
  await db.deleteFrom('migrationSuperseded').execute()
}

/** A queued write; `clientId` is its position in the queue. */
type Entry = { clientId?: number; table: string; id: string }

/**
 * Parts the void entries of a batch (`cut`) from those to send. `late` ones came after the marks:
 * nobody should write to such a row any more, but what was written is sent.
 */
export function splitSuperseded<T extends Entry>(
  entries: readonly T[],
  set: SupersededSet | null,
): { send: T[]; cut: T[]; late: T[] } {
  const send: T[] = []
  const cut: T[] = []
  const late: T[] = []
  for (const entry of entries) {
    const isMarked = set?.keys.has(supersededKey(entry.table, entry.id)) ?? false
    if (set && isMarked && !isBeyond(entry, set)) cut.push(entry)
    else {
      send.push(entry)
      if (isMarked) late.push(entry)
    }
  }
  return { send, cut, late }
}

/** Whether the queue, which begins with this entry, holds nothing more from before the marks. */
export const supersededDone = (first: Entry | undefined, set: SupersededSet): boolean =>
  first === undefined || (first.clientId !== undefined && isBeyond(first, set))

const isBeyond = ({ clientId }: Entry, { boundary }: SupersededSet): boolean =>
  clientId === undefined || clientId > boundary
