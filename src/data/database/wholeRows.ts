import {
  AliasNode,
  IdentifierNode,
  JoinNode,
  type OperationNode,
  ParensNode,
  RawNode,
  SelectAllNode,
  SelectionNode,
  SelectQueryNode,
  TableNode,
  type UnknownRow,
} from 'kysely'
import { sqlName, tableNamed } from '../schema/names'
import type { TableDefinition } from '../schema/tables'
import { READ_VALUE, valueInJson } from '../schema/values'
import type { RowReading } from './recordPlugin'

// The sync client keeps each row as one JSON text, and its tables are views that search that text
// anew for every column. Whole rows come in a fraction of the time as that text, to be read here;
// and all of them in one, since a browser's database hands each value over by itself.

type WholeRowsQuery = { query: SelectQueryNode; reading: RowReading }

/** Another way to ask for all columns of one table; null for any other query. */
export function wholeRowsQuery(query: OperationNode): WholeRowsQuery | null {
  const table = SelectQueryNode.is(query) && tableReadWhole(query)
  if (!table) return null
  const { name, localOnly } = table
  const stored = `${localOnly ? 'ps_data_local' : 'ps_data'}__${name}`
  const text = `(select id as stored_id, data as stored_text from ${stored}) on stored_id = ${name}.id`
  const lines: SelectQueryNode = {
    ...query,
    selections: [select("'[' || json_quote(id) || ',' || stored_text || ']'", 'line')],
    joins: [JoinNode.create('InnerJoin', RawNode.createWithSql(text))],
  }
  const source = AliasNode.create(ParensNode.create(lines), IdentifierNode.create('lines'))
  return {
    query: {
      ...SelectQueryNode.createFrom([source]),
      selections: [select('group_concat(line, char(30))', 'lines')],
    },
    reading: { texts: linesIn, record: recordReader(table) },
  }
}

const select = (sql: string, name: string) =>
  SelectionNode.create(AliasNode.create(RawNode.createWithSql(sql), IdentifierNode.create(name)))

/** JSON has no room for this character, so no line can hold it. */
const SEPARATOR = '\u001e'

const linesIn = ([row]: readonly UnknownRow[]): readonly string[] =>
  typeof row?.lines === 'string' ? row.lines.split(SEPARATOR) : []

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

function recordReader(table: TableDefinition): RowReading['record'] {
  const fields = Object.entries(table.columns).map(([field, { kind }]) => ({
    field,
    column: sqlName(field),
    kind,
    read: READ_VALUE[kind],
  }))
  // Objects take over the fields of another faster than they grow their own.
  const empty = Object.fromEntries(Object.keys(table.columns).map((field) => [field, null]))
  return (line) => {
    const [id, stored]: [string, UnknownRow] = JSON.parse(line)
    const record: UnknownRow = { ...empty, id }
    for (const { field, column, kind, read } of fields) {
      const value = stored[column]
      if (value === null || value === undefined) continue
      const typed = valueInJson(value, kind)
      record[field] = read ? read(typed) : typed
    }
    return record
  }
}
