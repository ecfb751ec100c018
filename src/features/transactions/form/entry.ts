import type { CivilDay, Locale } from '@/core'
import { sameCurrency } from '@/data/money/mainCurrency'
import type { RecurringPreset } from '@/data/recurring/presets'
import type {
  AccountRecord,
  RecurringTransactionRecord,
  TransactionRecord,
} from '@/data/schema/records'
import { withDatePart } from '@/i18n'
import { amountKey, changedFields, changedFrom } from '@/shell/leaving/formChanges'
import { formatMinorForInput } from '@/ui/fields/moneyInput'
import { formatFxRateInput } from '@/ui/fields/rateInput'
import { type CrossRecord, crossRecordOf } from './crossCharge'
import type { CrossInput } from './crossInput'
import { type CurrencyPair, pairOf } from './currencyPair'

/** What the form is open for. */
export type Subject =
  | { kind: 'new' }
  /** `cross` is set when the row was paid in another currency than its account's. */
  | { kind: 'edit'; row: TransactionRecord; cross: CrossRecord | null }
  | { kind: 'occurrence'; template: RecurringTransactionRecord; day: CivilDay }

export const editOf = (row: TransactionRecord): Subject => ({
  kind: 'edit',
  row,
  cross: crossRecordOf(row),
})

type EntryType = TransactionRecord['type']

/** What the user has entered so far; nothing is lost by a look at another type, account or scope. */
export type Entry = {
  type: EntryType
  accountId: string | null
  /** The form's own choice; it counts while the user has made none that the scope knows. */
  ownAccountId: string | null
  transferAccountId: string | null
  categoryIds: { expense: string | null; income: string | null }
  amount: string
  /** What the amount was typed in; null follows the account. */
  amountCurrency: string | null
  cross: CrossInput
  transferRate: string
  /** The currencies that the transfer rate was typed for. */
  transferPair: CurrencyPair | null
  note: string
  date: Date
  repeat: RecurringPreset | null
  /** The answers to notices of changed rates. */
  keepMainRate: boolean
  keepCrossRate: boolean
  acceptedNotice: string | null
}

const blankEntry = (now: Date): Entry => ({
  type: 'expense',
  accountId: null,
  ownAccountId: null,
  transferAccountId: null,
  categoryIds: { expense: null, income: null },
  amount: '',
  amountCurrency: null,
  cross: { by: 'automatic' },
  transferRate: '',
  transferPair: null,
  note: '',
  date: now,
  repeat: null,
  keepMainRate: false,
  keepCrossRate: false,
  acceptedNotice: null,
})

/** What the form shows at first. */
export function openEntry(
  subject: Subject,
  accounts: readonly AccountRecord[],
  now: Date,
  locale: Locale,
): Entry {
  const blank = blankEntry(now)
  if (subject.kind === 'new') return blank
  if (subject.kind === 'occurrence') {
    const { type, accountId, categoryId, amount, currency, note } = subject.template
    const kind = type === 'income' ? 'income' : 'expense'
    return {
      ...blank,
      type: kind,
      accountId,
      categoryIds: { ...blank.categoryIds, [kind]: categoryId },
      amount: formatMinorForInput(amount, currency, locale),
      amountCurrency: currency,
      note: note ?? '',
      date: withDatePart(now, subject.day) ?? now,
    }
  }

  const { row, cross } = subject
  const { type, accountId, transferAccountId, transferFxRate, categoryId } = row
  const paid = cross?.original ?? row
  const destination = accounts.find(({ id }) => id === transferAccountId)
  const transferPair = pairOf(row.currency, destination?.currency)
  return {
    ...blank,
    type,
    accountId,
    transferAccountId,
    categoryIds: { ...blank.categoryIds, ...(type !== 'transfer' && { [type]: categoryId }) },
    amount: formatMinorForInput(paid.amount, paid.currency, locale),
    amountCurrency: paid.currency,
    cross: cross ? { by: 'record', record: cross } : { by: 'automatic' },
    // Within one currency the stored rate is 1, which must not price a transfer into another.
    transferRate: transferPair && transferFxRate ? formatFxRateInput(transferFxRate, locale) : '',
    transferPair,
    note: row.note ?? '',
    date: row.date,
  }
}

/**
 * The user's changes, made to the edited transaction as it is by now: another device may have
 * corrected what they have left alone.
 */
