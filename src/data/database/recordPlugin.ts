import type {
  CompiledQuery,
  KyselyPlugin,
  PluginTransformQueryArgs,
  PluginTransformResultArgs,
  UnknownRow,
} from 'kysely'
import { pause } from '@/platform/pause'
import { fieldName } from '../schema/names'
import { READ_VALUE } from '../schema/values'
import { type Output, outputOf } from './queryOutput'
import { storedForm } from './storedForm'
import { wholeRowsQuery } from './wholeRows'

/** How what a query gives back becomes records, in two steps. */
export type RowReading = {
  /** Each row as a text, which is the same as long as the row is. */
  texts(rows: readonly UnknownRow[]): readonly string[]
  record(text: string): UnknownRow
}

/** The reading of each built query, by the id that the query keeps from then on. */
const readings = new WeakMap<object, RowReading>()

/**
 * Lets queries speak in records: camel-case names, dates, flags and lists. It knows the columns
 * that a built query gives back; rows of handwritten SQL come as SQLite gives them.
 */
export const recordPlugin: KyselyPlugin = {
  transformQuery({ node, queryId }: PluginTransformQueryArgs) {
    const stored = storedForm(node, queryId)
    const whole = wholeRowsQuery(stored)
    if (whole) {
      readings.set(queryId, whole.reading)
      return whole.query
    }
    if (node.kind !== 'RawNode') readings.set(queryId, columnReading(outputOf(stored)))
    return stored
  },
  async transformResult({ result, queryId }: PluginTransformResultArgs) {
    const reading = readings.get(queryId)
    if (!reading) return result
    return { ...result, rows: reading.texts(result.rows).map(reading.record) }
  },
}

/** How many rows are read before presses are heard again. */
const ROWS_AT_ONCE = 1000

/**
 * Reads a query's rows time after time: a row that has not changed stays the very same record. One
 * reading has to end before the next begins.
 */
export function repeatedReading({
  queryId,
}: CompiledQuery): (rows: readonly UnknownRow[]) => Promise<readonly unknown[]> {
  const reading = readings.get(queryId)
  let records: ReadonlyMap<string, unknown> = new Map()
  let shown: readonly unknown[] = []
  return async (rows) => {
    if (!reading) return rows
    const read = new Map<string, unknown>()
    const next: unknown[] = []
    for (const text of reading.texts(rows)) {
      const record = read.get(text) ?? records.get(text) ?? reading.record(text)
      read.set(text, record)
      next.push(record)
      if (next.length % ROWS_AT_ONCE === 0) await pause()
    }
    records = read
    const same = next.length === shown.length && next.every((row, index) => row === shown[index])
    if (!same) shown = next
    return shown
  }
}

function columnReading(output: Output): RowReading {
  return {
    texts: (rows) => rows.map((row) => JSON.stringify(row)),
    record(text) {
      const record: UnknownRow = {}
      for (const [column, stored] of Object.entries<unknown>(JSON.parse(text))) {
        const kind = output.get(column)
        const read = kind && READ_VALUE[kind]
        record[fieldName(column)] = read && stored !== null ? read(stored) : stored
      }
      return record
    },
  }
}
