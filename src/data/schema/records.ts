import type { ColumnType, Insertable, Kysely, Selectable, Updateable } from 'kysely'
import type { Column, Columns } from './columns'
import type { TABLES, TableHandle } from './tables'

type FieldTypes<Fields extends Columns> = {
  [Name in keyof Fields]: Fields[Name] extends Column<infer Value, infer Inserted>
    ? ColumnType<Value, Inserted, Value>
    : never
}

/** All tables as the query builder sees them. */
export type KavroTables = {
  [Handle in TableHandle]: FieldTypes<(typeof TABLES)[Handle]['columns']>
}

/** What a query runs on: `db` itself, or the open transaction. */
export type DataHandle = Kysely<KavroTables>

/**
 * A row as the app reads it. Rows from the service may break these types (a required field that is
 * null, a text that is no date): whoever computes from synced rows keeps the intact ones first.
 */
export type RecordOf<Handle extends TableHandle> = Selectable<KavroTables[Handle]>

/** What an insert takes; fields with an initial value may be left out. */
export type NewRecord<Handle extends TableHandle> = Insertable<KavroTables[Handle]>

/** What an update takes. */
export type RecordPatch<Handle extends TableHandle> = Updateable<KavroTables[Handle]>

export type UserSettingsRecord = RecordOf<'userSettings'>
export type SpaceRecord = RecordOf<'spaces'>
export type SpaceMemberRecord = RecordOf<'spaceMembers'>
export type AccountGroupRecord = RecordOf<'accountGroups'>
export type AccountRecord = RecordOf<'accounts'>
export type CategoryRecord = RecordOf<'categories'>
export type TransactionRecord = RecordOf<'transactions'>
export type BudgetPeriodRecord = RecordOf<'budgetPeriods'>
export type BudgetAllocationRecord = RecordOf<'budgetAllocations'>
export type RecurringTransactionRecord = RecordOf<'recurringTransactions'>
export type QuickQueryRecord = RecordOf<'quickQueries'>
export type FxRateOverrideRecord = RecordOf<'fxRateOverrides'>
export type SyncRejectionRecord = RecordOf<'syncRejections'>
