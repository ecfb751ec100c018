import { type AmountMinor, isOriginalConsistent, transactionOriginalOf } from '@/core'
import { sameCurrency } from '@/data/money/mainCurrency'
import type { TransactionRecord } from '@/data/schema/records'

type Line = { amount: AmountMinor; currency: string }

/** The amounts of a row; the type of the transaction gives them their sign. */
type TransactionAmountView = {
  primary: Line
  /** The same in the main currency, or what was debited for an amount in a foreign one. */
  secondary: (Line & { kind: 'main' | 'debited' }) | null
  /** The row keeps an original amount that no longer agrees with what was booked. */
  stale: boolean
}

export function transactionAmountView(tx: TransactionRecord): TransactionAmountView {
  const booked = { amount: tx.amount, currency: tx.currency }
  const original = transactionOriginalOf(tx)
  if (original !== null && original !== 'partial' && isOriginalConsistent(tx)) {
    const { amount, currency } = original
    return {
      primary: { amount, currency },
      secondary: { ...booked, kind: 'debited' },
      stale: false,
    }
  }
  const { amountMain, mainCurrency } = tx
  const converted = !sameCurrency(mainCurrency, tx.currency) && Number.isSafeInteger(amountMain)
  return {
    primary: booked,
    secondary: converted ? { amount: amountMain, currency: mainCurrency, kind: 'main' } : null,
    stale: original !== null,
  }
}
