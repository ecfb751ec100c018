import { localDayOf } from '@/i18n'
import type { TestData } from './fixture'

const BOOKKEEPING = ['user_id', 'created_at', 'updated_at']

/** Reads the upload queue step by step, in words that a test can state. */
export function createUploadLog(data: TestData) {
  const names = new Map<unknown, string>()
  let seen = 0

  const inWords = (value: unknown): unknown => {
    const isMoment = typeof value === 'string' && /^\d{4}-.*T.*Z$/.test(value)
    return names.get(value) ?? (isMoment ? localDayOf(new Date(value)) : value)
  }

  return {
    /** Names a row for what is queued from now on. */
    named<Row extends { id: string }>(name: string, row: Row): Row {
      names.set(row.id, name)
      return row
    },

    /** What was queued since the last call: rows by their names, moments as local days. */
    async queued(): Promise<Record<string, unknown>[]> {
      const entries = (await data.queue()).slice(seen)
      seen += entries.length
      return entries.map(({ op, table, id, data: columns }) => ({
        [op]: table,
        ...(op === 'PATCH' && { row: names.get(id) }),
        ...Object.fromEntries(
          Object.entries(columns)
            .filter(([column]) => !BOOKKEEPING.includes(column))
            .map(([column, value]) => [column, inWords(value)]),
        ),
      }))
    },
  }
}
