import type {
  KyselyPlugin,
  PluginTransformQueryArgs,
  PluginTransformResultArgs,
  UnknownRow,
} from 'kysely'
import { fieldName } from '../schema/names'
import { READ_VALUE } from '../schema/values'
import { type Output, outputOf } from './queryOutput'
import { storedForm } from './storedForm'
import { wholeRowsQuery } from './wholeRows'

type ReadRows = (rows: readonly UnknownRow[]) => UnknownRow[]

/**
 * Lets queries speak in records: camel-case names, dates, flags and lists. It knows the columns
 * that a built query gives back; rows of handwritten SQL come as SQLite gives them.
 */
export function recordPlugin(): KyselyPlugin {
  const readers = new WeakMap<object, ReadRows>()
  return {
    transformQuery({ node, queryId }: PluginTransformQueryArgs) {
      const stored = storedForm(node, queryId)
      const whole = wholeRowsQuery(stored)
      if (whole) {
        readers.set(queryId, whole.read)
        return whole.query
      }
      if (node.kind !== 'RawNode') {
        const output = outputOf(stored)
        readers.set(queryId, (rows) => readRows(rows, output))
      }
      return stored
    },
    async transformResult({ result, queryId }: PluginTransformResultArgs) {
      const read = readers.get(queryId)
      return read ? { ...result, rows: read(result.rows) } : result
    },
  }
}

function readRows(rows: readonly UnknownRow[], output: Output): UnknownRow[] {
  const [first] = rows
  if (!first) return []
  const fields = Object.keys(first).map((column) => {
    const kind = output.get(column)
    return { column, field: fieldName(column), read: kind && READ_VALUE[kind] }
  })
  return rows.map((row) => {
    const record: UnknownRow = {}
    for (const { column, field, read } of fields) {
      const stored = row[column]
      record[field] = read && stored !== null ? read(stored) : stored
    }
    return record
  })
}
