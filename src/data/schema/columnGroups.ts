import { sqlName } from './names'
import type { TABLES, TableHandle } from './tables'

/*
 * A queued change names only the columns that differ, and the service lays it over what others have
 * changed meanwhile. Some columns mean something only together, though: an amount of 20 is not what
 * was meant once another device has made dollars of the euros. Those columns travel together.
 */

type Group<Name = string> = {
  columns: readonly Name[]
  /** Goes along with the others, but also changes without them. */
  along?: readonly Name[]
}

type NameIn<Handle extends TableHandle> = keyof (typeof TABLES)[Handle]['columns'] & string

const GROUPS: { [Handle in TableHandle]?: readonly Group<NameIn<Handle>>[] } = {
  accounts: [
    {
      columns: [
        'currency',
        'initialBalance',
        'initialFxRate',
        'initialBalanceMain',
        'initialMainCurrency',
      ],
    },
  ],
  transactions: [
    {
      columns: [
        'amount',
        'currency',
        'amountMain',
        'mainCurrency',
        'fxRate',
        'transferAmount',
        'transferFxRate',
        'originalAmount',
        'originalCurrency',
        'originalFxRate',
      ],
      // An amount is in its account's currency. To another account of the same currency, though, an
      // entry goes with whatever amount it has by then.
      along: ['accountId', 'transferAccountId'],
    },
  ],
  budgetAllocations: [{ columns: ['kind', 'plannedAmount'] }],
  recurringTransactions: [
    { columns: ['amount', 'currency'] },
    // Whoever confirms or skips a day moves on the next one, and means nothing by the rule.
    { columns: ['rrule'], along: ['nextDate'] },
  ],
  quickQueries: [{ columns: ['amount', 'currency'] }],
}

/** The same by the SQL names of tables and columns. */
const groupsByTable: ReadonlyMap<string, readonly Group[]> = new Map(
  Object.entries(GROUPS).map(([handle, groups]) => [
    sqlName(handle),
    groups.map(({ columns, along = [] }: Group) => ({
      columns: columns.map(sqlName),
      along: along.map(sqlName),
    })),
  ]),
)

const allOf = ({ columns, along = [] }: Group): string[] => [...columns, ...along]

/** The columns of a table that some change may have to take along. */
export const groupedColumns = (table: string): string[] =>
  (groupsByTable.get(table) ?? []).flatMap(allOf)

type Values = Readonly<Record<string, unknown>>

/** A change of a row, and the columns that belong to it as they were `before`. */
export function wholeChange(table: string, changes: Values, before: Values): Values {
  const belonging = (groupsByTable.get(table) ?? [])
    .filter(({ columns }) => columns.some((column) => column in changes))
    .flatMap(allOf)
    .filter((column) => column in before)
  return { ...Object.fromEntries(belonging.map((column) => [column, before[column]])), ...changes }
}
