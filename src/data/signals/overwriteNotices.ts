import { createListeners } from '@/platform/listeners'
import { localOwner } from '../owner/owner'
import { fieldName } from '../schema/names'
import type { TransactionRecord } from '../schema/records'
import { parseSyncTimestamp } from '../schema/timestamps'

/** Up to this many replaced edits are marked one by one; beyond it, a single line counts them. */
const OVERWRITE_SUMMARY_THRESHOLD = 3

const LIFETIME_MS = 86_400_000

/** An edit that the service passed over, since it holds a newer version of the row. */
export type StaleUpload = {
  id: string
  sentUpdatedAt: number
  /** Column values by SQL name, as they were sent. */
  sentData: Record<string, unknown> | null
}

/** What transaction lists show of edits that another device's later edit has replaced. */
export type OverwriteView = { ids: ReadonlySet<string>; count: number; summary: boolean }

const NOTHING: OverwriteView = { ids: new Set(), count: 0, summary: false }

/** Edits whose newer version has not reached this device yet, by transaction. */
const pending = new Map<string, StaleUpload & { notedAt: number }>()
/** When each notice was raised, by transaction. */
const shown = new Map<string, number>()
const listeners = createListeners()

export const subscribeOverwrites = listeners.add

// The next owner hears nothing of the former one's edits.
localOwner.subscribe(() => {
  pending.clear()
  shown.clear()
  listeners.tell()
})

/** The time of a sent `updated_at`, or null when it bears none. */
export function sentUpdatedAtMs(value: unknown): number | null {
  const time = timeOf(value)
  return Number.isNaN(time) ? null : time
}

export function noteStaleUploads(uploads: readonly StaleUpload[], now = Date.now()): void {
  if (uploads.length === 0) return
  for (const upload of uploads) pending.set(upload.id, { ...upload, notedAt: now })
  prune(now)
  listeners.tell()
}

/** Raises notices for rows whose newer version has arrived; tells whether the view has changed. */
export function resolveArrivedRows(rows: readonly TransactionRecord[], now = Date.now()): boolean {
  let changed = prune(now)
  if (pending.size === 0) return changed
  for (const row of rows) {
    const edit = pending.get(row.id)
    if (!edit || !hasArrived(row, edit)) continue
    pending.delete(row.id)
    shown.set(row.id, now)
    changed = true
  }
  return changed
}

export function overwriteView(now = Date.now()): OverwriteView {
  prune(now)
  const count = shown.size
  if (count === 0) return NOTHING
  const summary = count > OVERWRITE_SUMMARY_THRESHOLD
  return { ids: new Set(summary ? [] : shown.keys()), count, summary }
}

/** The user has seen the transaction. */
export function dismissOverwrite(id: string): void {
  pending.delete(id)
  if (shown.delete(id)) listeners.tell()
}

/** The user has changed the transaction again, so what became of the last edit no longer matters. */
export function forgetLocalEdit(id: string): void {
  const wasPending = pending.delete(id)
  const wasShown = shown.delete(id)
  if (wasPending || wasShown) listeners.tell()
}

/** Drops what is a day old; tells whether a shown notice was among it. */
function prune(now: number): boolean {
  for (const [id, { notedAt }] of pending) if (now - notedAt >= LIFETIME_MS) pending.delete(id)
  const before = shown.size
  for (const [id, raisedAt] of shown) if (now - raisedAt >= LIFETIME_MS) shown.delete(id)
  return shown.size < before
}

/** While the row still equals what was sent, the device holds the user's own edit. */
function hasArrived(row: TransactionRecord, { sentUpdatedAt, sentData }: StaleUpload): boolean {
  const updatedAt = timeOf(row.updatedAt)
  if (Number.isNaN(updatedAt)) return false
  return updatedAt !== sentUpdatedAt || !holdsSent(row, sentData ?? {})
}

const NOT_COMPARED = new Set(['id', 'user_id', 'created_at', 'updated_at'])

function holdsSent(row: TransactionRecord, sentData: Record<string, unknown>): boolean {
  const fields = new Map<string, unknown>(Object.entries(row))
  return Object.entries(sentData).every(([column, sent]) => {
    const field = fieldName(column)
    return NOT_COMPARED.has(column) || !fields.has(field) || sameValue(sent, fields.get(field))
  })
}

/** Whether a sent column value and a record's field say the same. */
function sameValue(sent: unknown, field: unknown): boolean {
  if (sent == null || field == null) return sent == null && field == null
  if (field instanceof Date) return timeOf(sent) === field.getTime()
  if (typeof field === 'number') return Number(sent) === field
  if (typeof field === 'boolean') return sent === field || String(sent) === (field ? '1' : '0')
  if (typeof field === 'object') return jsonOf(sent) === JSON.stringify(field)
  return String(sent) === field
}

function timeOf(value: unknown): number {
  if (value instanceof Date) return value.getTime()
  if (typeof value !== 'string' && typeof value !== 'number') return Number.NaN
  return parseSyncTimestamp(value).getTime()
}

/** A list is sent as the text of its JSON. */
function jsonOf(sent: unknown): string | undefined {
  if (typeof sent !== 'string') return JSON.stringify(sent)
  try {
    return JSON.stringify(JSON.parse(sent))
  } catch {
    return JSON.stringify(sent)
  }
}
