import type { ColumnKind } from './columns'
import { TABLES, type TableDefinition, type TableHandle } from './tables'

/** "budgetPeriodId" in records is "budget_period_id" in SQL. */
export const sqlName = remembered((name) =>
  name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`),
)

/** The other way round. */
export const fieldName = remembered((name) =>
  name.replace(/_([a-z])/g, (_, letter: string) => letter.toUpperCase()),
)

const definitions: [string, TableDefinition][] = Object.values(TABLES).map((table) => [
  table.name,
  table,
])
const tablesByName: ReadonlyMap<string, TableDefinition> = new Map(definitions)

const kindsByName: ReadonlyMap<string, ReadonlyMap<string, ColumnKind>> = new Map(
  definitions.map(([name, { columns }]) => [
    name,
    new Map(Object.entries(columns).map(([field, { kind }]) => [sqlName(field), kind])),
  ]),
)

/** A table by its SQL name; undefined for one that is not the app's. */
export const tableNamed = (name: string): TableDefinition | undefined => tablesByName.get(name)

/** How the columns of a table are stored, both by their SQL names. */
export const kindsOf = (table: string): ReadonlyMap<string, ColumnKind> | undefined =>
  kindsByName.get(table)

/** SQL names of all columns that are stored this way, whichever table they are in. */
export const columnsOfKind = (kind: ColumnKind): ReadonlySet<string> =>
  new Set(
    [...kindsByName.values()].flatMap((columns) =>
      [...columns].filter(([, other]) => other === kind).map(([name]) => name),
    ),
  )

/** The fields that every sound row of a table has. */
export function requiredFields(handle: TableHandle): string[] {
  const columns: TableDefinition['columns'] = TABLES[handle].columns
  return Object.keys(columns).filter((field) => columns[field]?.required)
}

function remembered(convert: (name: string) => string): (name: string) => string {
  const known = new Map<string, string>()
  return (name) => {
    let converted = known.get(name)
    if (converted === undefined) {
      converted = convert(name)
      known.set(name, converted)
    }
    return converted
  }
}
