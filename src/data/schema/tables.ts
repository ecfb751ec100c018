import {
  type DateFormat,
  DEFAULT_DATE_FORMAT,
  DEFAULT_TIME_FORMAT,
  DEFAULT_WEEK_START,
  type Locale,
  type ServiceTable,
  type TimeFormat,
  type WritableTable,
} from '@/core'
import {
  type Columns,
  day,
  decimal,
  flag,
  indexed,
  initially,
  integer,
  list,
  msTime,
  optional,
  syncTimestamp,
  text,
} from './columns'

/** One table: its SQL name and, under their camel-case names, its columns. */
export interface TableDefinition<Fields extends Columns = Columns> {
  readonly name: string
  /** A local-only table never leaves the device and is never filled by the service. */
  readonly localOnly: boolean
  readonly columns: Fields
}

/** A table that devices write and share; each row bears the id of the user who wrote it. */
function synced<Name extends WritableTable, Fields extends Columns>(name: Name, columns: Fields) {
  return { name, localOnly: false, columns: { id: text(), userId: text(), ...columns } }
}

function fromService<Name extends ServiceTable, Fields extends Columns>(
  name: Name,
  columns: Fields,
) {
  return { name, localOnly: false, columns: { id: text(), ...columns } }
}

function localOnly<Name extends string, Fields extends Columns>(name: Name, columns: Fields) {
  return { name, localOnly: true, columns: { id: text(), ...columns } }
}

/** A deleted row stays, with `deletedAt` set, so that the service and other devices learn of it. */
const timestamps = {
  createdAt: syncTimestamp(),
  updatedAt: syncTimestamp(),
  deletedAt: optional(syncTimestamp()),
}

/** Without a `spaceId` the row is its writer's alone, else it belongs to that space. */
const scoped = { spaceId: optional(text()) }

const userSettings = synced('user_settings', {
  mainCurrency: text(),
  locale: text<Locale>(),
  ...timestamps,
  /** How often the account's personal data has been erased, as far as this device has heard. */
  personalEpoch: initially(integer(), 0),
  // Rows of older accounts hold nothing here, which reads as the default.
  timeFormat: initially(optional(text<TimeFormat>()), DEFAULT_TIME_FORMAT),
  dateFormat: initially(optional(text<DateFormat>()), DEFAULT_DATE_FORMAT),
  weekStart: initially(optional(text<'monday' | 'sunday'>()), DEFAULT_WEEK_START),
})

const spaces = fromService('spaces', {
  ownerUserId: text(),
  name: text(),
  currency: text(),
  ...timestamps,
})

const spaceMembers = fromService('space_members', {
  spaceId: text(),
  userId: text(),
  role: text<'owner' | 'member'>(),
  displayName: text(),
  joinedAt: syncTimestamp(),
  joinedDay: optional(day()),
  /** The member's monthly contribution terms, all written by the service. */
  contributionAmount: optional(integer()),
  contributionCurrency: optional(text()),
  contributionAnsweredAt: optional(syncTimestamp()),
  contributionSeq: initially(integer(), 0),
  revokedAt: optional(syncTimestamp()),
  ...timestamps,
})

const accountGroups = synced('account_groups', {
  ...scoped,
  name: text(),
  sortOrder: initially(integer(), 0),
  ...timestamps,
})

const accounts = synced('accounts', {
  ...scoped,
  groupId: text(),
  name: text(),
  type: text<'cash' | 'card' | 'bank' | 'savings' | 'other'>(),
  currency: text(),
  initialBalance: initially(integer(), 0),
  /** The opening balance in the main currency of that time: all three set or all three empty. */
  initialFxRate: optional(decimal()),
  initialBalanceMain: optional(integer()),
  initialMainCurrency: optional(text()),
  archived: initially(flag(), false),
  sortOrder: initially(integer(), 0),
  ...timestamps,
})

const categories = synced('categories', {
  ...scoped,
  parentId: optional(text()),
  name: text(),
  type: text<'income' | 'expense'>(),
  icon: text(),
  color: text(),
  description: optional(text()),
  sortOrder: initially(integer(), 0),
  archived: initially(flag(), false),
  ...timestamps,
})

const transactions = synced('transactions', {
  ...scoped,
  type: text<'income' | 'expense' | 'transfer'>(),
  amount: integer(),
  currency: text(),
  amountMain: integer(),
  mainCurrency: text(),
  /** Units of `mainCurrency` per unit of `currency`. */
  fxRate: decimal(),
  accountId: text(),
  transferAccountId: optional(text()),
  transferAmount: optional(integer()),
  transferFxRate: optional(decimal()),
  /** What was paid, where that was in another currency than the account's. */
  originalAmount: optional(integer()),
  originalCurrency: optional(text()),
  originalFxRate: optional(decimal()),
  categoryId: optional(text()),
  date: indexed(syncTimestamp()),
  note: optional(text()),
  tags: initially(list(), []),
  recurringId: indexed(optional(text())),
  /** Shared by the two halves of a contribution to a space. */
  contributionId: indexed(optional(text())),
  agreementOrigin: optional(text<'sheet' | 'engine'>()),
  ...timestamps,
})

