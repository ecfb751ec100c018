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

/** Tables that only the service writes. */
export const SERVICE_TABLES = ['spaces', 'space_members', 'fx_rates'] as const

/** Tables that the sync stream delivers to a device. */
export const SYNCED_TABLES = [...WRITABLE_TABLES, ...SERVICE_TABLES] as const

export type SyncedTable = (typeof SYNCED_TABLES)[number]
export type WritableTable = (typeof WRITABLE_TABLES)[number]
export type ServiceTable = (typeof SERVICE_TABLES)[number]

const writable: ReadonlySet<string> = new Set(WRITABLE_TABLES)

/** Whether a client may write the table through an upload batch. */
export function isWritableTable(table: string): table is WritableTable {
  return writable.has(table)
}
