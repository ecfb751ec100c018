import { type AmountMinor, type CivilDay, signedAmount } from '@/core'
import { sameCurrency } from '@/data/money/mainCurrency'
import type { TransactionRecord } from '@/data/schema/records'
import { localDayOf } from '@/i18n'

/** The transactions of one local day; `date` is the moment of the latest. */
export type TransactionDayGroup = {
  dayKey: CivilDay
  date: Date
  transactions: readonly TransactionRecord[]
}

/** Cuts a list that runs from the newest to the oldest into its days. */
export function groupByDay(rows: readonly TransactionRecord[]): TransactionDayGroup[] {
  const groups: TransactionDayGroup[] = []
  let day: TransactionRecord[] = []
  let dayKey: CivilDay | null = null
  for (const row of rows) {
    const key = localDayOf(row.date)
    if (key !== dayKey) {
      day = []
      dayKey = key
      groups.push({ dayKey: key, date: row.date, transactions: day })
    }
    day.push(row)
  }
  return groups
}

/**
 * What a day brought or cost. Null when some of it was booked in another main currency, as before
 * a change of it: such amounts don't add up.
 */
export function dayTotal(
  { transactions }: Pick<TransactionDayGroup, 'transactions'>,
  currency: string,
): AmountMinor | null {
  let total = 0
  for (const { type, amountMain, mainCurrency } of transactions) {
    if (type === 'transfer') continue
    if (!sameCurrency(mainCurrency, currency)) return null
    total += signedAmount(amountMain, type)
  }
  return total
}