const budgetPeriods = synced('budget_periods', {
  ...scoped,
  periodType: text<'monthly' | 'weekly' | 'custom'>(),
  periodStart: day(),
  periodEnd: day(),
  totalLimit: optional(integer()),
  currency: text(),
  ...timestamps,
})

const budgetAllocations = synced('budget_allocations', {
  ...scoped,
  budgetPeriodId: text(),
  categoryId: text(),
  /** Empty exactly for a discretionary allocation. */
  plannedAmount: optional(integer()),
  kind: text<'fixed' | 'flexible' | 'discretionary'>(),
  carryOver: initially(flag(), true),
  ...timestamps,
})

const recurringTransactions = synced('recurring_transactions', {
  ...scoped,
  type: text<'income' | 'expense' | 'contribution'>(),
  amount: integer(),
  currency: text(),
  accountId: text(),
  categoryId: optional(text()),
  rrule: text(),
  nextDate: day(),
  note: optional(text()),
  autoPost: initially(flag(), false),
  /** The receiving account: set exactly for a contribution. */
  targetAccountId: optional(text()),
  agreementSpaceId: optional(text()),
  ...timestamps,
})

const quickQueries = synced('quick_queries', {
  label: optional(text()),
  amount: integer(),
  currency: text(),
  categoryId: optional(text()),
  sortOrder: initially(integer(), 0),
  ...timestamps,
})

const fxRates = fromService('fx_rates', {
  currency: text(),
  date: day(),
  /** Value of one US dollar in `currency`. */
  perUsd: decimal(),
  source: text<'erapi' | 'yahoo' | 'peg'>(),
})

const fxRateOverrides = synced('fx_rate_overrides', {
  baseCurrency: text(),
  quoteCurrency: text(),
  rate: decimal(),
  ...timestamps,
})

/** Writes that the service refused. */
const syncRejections = localOnly('sync_rejections', {
  occurredAt: msTime(),
  tableName: text(),
  rowId: text(),
  op: text(),
  /** The refused data as JSON, or "null" once it has been redacted. */
  payload: text(),
  code: text(),
  message: text(),
  attempts: initially(integer(), 0),
  lastAttemptAt: optional(msTime()),
  fingerprint: text(),
})

/** The account that this database belongs to: at most one row, "current". */
const localUser = localOnly('local_user', {
  boundUserId: text(),
})

/** Queued writes that moving local rows to an account has made obsolete. */
const migrationSuperseded = localOnly('migration_superseded', {
  tableName: text(),
  rowId: text(),
  /** The last queue position at the time of marking. */
  crudBoundary: integer(),
})

/** What the device knows of erasures of personal data: one row, "current". */
const personalEpochState = localOnly('personal_epoch_state', {
  knownEpoch: integer(),
  scrubbedEpoch: integer(),
  userId: optional(text()),
  /** Whose epoch the service must confirm before uploads go on. */
  pendingUserId: optional(text()),
  /** Entries after this queue position get a new stamp on confirmation. */
  pendingAfter: optional(integer()),
})

/** A transaction moved between scopes: its new id, and the id of the deleted row it replaces. */
const moveLinks = localOnly('move_links', {
  oldId: text(),
})

/** What repeats have posted on this device since it last heard of the others, by transaction. */
const unheardPostings = localOnly('unheard_postings', {
  day: day(),
  /** The transaction's `createdAt`. It turns out another where another device had posted first. */
  postedAt: msTime(),
})

/** Older quotes, fetched on demand. */
const fxRatesCache = localOnly('fx_rates_cache', {
  currency: text(),
  date: day(),
  perUsd: decimal(),
})

/** Every table under the name that queries use; the synced ones first. */
export const TABLES = {
  userSettings,
  accountGroups,
  accounts,
  categories,
  transactions,
  budgetPeriods,
  budgetAllocations,
  recurringTransactions,
  quickQueries,
  spaces,
  spaceMembers,
  fxRates,
  fxRateOverrides,
  syncRejections,
  localUser,
  migrationSuperseded,
  personalEpochState,
  moveLinks,
  unheardPostings,
  fxRatesCache,
} satisfies Record<string, TableDefinition>

/** The name of a table in queries, such as "budgetPeriods". */
export type TableHandle = keyof typeof TABLES