export function renewEntry(
  row: TransactionRecord,
  opened: Entry,
  entry: Entry,
  accounts: readonly AccountRecord[],
  locale: Locale,
): { subject: Subject; entry: Entry } {
  const subject = editOf(row)
  const state = openEntry(subject, accounts, entry.date, locale)
  // An amount means nothing without its currency.
  const changes = changedFields(opened, entry, ['amount', 'amountCurrency'])
  return { subject, entry: { ...state, ...changes } }
}

/** The accounts and currencies that an entry is about. */
export type Sides = {
  account: AccountRecord | undefined
  /** Where a transfer goes. */
  destination: AccountRecord | undefined
  /** What the typed amount means. */
  currency: string | null
  /** From the amount's currency to the account's, where they differ. */
  cross: CurrencyPair | null
  /** From the account's currency to the destination's, where they differ. */
  transfer: CurrencyPair | null
}

export function sidesOf(entry: Entry, accounts: readonly AccountRecord[]): Sides {
  const find = (wanted: string | null) => accounts.find(({ id }) => id === wanted)
  const account = find(entry.accountId) ?? find(entry.ownAccountId)
  const accountCurrency = account?.currency.toUpperCase() ?? null
  if (entry.type === 'transfer') {
    const destination = find(entry.transferAccountId)
    const transfer = pairOf(accountCurrency, destination?.currency)
    return { account, destination, currency: accountCurrency, cross: null, transfer }
  }
  const currency = entry.amountCurrency?.toUpperCase() ?? accountCurrency
  const cross = pairOf(currency, accountCurrency)
  return { account, destination: undefined, currency, cross, transfer: null }
}

/** The only account that is in use; null when there are none or several. */
function soleAccountId(accounts: readonly AccountRecord[]): string | null {
  const [first, second] = accounts.filter(({ archived }) => !archived)
  return first && !second ? first.id : null
}

/** What the form may do by itself. */
export type EntryRules = {
  /** It chooses the only account of the scope. */
  picksAccount: boolean
  /** The type that a saved transaction keeps; null while there is a choice. */
  fixedType: EntryType | null
}

/** What follows from a change by the user or of the accounts; the entry itself when nothing does. */
export function settleEntry(
  entry: Entry,
  accounts: readonly AccountRecord[],
  rules: EntryRules,
): Entry {
  const { picksAccount, fixedType } = rules
  if (fixedType && entry.type !== fixedType) {
    return settleEntry({ ...entry, type: fixedType }, accounts, rules)
  }
  const { account } = sidesOf(entry, accounts)
  if (!account) {
    const sole = picksAccount ? soleAccountId(accounts) : null
    return sole === null ? entry : settleEntry({ ...entry, ownAccountId: sole }, accounts, rules)
  }
  const amountCurrency = settledCurrency(entry, account.currency)
  return amountCurrency === entry.amountCurrency ? entry : { ...entry, amountCurrency }
}

/** A typed amount keeps its currency whatever happens; an empty one follows the account. */
function settledCurrency({ type, amount, amountCurrency }: Entry, accountCurrency: string) {
  if (amount.trim() !== '') return amountCurrency ?? accountCurrency
  const follows =
    type === 'transfer' ||
    (amountCurrency !== null && sameCurrency(amountCurrency, accountCurrency))
  return follows ? null : amountCurrency
}

/** Chooses a category of the entry's type. */
export const withCategory = ({ type, categoryIds }: Entry, id: string): Partial<Entry> =>
  type === 'transfer' ? {} : { categoryIds: { ...categoryIds, [type]: id } }

/** Whether leaving would lose something that the user entered. */
export const isEntryChanged = (opened: Entry, entry: Entry): boolean =>
  changedFrom(comparable(opened), comparable(entry))

const comparable = ({ categoryIds, cross, amount, ...entry }: Entry) => ({
  type: entry.type,
  // Choosing what the form had chosen already changes nothing.
  accountId: entry.accountId === entry.ownAccountId ? null : entry.accountId,
  transferAccountId: entry.transferAccountId,
  expenseCategoryId: categoryIds.expense,
  incomeCategoryId: categoryIds.income,
  amount: amountKey(amount),
  amountCurrency: entry.amountCurrency,
  cross: 'text' in cross ? cross.text.trim() : '',
  transferRate: entry.transferRate,
  note: entry.note,
  date: entry.date,
  repeat: entry.repeat,
})
