import {
  type AmountMinor,
  type CivilDay,
  formatMoney,
  type Locale,
  parseMoneyInput,
  type RateResolution,
} from '@/core'
import { sameCurrency } from '@/data/money/mainCurrency'
import { type Credit, resolveTransfer } from '@/data/money/rateInputs'
import {
  approxByRate,
  type CrossDateRatePlan,
  crossDatePlan,
  type MainRatePlan,
  mainRatePlan,
  noticeNeedsAnswer,
} from '@/data/money/ratePlans'
import type { AccountRecord, CategoryRecord } from '@/data/schema/records'
import { localDayOf } from '@/i18n'
import { formatFxRateInput } from '@/ui/fields/rateInput'
import { type CrossPreview, type CrossTerms, crossPreview } from './crossCharge'
import { crossTermsOf } from './crossInput'
import { type CurrencyPair, pairOf, samePair } from './currencyPair'
import { type Entry, type Sides, type Subject, sidesOf } from './entry'
import { type AmountAsk, openAsks } from './questions'
import { basisOfPlan, type RateBasis, rateOfPlan } from './rateBasis'

/** What a form reads of the scope that it writes to. */
export type EntryData = {
  accounts: readonly AccountRecord[]
  categories: readonly CategoryRecord[]
  mainCurrency: string
  locale: Locale
}

/** An automatic rate, and what it was looked up for; null while that goes on. */
export type LookedUp = { pair: CurrencyPair | null; date: Date; rate: RateResolution | null }

export type EntryRates = {
  /** From the account's currency to the main one. */
  main: LookedUp
  /** From the amount's currency to the account's. */
  cross: LookedUp
  /** What the rate was on the day of the saved transaction. */
  crossAtRecord: LookedUp
}

/** Nothing is known of other currencies than those that were asked for. */
const rateFor = ({ pair, rate }: LookedUp, wanted: CurrencyPair | null): RateResolution | null =>
  samePair(pair, wanted) ? rate : null

/** A rate that the transaction can't be saved without. */
type MissingRate = CurrencyPair & {
  /** It leads into the account's currency, so that the account's amount would do as well. */
  cross: boolean
  /** The saved transaction's own rate would do. */
  canKeep: boolean
}

/** All that an entry comes to: the form draws it and saves it. */
export type Reading = Sides & {
  subject: Subject
  entry: Entry
  day: CivilDay
  /** Null while the typed text is no amount. */
  amount: AmountMinor | null
  /** The categories to choose from, and the one that was chosen. */
  categories: readonly CategoryRecord[]
  category: CategoryRecord | undefined
  crossTerms: CrossTerms | null
  crossPreview: CrossPreview | null
  /** The rate from the amount's currency to the account's is still being looked up. */
  crossPending: boolean
  crossDate: CrossDateRatePlan
  asks: readonly AmountAsk[]
  mainPlan: MainRatePlan
  /** What the plan's rate leads into: a saved transaction keeps the main currency of its time. */
  pricedIn: string
  /** The user has yet to accept a changed rate. */
  noticeOpen: boolean
  rateLine: { basis: RateBasis; amount: string } | null
  missingRate: MissingRate | null
  /** What a transfer will credit; null while its amount or an account is missing. */
  credit: Credit | null
  /** The same to be shown, where it is in another currency. */
  credited: string | null
}

export function readEntry(
  entry: Entry,
  subject: Subject,
  data: EntryData,
  rates: EntryRates,
): Reading {
  const { locale, mainCurrency } = data
  const sides = sidesOf(entry, data.accounts)
  const { account, currency, cross } = sides
  const day = localDayOf(entry.date)
  const typed = currency ? parseMoneyInput(entry.amount, currency) : null
  const amount = typed?.ok ? typed.minor : null
  const categories = data.categories.filter(({ type }) => type === entry.type)
  const categoryId = entry.type === 'transfer' ? null : entry.categoryIds[entry.type]

  const auto = rateFor(rates.cross, cross)
  const crossDate = datePlanOf(entry, cross, day, amount, auto, rates.crossAtRecord)
  const crossTerms = crossTermsOf(entry.cross, cross, auto, crossDate)
  const preview = crossPreview(amount, cross, crossTerms, locale)
  const asks = openAsks(entry, sides, auto, locale)

  const row = subject.kind === 'edit' ? subject.row : null
  const mainPlan = mainRatePlan({
    from: account?.currency,
    to: mainCurrency,
    day,
    auto: rateFor(rates.main, pairOf(account?.currency, mainCurrency)),
    saved: row && {
      from: row.currency,
      to: row.mainCurrency,
      day: localDayOf(row.date),
      rate: row.fxRate,
    },
    keepRecord: entry.keepMainRate,
    untouched: isUntouched(subject, sides, amount, crossTerms),
  })
  const pricedIn = mainPlan.kind === 'record' && row ? row.mainCurrency : mainCurrency
  const credit = creditOf(entry, subject, sides, amount, locale)

  return {
    ...sides,
    subject,
    entry,
    day,
    amount,
    categories,
    category: categories.find(({ id }) => id === categoryId),
    crossTerms,
    crossPreview: preview,
    crossPending:
      cross !== null && !crossTerms && !auto && asks.every(({ kind }) => kind !== 'cross'),
    crossDate,
    asks,
    mainPlan,
    pricedIn,
    noticeOpen: noticeNeedsAnswer(mainPlan, account?.currency, mainCurrency, entry.acceptedNotice),
    rateLine: cross
      ? crossLine(crossTerms, preview)
      : mainLine(amount, account?.currency, pricedIn, mainPlan, locale),
    missingRate: missingRateOf(cross, crossTerms, auto, mainPlan),
    credit,
    credited:
      sides.transfer && credit?.ok
        ? formatMoney(credit.transferAmount, sides.transfer.to, { locale })
        : null,
  }
}

