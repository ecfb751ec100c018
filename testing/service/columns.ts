import type { WritableTable } from '@/core'
import { sqlName, tableNamed } from '@/data/schema/names'
import type { Row, Rows, Value } from './rows'

// What the database of the real service would refuse; the codes are those of PostgreSQL.

/** Why one entry of an upload batch was refused. */
export class UploadRefusal extends Error {
  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message)
  }
}

const NUMERIC: ReadonlySet<string> = new Set(['integer', 'flag', 'msTime'])

/** Columns that name a row of another table. */
export const REFERENCES = {
  user_settings: {},
  account_groups: {},
  accounts: { group_id: 'account_groups' },
  categories: { parent_id: 'categories' },
  transactions: {
    account_id: 'accounts',
    transfer_account_id: 'accounts',
    category_id: 'categories',
    recurring_id: 'recurring_transactions',
  },
  budget_periods: {},
  budget_allocations: { budget_period_id: 'budget_periods', category_id: 'categories' },
  recurring_transactions: {
    account_id: 'accounts',
    target_account_id: 'accounts',
    category_id: 'categories',
  },
  quick_queries: { category_id: 'categories' },
  fx_rate_overrides: {},
} as const satisfies Record<WritableTable, Record<string, WritableTable>>

/** The columns that an entry writes, each checked to hold what its table expects. */
export function checkedColumns(
  rows: Rows,
  table: WritableTable,
  data: Readonly<Record<string, unknown>>,
): Record<string, Value> {
  const columns = columnsOf(table)
  const references: Readonly<Record<string, WritableTable>> = REFERENCES[table]
  const checked: Record<string, Value> = {}
  for (const [name, value] of Object.entries(data)) {
    const column = columns.get(name)
    if (!column) throw new UploadRefusal('validation', `${table} has no column ${name}`)
    if (!isStorable(value, column.numeric)) {
      throw new UploadRefusal('22P02', `${table}.${name} can't hold a ${typeof value}`)
    }
    const target = references[name]
    if (target && value !== null && !rows.get(target, String(value))) {
      throw new UploadRefusal('23503', `${table}.${name} names a missing row`)
    }
    checked[name] = value
  }
  return checked
}

/** Refuses a row that lacks a value it must have. */
export function checkRequired(table: WritableTable, row: Row): void {
  for (const [name, { required }] of columnsOf(table)) {
    if (required && row[name] === null) {
      throw new UploadRefusal('23502', `${table}.${name} is missing`)
    }
  }
}

/** Every column of a table, empty: an upload leaves empty columns out of a new row. */
export const emptyColumns = (table: WritableTable): Record<string, null> =>
  Object.fromEntries([...columnsOf(table).keys()].map((name) => [name, null]))

type Column = { numeric: boolean; required: boolean }
const known = new Map<WritableTable, ReadonlyMap<string, Column>>()

/** The service's tables have the columns that the app's tables have. */
function columnsOf(table: WritableTable): ReadonlyMap<string, Column> {
  const columns =
    known.get(table) ??
    new Map(
      Object.entries(tableNamed(table)?.columns ?? {}).map(([field, { kind, required }]) => [
        sqlName(field),
        { numeric: NUMERIC.has(kind), required },
      ]),
    )
  known.set(table, columns)
  return columns
}

const isStorable = (value: unknown, numeric: boolean): value is Value =>
  value === null || (numeric ? Number.isInteger(value) : typeof value === 'string')
