import {
  type AmountMinor,
  addCivilDays,
  type CivilDay,
  expandOccurrences,
  firstOccurrenceOnOrAfter,
  notBeforeJoined,
  parseRRule,
  type RRule,
  RRuleError,
  reminderStartDay,
} from '@/core'
import { sameCurrency } from '@/data/money/mainCurrency'
import { approxByRate } from '@/data/money/ratePlans'
import type { RateOf } from '@/data/rates/useCurrentRates'
import type { RecurringTransactionRecord } from '@/data/schema/records'

/** What a list needs to know of a template besides the template. */
export type RecurringListRow = {
  template: RecurringTransactionRecord
  title: string
  /** Of the template's account, once that is known. */
  accountCurrency?: string | undefined
  /** A contribution to a space that the user no longer sees. */
  unavailable?: boolean
  /** When the user became a member of the space that a contribution goes to. */
  joinedAt?: Date | null
  joinedDay?: CivilDay | null
}

/** What a reminder waits to have confirmed: its oldest day, and how many follow up to today. */
export type PendingOccurrence = { day: CivilDay; more: number }

type Line = { amount: AmountMinor; currency: string }

export type ShownRow<Row extends RecurringListRow = RecurringListRow> = Row & {
  /** The next day on which it is due, never one that has passed. */
  shownDate: CivilDay
}

export type RecurringGroup<Row extends RecurringListRow = RecurringListRow> = {
  kind: RecurringTransactionRecord['type']
  /** Of the next 30 days, without the `missing` rows that lack a rate; null without a main currency. */
  total: (Line & { missing: number }) | null
  rows: (ShownRow<Row> & {
    pending: PendingOccurrence | null
    /** The amount in the account's currency. */
    approx: Line | null
  })[]
}

const GROUP_ORDER = ['income', 'expense', 'contribution'] as const
const TOTAL_WINDOW_DAYS = 30

// ---- Days ------------------------------------------------------------------------------------

/** An overdue reminder shows under the next day on which it is due again. */
export const nextShownDate = (template: RecurringTransactionRecord, today: CivilDay): CivilDay =>
  byRule(template, template.nextDate, (rule) =>
    firstOccurrenceOnOrAfter(rule, template.nextDate, today),
  )

export function pendingOccurrence(
  { template, joinedAt, joinedDay }: Omit<RecurringListRow, 'title'>,
  today: CivilDay,
): PendingOccurrence | null {
  if (template.autoPost || template.nextDate > today) return null
  return byRule(template, null, (rule) => {
    const start = reminderStartDay(rule, template)
    const day = notBeforeJoined(rule, start, joinedAt, joinedDay)
    return day > today ? null : { day, more: expandOccurrences(rule, day, today).length - 1 }
  })
}

/** How often a template is due in the coming days, today included. */
function occurrencesAhead(template: RecurringTransactionRecord, today: CivilDay): number {
  const lastDay = addCivilDays(today, TOTAL_WINDOW_DAYS - 1)
  return byRule(template, 0, (rule) => {
    const first = firstOccurrenceOnOrAfter(rule, template.nextDate, today)
    return expandOccurrences(rule, first, lastDay).length
  })
}

/** A template whose rule can't be read stays in the list; the pass tells why it doesn't post. */
function byRule<Result>(
  { rrule }: RecurringTransactionRecord,
  unreadable: Result,
  read: (rule: RRule) => Result,
): Result {
  try {
    return read(parseRRule(rrule))
  } catch (error) {
    if (error instanceof RRuleError) return unreadable
    throw error
  }
}

// ---- Lists -----------------------------------------------------------------------------------

/** The next due first. */
export const sortRecurring = <Row extends RecurringListRow>(
  rows: readonly Row[],
  today: CivilDay,
  locale: string,
): ShownRow<Row>[] =>
  rows
    .map((row) => ({ ...row, shownDate: nextShownDate(row.template, today) }))
    .sort(
      (a, b) =>
        compareTexts(a.shownDate, b.shownDate) ||
        a.title.localeCompare(b.title, locale) ||
        compareTexts(a.template.id, b.template.id),
    )

const compareTexts = (a: string, b: string): number => (a < b ? -1 : Number(a > b))

/** Where a template stands: types that only a newer version knows, with the contributions. */
export const groupOf = (type: string): RecurringGroup['kind'] =>
  type === 'income' || type === 'expense' ? type : 'contribution'

/** The colour of a template's amounts. */
export function toneOf(type: string): 'income' | 'expense' | 'transfer' {
  const kind = groupOf(type)
  return kind === 'contribution' ? 'transfer' : kind
}

/** The rows by what they do to the budget, each group with what it will come to. */
export function recurringGroups<Row extends RecurringListRow>({
  rows,
  mainCurrency,
  rateOf,
  today,
  locale,
}: {
  rows: readonly Row[]
  mainCurrency: string | null
  rateOf: RateOf
  today: CivilDay
  locale: string
}): RecurringGroup<Row>[] {
  const sorted = sortRecurring(rows, today, locale).map((row) => ({
    ...row,
    pending: pendingOccurrence(row, today),
    approx: inAccountCurrency(row.template, row.accountCurrency, rateOf),
  }))
  return GROUP_ORDER.map((kind) => {
    const ofKind = sorted.filter(({ template }) => groupOf(template.type) === kind)
    return {
      kind,
      total: mainCurrency === null ? null : groupTotal(ofKind, mainCurrency, rateOf, today),
      rows: ofKind,
    }
  }).filter((group) => group.rows.length > 0)
}

/** What an amount comes to in the currency of its account, where that is another. */
export function inAccountCurrency(
  { amount, currency }: Line,
  accountCurrency: string | undefined,
  rateOf: RateOf,
): Line | null {
  if (!accountCurrency || sameCurrency(accountCurrency, currency)) return null
  const inAccount = converted(amount, currency, accountCurrency, rateOf)
  return inAccount === null ? null : { amount: inAccount, currency: accountCurrency.toUpperCase() }
}

function groupTotal(
  rows: readonly RecurringListRow[],
  currency: string,
  rateOf: RateOf,
  today: CivilDay,
): Line & { missing: number } {
  const total = { amount: 0, currency: currency.toUpperCase(), missing: 0 }
  for (const { template, unavailable } of rows) {
    const times = unavailable ? 0 : occurrencesAhead(template, today)
    if (times === 0) continue
    const share = converted(template.amount * times, template.currency, currency, rateOf)
    if (share !== null && Number.isSafeInteger(total.amount + share)) total.amount += share
    else total.missing += 1
  }
  return total
}

function converted(amount: AmountMinor, from: string, to: string, rateOf: RateOf) {
  if (!Number.isSafeInteger(amount)) return null
  if (sameCurrency(from, to)) return amount
  const rate = rateOf(from, to)
  return rate === null ? null : approxByRate(amount, from, to, rate)
}