/** Whether the saved pricing of another currency outlives a change of date. */
function datePlanOf(
  { cross: input, keepCrossRate }: Entry,
  pair: CurrencyPair | null,
  day: CivilDay,
  amount: AmountMinor | null,
  auto: RateResolution | null,
  atRecord: LookedUp,
): CrossDateRatePlan {
  const record = input.by === 'record' ? input.record : null
  return crossDatePlan({
    saved: record && {
      ...record.pair,
      day: record.day,
      rate: record.original.fxRate,
      opAmount: record.original.amount,
      debited: record.debited,
    },
    from: pair?.from,
    to: pair?.to,
    day,
    opAmount: amount,
    autoAtSaved: rateFor(atRecord, record?.pair ?? null),
    autoNow: auto,
    keep: keepCrossRate,
  })
}

/** Whether the edited transaction takes the same from the same account as before. */
function isUntouched(
  subject: Subject,
  { account, currency, cross }: Sides,
  amount: AmountMinor | null,
  terms: CrossTerms | null,
): boolean {
  if (subject.kind !== 'edit' || !currency) return false
  const { row } = subject
  if (account?.id !== row.accountId || !sameCurrency(account.currency, row.currency)) return false
  if (!cross) return amount === row.amount
  return terms?.by === 'record' && amount === terms.record.original.amount
}

const crossLine = (terms: CrossTerms | null, preview: CrossPreview | null) =>
  terms?.by === 'rate' && preview ? { basis: terms.basis, amount: preview.debited } : null

/** The amount in the main currency; nothing where the account is in that currency. */
function mainLine(
  amount: AmountMinor | null,
  currency: string | undefined,
  mainCurrency: string,
  plan: MainRatePlan,
  locale: Locale,
): Reading['rateLine'] {
  const basis = basisOfPlan(plan)
  const rate = rateOfPlan(plan)
  if (!currency || !basis || !rate || sameCurrency(currency, mainCurrency)) return null
  const converted = approxByRate(amount, currency, mainCurrency, rate)
  return converted === null
    ? null
    : { basis, amount: formatMoney(converted, mainCurrency, { locale }) }
}

function missingRateOf(
  cross: CurrencyPair | null,
  terms: CrossTerms | null,
  auto: RateResolution | null,
  plan: MainRatePlan,
): MissingRate | null {
  if (cross && !terms && auto?.kind === 'missing') return { ...cross, cross: true, canKeep: false }
  if (plan.kind !== 'missing') return null
  return { from: plan.from, to: plan.to, cross: false, canKeep: plan.canKeep }
}

/** What the destination of a transfer receives; the saved amount while nothing about it changes. */
function creditOf(
  { type, transferRate }: Entry,
  subject: Subject,
  { account, destination }: Sides,
  amount: AmountMinor | null,
  locale: Locale,
): Credit | null {
  if (type !== 'transfer' || !account || !destination || amount === null) return null
  const transfer = {
    amount,
    sourceCurrency: account.currency,
    destinationCurrency: destination.currency,
  }
  const row = subject.kind === 'edit' ? subject.row : null
  const rate = row?.transferFxRate ?? null
  if (!row || rate === null || formatFxRateInput(rate, locale) !== transferRate) {
    return resolveTransfer({ ...transfer, rateInput: transferRate })
  }
  const sameAccounts = row.accountId === account.id && row.transferAccountId === destination.id
  const stored =
    sameAccounts && sameCurrency(row.currency, account.currency) && row.transferAmount
      ? { amount: row.amount, transferAmount: row.transferAmount }
      : undefined
  // The text shows the rate shortened; it goes back in full.
  return resolveTransfer({ ...transfer, rateInput: rate, verbatim: true, stored })
}
