/** Tables that the sync stream delivers to a device; the service alone writes some of them. */
export const SYNCED_TABLES = [
  'user_settings',
  'account_groups',
  'accounts',
  'categories',
  'transactions',
  'budget_periods',
  'budget_allocations',
  'recurring_transactions',
  'quick_queries',
  'spaces',
  'space_members',
  'fx_rates',
  'fx_rate_overrides',
] as const

/** Tables that an upload batch may write. */
export const WRITABLE_TABLES = [
  'user_settings',
  'account_groups',
  'accounts',
  'categories',
  'transactions',
  'budget_periods',
  'budget_allocations',
  'recurring_transactions',
  'quick_queries',
  'fx_rate_overrides',
] as const

export type SyncedTable = (typeof SYNCED_TABLES)[number]
export type WritableTable = (typeof WRITABLE_TABLES)[number]

const writable: ReadonlySet<string> = new Set(WRITABLE_TABLES)

/** Whether a client may write the table through an upload batch. */
export function isWritableTable(table: string): table is WritableTable {
  return writable.has(table)
}
