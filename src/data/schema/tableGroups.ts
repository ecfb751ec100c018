import { isWritableTable, type WritableTable } from '@/core'
import { TABLES, type TableHandle } from './tables'

type Tables = typeof TABLES

/** Tables that the user's devices write; each row bears its owner's `userId`. */
export type OwnedTable = {
  [Handle in TableHandle]: Tables[Handle]['name'] extends WritableTable ? Handle : never
}[TableHandle]

/** Tables whose rows are personal, or belong to a space and to all of its members. */
export type ScopedTable = {
  [Handle in OwnedTable]: Tables[Handle]['columns'] extends { spaceId: unknown } ? Handle : never
}[OwnedTable]

const isTable = (name: string): name is TableHandle => name in TABLES
const isOwned = (table: TableHandle): table is OwnedTable => isWritableTable(TABLES[table].name)
const isScoped = (table: OwnedTable): table is ScopedTable => 'spaceId' in TABLES[table].columns

export const OWNED_TABLES = Object.keys(TABLES).filter(isTable).filter(isOwned)
export const SCOPED_TABLES = OWNED_TABLES.filter(isScoped)

/**
 * What a row tells of its owner. A "trace" is there only once they have used the app: any such row,
 * even a deleted one, means that they have data of their own. What is "personal" goes when they
 * have their personal data erased.
 */
const ROWS: Record<OwnedTable, { trace: boolean; personal: boolean }> = {
  userSettings: { trace: false, personal: false },
  accountGroups: { trace: false, personal: true },
  accounts: { trace: true, personal: true },
  categories: { trace: false, personal: true },
  transactions: { trace: true, personal: true },
  budgetPeriods: { trace: false, personal: true },
  budgetAllocations: { trace: true, personal: true },
  recurringTransactions: { trace: true, personal: true },
  quickQueries: { trace: true, personal: true },
  fxRateOverrides: { trace: true, personal: false },
}

export const USER_DATA_TABLES = OWNED_TABLES.filter((table) => ROWS[table].trace)

/** SQL names of the tables whose queued personal writes an erasure of personal data removes. */
export const ERASABLE_TABLES: readonly string[] = OWNED_TABLES.filter(
  (table) => ROWS[table].personal,
).map((table) => TABLES[table].name)
