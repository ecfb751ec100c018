import { sql } from 'kysely'
import { db } from '@/data/database'
import { soundMetadataSql, stampedEpoch } from '@/data/database/metadata'
import type { DataHandle } from '@/data/schema/records'
import { readJson } from '@/platform/readJson'
import type { PreviousValues } from './uploadBatch'

/*
 * The sync client keeps every local write in "ps_crud" until it is uploaded: rising ids, and in
 * `data` the write as JSON.
 */

/** The position of the last queued write; 0 when nothing is queued. */
export async function lastQueuedId(handle: DataHandle = db): Promise<number> {
  const { rows } = await sql<{ id: number | null }>`select max(id) as id from ps_crud`.execute(
    handle,
  )
  return rows[0]?.id ?? 0
}

/** Whether anything queued bears an older personal-data epoch than this. */
export async function isAnyStampedBefore(handle: DataHandle, epoch: number): Promise<boolean> {
  const metadata = sql.raw(soundMetadataSql('data'))
  const { rows } = await sql`
    select id from ps_crud where json_extract(${metadata}, '$.personal_epoch') < ${epoch} limit 1
  `.execute(handle)
  return rows.length > 0
}

/** One write that waits for its upload. */
export type QueuedWrite = {
  queueId: number
  /** "PUT", "PATCH" or "DELETE". */
  op: string
  table: string
  id: string
  /** The written columns by SQL name; none for a deletion. */
  data: Record<string, unknown> | null
  previousValues?: PreviousValues
  /** The personal-data epoch of its moment; null for a write without a sound stamp. */
  epoch: number | null
}

/** All queued writes that can be read, in their order. */
export async function readQueue(handle: DataHandle): Promise<QueuedWrite[]> {
  const { rows } = await sql<{ id: number; data: string }>`
    select id, data from ps_crud order by id`.execute(handle)
  return rows.flatMap(({ id, data }) => parseQueued(id, data) ?? [])
}

export async function removeFromQueue(handle: DataHandle, queueIds: number[]): Promise<void> {
  await sql`
    delete from ps_crud where id in (select value from json_each(${JSON.stringify(queueIds)}))
  `.execute(handle)
}

function parseQueued(queueId: number, text: string): QueuedWrite | null {
  const entry = parseObject(text)
  if (!entry) return null
  const { op, type, id, data, old, metadata } = entry
  if (typeof op !== 'string' || typeof type !== 'string' || typeof id !== 'string') return null
  const columns = isObject(data) ? data : null
  const write = { queueId, op, table: type, id, data: columns, epoch: stampedEpoch(metadata) }
  return isObject(old) ? { ...write, previousValues: old } : write
}

/** The object that a JSON text holds; null for anything else. */
export function parseObject(text: string | null): Record<string, unknown> | null {
  const value = readJson(text)
  return isObject(value) ? value : null
}

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
