import type { ColumnType } from 'kysely'

/** How a column's value is stored; `./values` holds the conversion of each kind. */
export type ColumnKind = 'text' | 'integer' | 'flag' | 'msTime' | 'syncTimestamp' | 'list'

/** One column: how it is stored, and the types its field takes when read and when inserted. */
export interface Column<Value, Inserted = Value> {
  readonly kind: ColumnKind
  readonly required: boolean
  /** What an insert stores when it leaves the field out. */
  readonly initial?: Value
  readonly indexed?: boolean
  /** Never set: it only carries the field's types for the query builder. */
  readonly types?: ColumnType<Value, Inserted, Value>
}

export type Columns = Readonly<Record<string, Column<unknown, unknown>>>

/** A text, or one of a few words. */
export const text = <Value extends string = string>(): Column<Value> => required('text')

/** A calendar day, "YYYY-MM-DD". */
export const day = (): Column<string> => required('text')

/** A positive decimal number kept as text, such as an exchange rate. */
export const decimal = (): Column<string> => required('text')

/** A whole number; amounts of money count minor units. */
export const integer = (): Column<number> => required('integer')

export const flag = (): Column<boolean> => required('flag')

/** A moment that never leaves the device, stored in milliseconds. */
export const msTime = (): Column<Date> => required('msTime')

/** A moment shared with the service, stored as ISO-8601 text. */
export const syncTimestamp = (): Column<Date> => required('syncTimestamp')

/** A list of texts, stored as JSON. */
export const list = (): Column<string[]> => required('list')

/** The same column, allowed to be empty. */
export function optional<Value>(
  column: Column<Value>,
): Column<Value | null, Value | null | undefined> {
  return { kind: column.kind, required: false }
}

/** The same column, filled in with `initial` when an insert leaves it out. */
export function initially<Value>(
  column: Column<Value>,
  initial: NoInfer<Value>,
): Column<Value, Value | undefined> {
  return { kind: column.kind, required: column.required, initial }
}

/** The same column, by which the database finds a few rows among very many at once. */
export const indexed = <Value, Inserted>(
  column: Column<Value, Inserted>,
): Column<Value, Inserted> => ({ ...column, indexed: true })

function required<Value>(kind: ColumnKind): Column<Value> {
  return { kind, required: true }
}
