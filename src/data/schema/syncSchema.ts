import { column, Schema, Table } from '@powersync/common'
import type { ColumnKind } from './columns'
import { sqlName } from './names'
import { TABLES, type TableDefinition } from './tables'

const NUMBERS: ReadonlySet<ColumnKind> = new Set(['integer', 'flag', 'msTime'])

/** The tables as the sync client takes them: it makes them, fills them and watches their writes. */
export const APP_SCHEMA = new Schema(
  Object.fromEntries(Object.values(TABLES).map((table) => [table.name, syncTable(table)])),
)

/** The sync client adds `id` to every table by itself. */
function syncTable({ columns, localOnly }: TableDefinition): Table {
  const { id: _, ...others } = columns
  const types = Object.entries(others).map(([field, { kind }]) => [
    sqlName(field),
    NUMBERS.has(kind) ? column.integer : column.text,
  ])
  return new Table(Object.fromEntries(types), { localOnly })
}
