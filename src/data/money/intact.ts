import { isCivilDay, toRateString } from '@/core'
import { requiredFields } from '../schema/names'
import type {
  AccountRecord,
  BudgetAllocationRecord,
  BudgetPeriodRecord,
  FxRateOverrideRecord,
  QuickQueryRecord,
  RecurringTransactionRecord,
  TransactionRecord,
} from '../schema/records'
import type { TableHandle } from '../schema/tables'

// Rows from the service may break the types of their records. Lists and figures are made of the
// intact rows, and the user is told how many were left out.

/**
 * A query whose live rows are all intact: screens get those, and the number of the others. Figures
 * that tell to which days the damaged ones belong ask for all, and use `splitIntact`.
 */
export const intactOnly = <Row, Query extends { execute(): Promise<Row[]> }>(
  query: Query,
  isIntact: (row: Row) => boolean,
): Query & { isIntact(row: never): boolean } => Object.assign(query, { isIntact })

type Split<Row> = { intact: readonly Row[]; broken: readonly Row[] }

/** The intact rows in their order, which is the list itself when no row is damaged. */
export function splitIntact<Row>(
  rows: readonly Row[],
  isIntact: (row: Row) => boolean,
): Split<Row> {
  const broken = rows.filter((row) => !isIntact(row))
  if (broken.length === 0) return { intact: rows, broken }
  const left = new Set(broken)
  return { intact: rows.filter((row) => !left.has(row)), broken }
}

const knownSplits = new WeakMap<readonly TransactionRecord[], Split<TransactionRecord>>()

/** For live rows: all who reckon with the same years of transactions have them tested only once. */
export function splitTransactions(rows: readonly TransactionRecord[]): Split<TransactionRecord> {
  const split = knownSplits.get(rows) ?? splitIntact(rows, isIntactTransaction)
  knownSplits.set(rows, split)
  return split
}

export function isIntactTransaction(row: TransactionRecord): boolean {
  return (
    hasTransactionFields(row) &&
    TRANSACTION_TYPES.has(row.type) &&
    isFilledText(row.currency) &&
    isFilledText(row.mainCurrency) &&
    Number.isFinite(row.amount) &&
    row.amount > 0 &&
    Number.isFinite(row.amountMain) &&
    row.amountMain >= 0 &&
    isMoment(row.date) &&
    (row.type === 'transfer' ? isTransfer(row) : hasNoTransfer(row))
  )
}

export const isIntactAccount = (row: AccountRecord): boolean =>
  hasAccountFields(row) && isFilledText(row.currency) && Number.isFinite(row.initialBalance)

/** For rows that tell only some columns of an account. */
export const hasCurrency = (row: Pick<AccountRecord, 'currency'>): boolean =>
  isFilledText(row.currency)

export const isIntactPeriod = (row: BudgetPeriodRecord): boolean =>
  hasPeriodFields(row) &&
  isFilledText(row.currency) &&
  isCivilDay(row.periodStart) &&
  isCivilDay(row.periodEnd) &&
  row.periodStart <= row.periodEnd

export const isIntactAllocation = (row: BudgetAllocationRecord): boolean =>
  hasAllocationFields(row) &&
  ALLOCATION_KINDS.has(row.kind) &&
  (row.plannedAmount === null || Number.isFinite(row.plannedAmount))

/** Its type may be one that only a newer version knows: lists show such a repeat, too. */
export const isIntactTemplate = (row: RecurringTransactionRecord): boolean =>
  hasTemplateFields(row) &&
  isFilledText(row.currency) &&
  Number.isFinite(row.amount) &&
  isCivilDay(row.nextDate) &&
  isMoment(row.createdAt)

export const isIntactQuickQuery = (row: QuickQueryRecord): boolean =>
  hasQuickQueryFields(row) && isFilledText(row.currency) && Number.isFinite(row.amount)

export const isIntactOverride = (row: FxRateOverrideRecord): boolean =>
  hasOverrideFields(row) &&
  isFilledText(row.baseCurrency) &&
  isFilledText(row.quoteCurrency) &&
  toRateString(row.rate) !== null

// A newer version may know more of each.
const TRANSACTION_TYPES: ReadonlySet<string> = new Set(['income', 'expense', 'transfer'])
const ALLOCATION_KINDS: ReadonlySet<string> = new Set(['fixed', 'flexible', 'discretionary'])

const hasTransactionFields = fieldTest('transactions')
const hasAccountFields = fieldTest('accounts')
const hasPeriodFields = fieldTest('budgetPeriods')
const hasAllocationFields = fieldTest('budgetAllocations')
const hasTemplateFields = fieldTest('recurringTransactions')
const hasQuickQueryFields = fieldTest('quickQueries')
const hasOverrideFields = fieldTest('fxRateOverrides')

/** Tests that no required column of the table is empty. */
function fieldTest(table: TableHandle) {
  const fields = requiredFields(table)
  return (row: Readonly<Record<string, unknown>>): boolean =>
    fields.every((field) => row[field] !== null && row[field] !== undefined)
}

const isTransfer = (row: TransactionRecord): boolean =>
  isFilledText(row.transferAccountId) &&
  isFilledText(row.transferFxRate) &&
  Number.isFinite(row.transferAmount) &&
  row.categoryId === null

const hasNoTransfer = (row: TransactionRecord): boolean =>
  row.transferAccountId === null && row.transferAmount === null && row.transferFxRate === null

const isFilledText = (value: unknown): boolean => typeof value === 'string' && value !== ''

const isMoment = (value: unknown): boolean =>
  value instanceof Date && !Number.isNaN(value.getTime())
