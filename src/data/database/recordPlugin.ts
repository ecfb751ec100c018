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

/**
 * Lets queries speak in records: camel-case names, dates, flags and lists. It knows the columns
 * that a built query gives back; rows of handwritten SQL come as SQLite gives them.
 */
export function recordPlugin(): KyselyPlugin {
  const outputs = new WeakMap<object, Output>()
  return {
    transformQuery({ node, queryId }: PluginTransformQueryArgs) {
      const stored = storedForm(node, queryId)
      if (node.kind !== 'RawNode') outputs.set(queryId, outputOf(stored))
      return stored
    },
    async transformResult({ result, queryId }: PluginTransformResultArgs) {
      const output = outputs.get(queryId)
      return output ? { ...result, rows: readRows(result.rows, output) } : result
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
