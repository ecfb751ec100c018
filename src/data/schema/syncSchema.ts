import { column, Schema, Table } from '@powersync/common'
import { groupedColumns } from './columnGroups'
import { sqlName } from './names'
import { TABLES, type TableDefinition } from './tables'
import { NUMBERS } from './values'

/** The tables as the sync client takes them: it makes them, fills them and watches their writes. */
export const APP_SCHEMA = new Schema(
  Object.fromEntries(Object.values(TABLES).map((table) => [table.name, syncTable(table)])),
)

/** The sync client adds `id` to every table by itself. */
function syncTable({ name, columns, localOnly }: TableDefinition): Table {
  const { id: _, ...others } = columns
  const types = Object.entries(others).map(([field, { kind }]) => [
    sqlName(field),
    NUMBERS.has(kind) ? column.integer : column.text,
  ])
  const indexes = Object.keys(others)
    .filter((field) => others[field]?.indexed)
    .map((field) => [sqlName(field), [sqlName(field)]])
  const grouped = groupedColumns(name)
  return new Table(Object.fromEntries(types), {
    localOnly,
    indexes: Object.fromEntries(indexes),
    // A queued change then also says what these held before it, and of when that was.
    ...(grouped.length > 0 && { trackPrevious: { columns: [...grouped, 'updated_at'] } }),
  })
}
