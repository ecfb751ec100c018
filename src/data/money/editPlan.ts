import {
  type AmountMinor,
  amountByRate,
  type CivilDay,
  type RateResolution,
  type RateString,
  rescaleDebited,
  type TransactionOriginal,
} from '@/core'
import { sameCurrency } from './mainCurrency'
import { rateOf, sameRate } from './ratePlans'

type SavedEntry = {
  currency: string
  amount: AmountMinor
  original: TransactionOriginal | null
  mainCurrency: string
  fxRate: RateString
  accountId: string
  date: CivilDay
}

type EditedEntry = {
  /** The currency of the typed amount; `currency` is the account's. */
  opCurrency: string
  currency: string
  mainCurrency: string
  amount: AmountMinor
  accountId: string
  date: CivilDay
}

export type EditRateQuestion = {
  saved: SavedEntry
  edited: EditedEntry
  /** Rates from the account's currency to the main one, and from the typed one to the account's. */
  fresh: { main: RateResolution; cross: RateResolution | null }
  keepRecordRate?: boolean
}

/** What the user should hear about an edit that was priced anew. */
export type RateNotice =
  | { kind: 'debited'; before: AmountMinor; after: AmountMinor; currency: string }
  | {
      kind: 'cross-rate' | 'main-rate'
      before: RateString
      after: RateString
      date: CivilDay | null
    }

export type EditRatePlan =
  | {
      ok: true
      source: 'unchanged' | 'record' | 'fresh'
      fxRate: RateString
      amount: AmountMinor
      original: TransactionOriginal | null
      notices: RateNotice[]
      canKeepRecordRate: boolean
    }
  | { ok: false; reason: 'missing-rate'; from: string; to: string }

/** Prices an edited record: at its own rates as long as only its amount moved, else anew. */
export function planEdit(question: EditRateQuestion): EditRatePlan {
  const { saved, edited, keepRecordRate } = question
  const operation = saved.original ?? saved
  const canKeepRecordRate =
    sameCurrency(saved.currency, edited.currency) &&
    sameCurrency(operation.currency, edited.opCurrency) &&
    sameCurrency(saved.mainCurrency, edited.mainCurrency)
  const moved = saved.accountId !== edited.accountId || saved.date !== edited.date

  if (!canKeepRecordRate || (moved && !keepRecordRate)) {
    return freshPlan(question, canKeepRecordRate)
  }
  if (!moved && edited.amount === operation.amount) {
    const { fxRate, amount, original } = saved
    return {
      ok: true,
      source: 'unchanged',
      fxRate,
      amount,
      original,
      notices: [],
      canKeepRecordRate,
    }
  }
  return {
    ok: true,
    source: 'record',
    fxRate: saved.fxRate,
    ...atRecordRate(saved, edited),
    canKeepRecordRate,
  }
}

type Priced = {
  amount: AmountMinor
  original: TransactionOriginal | null
  notices: RateNotice[]
}

function atRecordRate(saved: SavedEntry, edited: EditedEntry): Priced {
  if (!saved.original || sameCurrency(edited.opCurrency, edited.currency)) {
    return { amount: edited.amount, original: null, notices: [] }
  }
  const amount = rescaleDebited(saved.amount, saved.original.amount, edited.amount)
  return {
    amount,
    original: { ...saved.original, amount: edited.amount },
    notices: debitedNotices(saved, amount, edited.currency),
  }
}

function freshPlan(question: EditRateQuestion, canKeepRecordRate: boolean): EditRatePlan {
  const { saved, edited, fresh } = question
  const fxRate = rateOf(fresh.main)
  if (fxRate === null) return missingRate(edited.currency, edited.mainCurrency)

  const priced = atFreshRate(question)
  if (!priced) return missingRate(edited.opCurrency, edited.currency)

  const wasConverted = !sameCurrency(saved.currency, saved.mainCurrency)
  const isConverted = !sameCurrency(edited.currency, edited.mainCurrency)
  const mainRateNotices =
    wasConverted && isConverted ? rateNotices('main-rate', saved.fxRate, fxRate, fresh.main) : []
  return {
    ok: true,
    source: 'fresh',
    fxRate,
    amount: priced.amount,
    original: priced.original,
    notices: [...priced.notices, ...mainRateNotices],
    canKeepRecordRate,
  }
}

/** Null when the rate into the account's currency is missing. */
function atFreshRate({ saved, edited, fresh: { cross } }: EditRateQuestion): Priced | null {
  const { opCurrency, currency } = edited
  if (sameCurrency(opCurrency, currency)) {
    return { amount: edited.amount, original: null, notices: [] }
  }
  const fxRate = cross && rateOf(cross)
  if (!fxRate) return null
  const amount = amountByRate(edited.amount, opCurrency, currency, fxRate)
  return {
    amount,
    original: { amount: edited.amount, currency: opCurrency, fxRate },
    notices: saved.original
      ? [
          ...rateNotices('cross-rate', saved.original.fxRate, fxRate, cross),
          ...debitedNotices(saved, amount, currency),
        ]
      : [],
  }
}

function debitedNotices(saved: SavedEntry, after: AmountMinor, currency: string): RateNotice[] {
  if (after === saved.amount) return []
  return [{ kind: 'debited', before: saved.amount, after, currency: currency.toUpperCase() }]
}

function rateNotices(
  kind: 'cross-rate' | 'main-rate',
  before: RateString,
  after: RateString,
  resolution: RateResolution,
): RateNotice[] {
  if (sameRate(before, after)) return []
  return [{ kind, before, after, date: resolution.kind === 'auto' ? resolution.date : null }]
}

const missingRate = (from: string, to: string): EditRatePlan => ({
  ok: false,
  reason: 'missing-rate',
  from: from.toUpperCase(),
  to: to.toUpperCase(),
})
