import {
  type AmountMinor,
  amountByRate,
  isOriginalConsistent,
  type TransactionOriginal,
  transactionOriginalOf,
} from '@/core'
import type { TransactionRecord } from '../schema/records'
import { sameCurrency } from './mainCurrency'

/** What was paid or received in another currency than the account's, as a row keeps it. */
type OriginalFields = Pick<
  TransactionRecord,
  'originalAmount' | 'originalCurrency' | 'originalFxRate'
>

export const NO_ORIGINAL: OriginalFields = {
  originalAmount: null,
  originalCurrency: null,
  originalFxRate: null,
}

export function originalColumns(original: TransactionOriginal | null): OriginalFields {
  if (!original) return NO_ORIGINAL
  return {
    originalAmount: original.amount,
    originalCurrency: original.currency,
    originalFxRate: original.fxRate,
  }
}

type StoredRow = OriginalFields & Pick<TransactionRecord, 'type' | 'amount' | 'currency'>

/** An absent `original` leaves it to the other fields, null removes it. */
type Edit = { amount?: AmountMinor; currency?: string; original?: TransactionOriginal | null }

/** The account amount and the original to write; what is absent stays as stored. */
type OriginalEdit =
  | { ok: true; amount?: AmountMinor; columns?: OriginalFields }
  | { ok: false; reason: 'not_allowed' | 'inconsistent' }

/** Keeps the amount of an edited transaction and its original in agreement. */
export function resolveOriginalEdit(row: StoredRow, edit: Edit): OriginalEdit {
  const currency = edit.currency ?? row.currency
  const { original } = edit
  if (original === undefined) {
    const edited = { ...row, amount: edit.amount ?? row.amount, currency }
    const stays = transactionOriginalOf(row) === null || isOriginalConsistent(edited)
    return { ok: true, amount: edit.amount, columns: stays ? undefined : NO_ORIGINAL }
  }
  if (original === null) return { ok: true, amount: edit.amount, columns: NO_ORIGINAL }
  if (row.type === 'transfer') return { ok: false, reason: 'not_allowed' }

  // The stored debit is no measure of a new price: it was rounded, and grown with the amount it would
  // leave the rate.
  const amount =
    edit.amount ??
    (hasNewPrice(row, original, currency)
      ? amountByRate(original.amount, original.currency, currency, original.fxRate)
      : undefined)
  const columns = originalColumns(original)
  return isOriginalConsistent({ ...columns, amount: amount ?? row.amount, currency })
    ? { ok: true, amount, columns }
    : { ok: false, reason: 'inconsistent' }
}

/** Whether another amount was paid than the row tells, in the same currencies. */
function hasNewPrice(row: StoredRow, original: TransactionOriginal, currency: string): boolean {
  const stored = transactionOriginalOf(row)
  if (stored === null || stored === 'partial' || !isOriginalConsistent(row)) return false
  return (
    sameCurrency(stored.currency, original.currency) &&
    sameCurrency(currency, row.currency) &&
    stored.amount !== original.amount
  )
}
