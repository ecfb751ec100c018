import {
  type AmountMinor,
  amountByRate,
  type CivilDay,
  formatMoney,
  isOriginalConsistent,
  type Locale,
  parseMoneyInput,
  type RateString,
  resolveCrossAmount,
  type TransactionOriginal,
  transactionOriginalOf,
} from '@/core'
import type { TransactionRecord } from '@/data/schema/records'
import { localDayOf } from '@/i18n'
import { type CurrencyPair, pairOf } from './currencyPair'
import type { RateBasis } from './rateBasis'

/*
 * A transaction is booked in its account's currency. Paid or received in another one, it keeps that
 * amount as its original, and this tells what the account is charged.
 */

/** How a saved transaction in another currency than its account's was priced. */
export type CrossRecord = {
  pair: CurrencyPair
  original: TransactionOriginal
  /** What it took from the account, or brought to it. */
  debited: AmountMinor
  day: CivilDay
}

/** Null for a plain transaction, and for one whose original no longer agrees with its amount. */
export function crossRecordOf(row: TransactionRecord): CrossRecord | null {
  const original = transactionOriginalOf(row)
  if (original === null || original === 'partial' || !isOriginalConsistent(row)) return null
  const pair = pairOf(original.currency, row.currency)
  return pair && { pair, original, debited: row.amount, day: localDayOf(row.date) }
}

/** Whether a saved transaction has an original that can't be trusted any more. */
export const isOriginalStale = (row: TransactionRecord): boolean =>
  transactionOriginalOf(row) !== null && crossRecordOf(row) === null

/** What the account's amount follows from. */
export type CrossTerms =
  | { by: 'record'; record: CrossRecord }
  | { by: 'rate'; rate: string; basis: RateBasis }
  | { by: 'debited'; amount: string }

type CrossAmount =
  | {
      ok: true
      debited: AmountMinor
      original: TransactionOriginal
      /** A new amount is charged at the saved rate. */
      rescaled: boolean
    }
  | { ok: false; reason: 'too_small' | 'bad_debited' | 'bad_rate' }

export function resolveCross(
  amount: AmountMinor,
  pair: CurrencyPair,
  terms: CrossTerms | null,
): CrossAmount {
  if (terms === null) return refused('bad_rate')
  if (terms.by === 'record') return atRecordRate(amount, terms.record)
  if (terms.by === 'rate') return charged(amount, pair, { rate: terms.rate })
  const typed = parseMoneyInput(terms.amount, pair.to)
  return typed.ok ? charged(amount, pair, { debitedMinor: typed.minor }) : refused('bad_debited')
}

function atRecordRate(amount: AmountMinor, { pair, original, debited }: CrossRecord): CrossAmount {
  if (amount === original.amount) return { ok: true, debited, original, rescaled: false }
  try {
    const repriced = amountByRate(amount, pair.from, pair.to, original.fxRate)
    if (repriced <= 0) return refused('too_small')
    return { ok: true, debited: repriced, original: { ...original, amount }, rescaled: true }
  } catch {
    // Beyond what an amount can hold.
    return refused('bad_rate')
  }
}

function charged(
  amount: AmountMinor,
  { from, to }: CurrencyPair,
  basis: { rate: string } | { debitedMinor: AmountMinor },
): CrossAmount {
  try {
    const charge = resolveCrossAmount(amount, from, to, basis)
    if (!charge.ok) return charge
    const original = { amount, currency: from, fxRate: charge.fxRateAudit }
    return { ok: true, debited: charge.amount, original, rescaled: false }
  } catch {
    // Beyond what an amount can hold.
    return refused('bad_rate')
  }
}

const refused = (reason: 'too_small' | 'bad_debited' | 'bad_rate'): CrossAmount => ({
  ok: false,
  reason,
})

export type CrossPreview = { debited: string; rate: RateString; rescaled: boolean }

/** What the account will be charged, as the user types; null while that can't be told. */
export function crossPreview(
  amount: AmountMinor | null,
  pair: CurrencyPair | null,
  terms: CrossTerms | null,
  locale: Locale,
): CrossPreview | null {
  if (!amount || !pair) return null
  const charge = resolveCross(amount, pair, terms)
  if (!charge.ok) return null
  const { debited, original, rescaled } = charge
  return { debited: formatMoney(debited, pair.to, { locale }), rate: original.fxRate, rescaled }
}
