import { readJson } from '@/platform/readJson'
import type { ColumnKind } from './columns'
import { formatSyncTimestamp, parseSyncTimestamp } from './timestamps'

/** Kinds that are stored as whole numbers; all others are texts. */
export const NUMBERS: ReadonlySet<ColumnKind> = new Set(['integer', 'flag', 'msTime'])

/** Turns a stored value into the field of a record. */
type ReadValue = (stored: unknown) => unknown

/** How each kind of column is read; kinds that are stored as they are need nothing. */
export const READ_VALUE: Partial<Record<ColumnKind, ReadValue>> = {
  flag: (stored) => (typeof stored === 'number' ? stored !== 0 : stored),
  msTime: (stored) => (typeof stored === 'number' ? new Date(stored) : stored),
  syncTimestamp: (stored) =>
    typeof stored === 'string' || typeof stored === 'number' ? parseSyncTimestamp(stored) : stored,
  list: readList,
}

/** A column's value out of a row's JSON, in the type that its table would give it. */
export function valueInJson(value: unknown, kind: ColumnKind): unknown {
  if (NUMBERS.has(kind)) return typeof value === 'number' ? Math.trunc(value) : wholeNumberIn(value)
  if (typeof value === 'object') return JSON.stringify(value)
  return typeof value === 'string' ? value : String(value)
}

const wholeNumberIn = (value: unknown): number =>
  value === true ? 1 : Number.parseInt(String(value), 10) || 0

/**
 * Turns a field into what SQLite takes. Whole numbers are left to the driver of the platform.
 * An empty field stays empty: were it to turn into a zero or a date, a broken row would look sound.
 */
export function storedValue(value: unknown, kind?: ColumnKind): unknown {
  if (value instanceof Date) return kind === 'msTime' ? value.getTime() : formatSyncTimestamp(value)
  if (typeof value === 'boolean') return value ? 1 : 0
  if (Array.isArray(value)) return JSON.stringify(value)
  return value
}

/** A list that can't be read is missing, which marks its row as broken. */
function readList(stored: unknown): unknown {
  const list = typeof stored === 'string' ? readJson(stored) : null
  return Array.isArray(list) ? list : null
}
