import {
  type AmountMinor,
  amountByRate,
  type CivilDay,
  formatDecimal,
  hasAutoRate,
  parseDecimal,
  type RateResolution,
  type RateString,
} from '@/core'
import { sameCurrency } from './mainCurrency'

// ---- Rates -----------------------------------------------------------------------------------

/** Whether two rate texts are the same number, as "1.50" and "1.5" are, or both are absent. */
export function sameRate(a: RateString | null, b: RateString | null): boolean {
  if (a === null || b === null) return a === b
  const [first, second] = [parseDecimal(a), parseDecimal(b)]
  return first && second ? formatDecimal(first) === formatDecimal(second) : a === b
}

/** The converted amount, for display and comparison; null when it can't be given. */
export function approxByRate(
  amount: AmountMinor | null | undefined,
  from: string,
  to: string,
  rate: RateString,
): AmountMinor | null {
  if (!amount || amount < 0) return null
  try {
    return amountByRate(amount, from, to, rate)
  } catch {
    return null
  }
}

export const rateOf = (resolution: RateResolution): RateString | null =>
  resolution.kind === 'missing' ? null : resolution.rate

// ---- Into the main currency ------------------------------------------------------------------

/** The pricing of the record that a form edits; `to` was the main currency of its time. */
export type SavedRate = { from: string; to: string; day: CivilDay; rate: RateString }

export type RateChange = { before: RateString; after: RateString }

/** The rate from the account's currency to the main one that a form will save. */
export type MainRatePlan =
  | { kind: 'none' }
  | { kind: 'pending' }
  | { kind: 'identity'; rate: RateString }
  /** The edited record keeps its own rate. */
  | { kind: 'record'; rate: RateString; canKeep: false }
  | { kind: 'missing'; from: string; to: string; canKeep: boolean }
  | {
      kind: 'auto' | 'custom'
      rate: RateString
      date: CivilDay | null
      erapi: boolean
      notice: RateChange | null
      /** The user may keep the record's rate instead. */
      canKeep: boolean
    }

export type MainRateQuestion = {
  from?: string | null
  to?: string | null
  day: CivilDay
  /** Null while it is being looked up. */
  auto: RateResolution | null
  /** Null for a new entry. */
  saved: SavedRate | null
  /** The user chose to keep the record's rate. */
  keepRecord: boolean
  /** The record's account, currency and amount are as they were. */
  untouched: boolean
}

export function mainRatePlan(question: MainRateQuestion): MainRatePlan {
  const { day, auto, saved, keepRecord, untouched } = question
  const from = question.from?.toUpperCase()
  const to = question.to?.toUpperCase()
  if (!from || !to) return { kind: 'none' }
  if (from === to) return { kind: 'identity', rate: '1' }

  const sameFrom = saved !== null && sameCurrency(saved.from, from)
  const samePair = sameFrom && sameCurrency(saved.to, to)
  if (samePair && (saved.day === day || keepRecord)) return recorded(saved)
  // Even when the main currency has changed since, an untouched record keeps its pricing.
  if (sameFrom && saved.day === day && untouched) return recorded(saved)

  if (!auto) return { kind: 'pending' }
  if (auto.kind === 'identity') return { kind: 'identity', rate: auto.rate }
  if (auto.kind === 'missing') {
    const neverAutomatic = !hasAutoRate(from) || !hasAutoRate(to)
    if (samePair && neverAutomatic) return recorded(saved)
    return { kind: 'missing', from, to, canKeep: samePair }
  }
  const { kind, rate } = auto
  const changed =
    saved !== null && !sameCurrency(saved.from, saved.to) && !sameRate(saved.rate, rate)
  return {
    kind,
    rate,
    date: kind === 'auto' ? auto.date : null,
    erapi: kind === 'auto' && auto.erapi === true,
    notice: changed ? { before: saved.rate, after: rate } : null,
    canKeep: samePair,
  }
}

const recorded = ({ rate }: SavedRate): MainRatePlan => ({ kind: 'record', rate, canKeep: false })

/** Names a change of rate, so that an accepted one isn't asked about again. */
export function noticeKey(
  plan: MainRatePlan,
  from?: string | null,
  to?: string | null,
): string | null {
  if ((plan.kind !== 'auto' && plan.kind !== 'custom') || !plan.notice) return null
  const pair = `${from?.toUpperCase() ?? ''}>${to?.toUpperCase() ?? ''}`
  return `${pair}:${plan.notice.before}>${plan.notice.after}`
}

/** Whether saving must wait until the user has accepted the new rate. */
export function noticeNeedsAnswer(
  plan: MainRatePlan,
  from: string | null | undefined,
  to: string | null | undefined,
  acceptedKey: string | null,
): boolean {
  if ((plan.kind !== 'auto' && plan.kind !== 'custom') || plan.canKeep) return false
  const key = noticeKey(plan, from, to)
  return key !== null && key !== acceptedKey
}

// ---- From the operation's currency into the account's ----------------------------------------

/** A cross-currency record: what was paid, and what that took from the account. */
type SavedCrossRate = SavedRate & { opAmount: AmountMinor; debited: AmountMinor }

/** What a new date does to the pricing of a cross-currency record. */
export type CrossDateRatePlan =
  | { kind: 'record' }
  | { kind: 'pending' }
  | {
      kind: 'auto'
      rate: RateString
      date: CivilDay
      debited: AmountMinor
      notice: (RateChange & { debitedBefore: AmountMinor; debitedAfter: AmountMinor }) | null
    }

type CrossDateQuestion = {
  /** Null for a new entry and for a record in its account's currency. */
  saved: SavedCrossRate | null
  from?: string | null
  to?: string | null
  day: CivilDay
  opAmount: AmountMinor | null
  /** The automatic rates of the record's day and of the chosen one; null while looked up. */
  autoAtSaved: RateResolution | null
  autoNow: RateResolution | null
  /** The user chose to keep the record's pricing. */
  keep: boolean
}

/** Only a record priced at the automatic rate of its day takes that of another day. */
export function crossDatePlan(question: CrossDateQuestion): CrossDateRatePlan {
  const { saved, from, to, day, opAmount, autoAtSaved, autoNow, keep } = question
  if (!saved || !from || !to || sameCurrency(from, to)) return KEEP_RECORD
  if (!sameCurrency(saved.from, from) || !sameCurrency(saved.to, to)) return KEEP_RECORD
  if (saved.day === day || keep || !opAmount || opAmount < 0) return KEEP_RECORD

  if (!autoAtSaved) return { kind: 'pending' }
  if (autoAtSaved.kind !== 'auto') return KEEP_RECORD
  if (approxByRate(saved.opAmount, from, to, autoAtSaved.rate) !== saved.debited) return KEEP_RECORD

  if (!autoNow) return { kind: 'pending' }
  if (autoNow.kind !== 'auto') return KEEP_RECORD
  const { rate, date } = autoNow
  const debited = approxByRate(opAmount, from, to, rate)
  if (!debited) return KEEP_RECORD

  const same = sameRate(saved.rate, rate) && saved.debited === debited
  const change = {
    before: saved.rate,
    after: rate,
    debitedBefore: saved.debited,
    debitedAfter: debited,
  }
  return { kind: 'auto', rate, date, debited, notice: same ? null : change }
}

const KEEP_RECORD: CrossDateRatePlan = { kind: 'record' }
