import {
  type AmountMinor,
  type CivilDay,
  formatMoney,
  type Locale,
  parseMoneyInput,
  type RateResolution,
  type RateString,
} from '@/core'
import { sameCurrency } from '@/data/money/mainCurrency'
import { transferPreview } from '@/data/money/rateInputs'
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
import { type CurrencyPair, samePair } from './currencyPair'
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

/** The automatic rates on the entry's day; null while one is being looked up. */
type EntryRates = {
  /** From the account's currency to the main one. */
  main: RateResolution | null
  /** The rate of `crossPair`, and what it was on the day of the saved transaction. */
  cross: RateResolution | null
  crossAtRecord: RateResolution | null
  crossPair: CurrencyPair | null
}

/** A rate that the transaction can't be saved without. */
export type MissingRate = CurrencyPair & {
  /** It leads into the account's currency, so that the account's amount would do as well. */
  cross: boolean
  /** The saved transaction's own rate would do. */
  canKeep: boolean
}

/** All that an entry comes to: the form draws it and saves it. */
export type Reading = Sides & {
  entry: Entry
  day: CivilDay
  /** Null while the typed text is no amount. */
  amount: AmountMinor | null
  /** The categories to choose from, and the one that was chosen. */
  categories: readonly CategoryRecord[]
  category: CategoryRecord | undefined
  crossTerms: CrossTerms | null
  crossPreview: CrossPreview | null
  crossDate: CrossDateRatePlan
  asks: readonly AmountAsk[]
  mainPlan: MainRatePlan
  /** What the plan's rate leads into: a saved transaction keeps the main currency of its time. */
  pricedIn: string
  /** The user has yet to accept a changed rate. */
  noticeOpen: boolean
  rateLine: { basis: RateBasis; amount: string } | null
  missingRate: MissingRate | null
  /** What a transfer will credit. */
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

  const auto = samePair(cross, rates.crossPair) ? rates.cross : null
  const crossDate = datePlanOf(entry, cross, day, amount, { ...rates, cross: auto })
  const crossTerms = crossTermsOf(entry.cross, cross, auto, crossDate)
  const preview = crossPreview(amount, cross, crossTerms, locale)

  const row = subject.kind === 'edit' ? subject.row : null
  const mainPlan = mainRatePlan({
    from: account?.currency,
    to: mainCurrency,
    day,
    auto: rates.main,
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

  return {
    ...sides,
    entry,
    day,
    amount,
    categories,
    category: categories.find(({ id }) => id === categoryId),
    crossTerms,
    crossPreview: preview,
    crossDate,
    asks: openAsks(entry, sides, auto, locale),
    mainPlan,
    pricedIn,
    noticeOpen: noticeNeedsAnswer(mainPlan, account?.currency, mainCurrency, entry.acceptedNotice),
    rateLine: cross
      ? crossLine(crossTerms, preview)
      : mainLine(amount, account?.currency, pricedIn, mainPlan, locale),
    missingRate: missingRateOf(cross, crossTerms, auto, mainPlan),
    credited: creditedOf(entry, subject, sides, locale),
  }
}

/** Whether the saved pricing of another currency outlives a change of date. */
function datePlanOf(
  { cross: input, keepCrossRate }: Entry,
  pair: CurrencyPair | null,
  day: CivilDay,
  amount: AmountMinor | null,
  rates: EntryRates,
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
    autoAtSaved: rates.crossAtRecord,
    autoNow: rates.cross,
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

function creditedOf(
  { amount, transferRate }: Entry,
  subject: Subject,
  { account, destination, transfer }: Sides,
  locale: Locale,
): string | null {
  if (!transfer) return null
  const row = subject.kind === 'edit' ? subject.row : null
  const stored =
    row?.transferAmount &&
    row.transferAccountId === destination?.id &&
    row.accountId === account?.id &&
    sameCurrency(row.currency, transfer.from) &&
    storedTransferRate(subject, transferRate, locale) !== null
      ? { amount: row.amount, transferAmount: row.transferAmount }
      : undefined
  return transferPreview({
    amountStr: amount,
    sourceCurrency: transfer.from,
    destinationCurrency: transfer.to,
    rateInput: transferRate,
    locale,
    ...(stored && { stored }),
  })
}

/** The edited transfer's own rate in full, while the text is still the one that stood for it. */
export function storedTransferRate(
  subject: Subject,
  text: string,
  locale: Locale,
): RateString | null {
  const rate = subject.kind === 'edit' ? subject.row.transferFxRate : null
  return rate !== null && formatFxRateInput(rate, locale) === text ? rate : null
}
