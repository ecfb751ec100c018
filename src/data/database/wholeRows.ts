import {
  ColumnNode,
  JoinNode,
  type OperationNode,
  RawNode,
  ReferenceNode,
  SelectAllNode,
  SelectionNode,
  SelectQueryNode,
  TableNode,
  type UnknownRow,
} from 'kysely'
import { sqlName, tableNamed } from '../schema/names'
import type { TableDefinition } from '../schema/tables'
import { READ_VALUE, valueInJson } from '../schema/values'

// The sync client keeps each row as one JSON text, and its tables are views that search that text
// anew for every column. Whole rows come in less than half the time as that text, to be read here.

type WholeRowsQuery = {
  query: SelectQueryNode
  /** Makes records of what the query gives back. */
  read(rows: readonly UnknownRow[]): UnknownRow[]
}

/** Another way to ask for all columns of one table; null for any other query. */
export function wholeRowsQuery(query: OperationNode): WholeRowsQuery | null {
  const table = SelectQueryNode.is(query) && tableReadWhole(query)
  if (!table) return null
  const { name, localOnly } = table
  const stored = `${localOnly ? 'ps_data_local' : 'ps_data'}__${name}`
  const text = `(select id as stored_id, data as stored_text from ${stored}) on stored_id = ${name}.id`
  return {
    query: {
      ...query,
      selections: ['id', 'stored_text'].map((column) =>
        SelectionNode.create(ReferenceNode.create(ColumnNode.create(column))),
      ),
      joins: [JoinNode.create('InnerJoin', RawNode.createWithSql(text))],
    },
    read: (rows) => readRows(rows, table),
  }
}

function tableReadWhole(query: SelectQueryNode): TableDefinition | undefined {
  const { from, selections = [], joins, groupBy, frontModifiers, setOperations } = query
  const [selected] = selections
  const [source] = from?.froms ?? []
  const isPlain =
    selections.length === 1 && from?.froms.length === 1 && !joins && !groupBy && !frontModifiers
  if (!isPlain || setOperations || !selected || !SelectAllNode.is(selected.selection)) {
    return undefined
  }
  return source && TableNode.is(source) ? tableNamed(source.table.identifier.name) : undefined
}

function readRows(rows: readonly UnknownRow[], table: TableDefinition): UnknownRow[] {
  const fields = Object.entries(table.columns).map(([field, { kind }]) => ({
    field,
    column: sqlName(field),
    kind,
    read: READ_VALUE[kind],
  }))
  // Objects take over the fields of another faster than they grow their own.
  const empty = Object.fromEntries(Object.keys(table.columns).map((field) => [field, null]))
  return rows.map(({ id, stored_text }) => {
    const stored: UnknownRow = JSON.parse(String(stored_text))
    const record: UnknownRow = { ...empty, id }
    for (const { field, column, kind, read } of fields) {
      const value = stored[column]
      if (value === null || value === undefined) continue
      const typed = valueInJson(value, kind)
      record[field] = read ? read(typed) : typed
    }
    return record
  })
}
