import { type CrudBatchResult, type CrudEntryDto, MOVE_PAIR, PERSONAL_ERASED } from '@/core'
import { db } from '@/data/database'
import type { DataHandle } from '@/data/schema/records'
import { TABLES } from '@/data/schema/tables'
import { randomUuid } from '@/platform/random'

/*
 * The journal of writes that left the upload queue without reaching the service. It never leaves
 * the device, and holds the same refusal of the same data once.
 */

export type RejectionEntry = {
  occurredAt: Date
  tableName: string
  rowId: string
  /** "put", "patch", "delete", or "move" for a transaction on its way to another scope. */
  op: string
  /** The refused data as JSON. */
  payload: string
  code: string
  message: string
  fingerprint: string
}

type RowData = Record<string, unknown> | null
type RefusedWrite = { table: string; id: string; op: string; data: RowData }
type Refusal = CrudBatchResult['rejected'][number]
type Skip = CrudBatchResult['skipped'][number]

/** A queued write that the service has no form for. */
export type DroppedWrite = RefusedWrite & { reason: string }

/** The payload of a write without data, or whose data may no longer be kept. */
export const REDACTED_PAYLOAD = 'null'

const ERASED_ELSEWHERE = 'личные данные очищены на другом устройстве'

/** How a refused write is put to the user. */
export type RejectionKind = 'created' | 'edited' | 'deleted'

export function kindOf(op: string): RejectionKind {
  const word = op.toLowerCase()
  if (word === 'patch' || word === 'move') return 'edited'
  return word === 'delete' ? 'deleted' : 'created'
}

// ---- From refusals to entries ----------------------------------------------------------------

/**
 * Writes that the service refused one by one. The halves of a refused move make one entry: the
 * transaction stays where it was, under its old id.
 */
export function fromRejected(
  sent: readonly CrudEntryDto[],
  rejected: readonly Refusal[],
  now: Date,
): RejectionEntry[] {
  const failedHalves = new Set(
    rejected.filter(({ code }) => code === MOVE_PAIR).map(({ index }) => sent[index]?.id),
  )
  return rejected.flatMap(({ index, table, id, code, message }) => {
    const entry = sent[index]
    const move = code === MOVE_PAIR ? entry?.move : undefined
    if (!move) {
      const write = { table, id, op: entry?.op ?? 'put', data: entry?.data ?? null }
      return [entryOf(write, code, message, now)]
    }
    if (move.role === 'old' && failedHalves.has(move.pair)) return []
    const [newId, oldId] = move.role === 'new' ? [id, move.pair] : [move.pair, id]
    const data = sent.find((other) => other.id === newId)?.data ?? null
    const write = { table: TABLES.transactions.name, id: oldId, op: 'move', data }
    return [entryOf(write, code, `${message} (new ${newId}, old ${oldId})`, now)]
  })
}

/** A batch that the service refused as a whole. */
export const fromWholeBatch = (
  sent: readonly CrudEntryDto[],
  code: string,
  message: string,
  now: Date,
): RejectionEntry[] => sent.map((entry) => entryOf(entry, code, message, now))

export const fromDropped = (dropped: readonly DroppedWrite[], now: Date): RejectionEntry[] =>
  dropped.map((write) => entryOf(write, 'not_translatable', write.reason, now))

/** Writes that the service passed over for a reason that this app doesn't know. */
export const fromUnknownSkips = (
  sent: readonly CrudEntryDto[],
  skips: readonly Skip[],
  now: Date,
): RejectionEntry[] =>
  skips.map((skip) => {
    const data = sent[skip.index]?.data ?? null
    return entryOf({ ...skip, data }, 'unknown_skip', skip.reason, now)
  })

/** Personal writes from before an erasure, taken off the queue; their content is not kept. */
export const fromEpochPurge = (purged: readonly RefusedWrite[], now: Date): RejectionEntry[] =>
  purged.map((write) => entryOf(write, PERSONAL_ERASED, ERASED_ELSEWHERE, now))

function entryOf(write: RefusedWrite, code: string, message: string, now: Date): RejectionEntry {
  const op = write.op.toLowerCase()
  const payload = code === PERSONAL_ERASED ? REDACTED_PAYLOAD : JSON.stringify(write.data)
  return {
    occurredAt: now,
    tableName: write.table,
    rowId: write.id,
    op,
    payload,
    code,
    message,
    fingerprint: fingerprintOf(write.table, write.id, op, code, payload),
  }
}

const fingerprintOf = (...parts: string[]): string => parts.join('|')

/** The fingerprint of an entry whose content has been removed. */
export const redactedFingerprint = (table: string, id: string, op: string, code: string): string =>
  fingerprintOf(table, id, op.toLowerCase(), code, REDACTED_PAYLOAD)

// ---- Recording -------------------------------------------------------------------------------

/** Adds the entries that the journal doesn't hold yet: all of them or, on a failure, none. */
export async function recordRejections(entries: readonly RejectionEntry[]): Promise<void> {
  if (entries.length === 0) return
  await db.transaction().execute((tx) => recordRejectionsIn(tx, entries))
}

/** The same within the caller's transaction. */
export async function recordRejectionsIn(
  handle: DataHandle,
  entries: readonly RejectionEntry[],
): Promise<void> {
  if (entries.length === 0) return
  const journal = await handle.selectFrom('syncRejections').select('fingerprint').execute()
  const recorded = new Set(journal.map(({ fingerprint }) => fingerprint))
  for (const entry of entries) {
    if (recorded.has(entry.fingerprint)) continue
    recorded.add(entry.fingerprint)
    await handle
      .insertInto('syncRejections')
      .values({ id: randomUuid(), ...entry })
      .execute()
  }
}
