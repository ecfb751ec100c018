import { type AmountMinor, type CivilDay, signedAmount } from '@/core'
import { sameCurrency } from '@/data/money/mainCurrency'
import type { TransactionRecord } from '@/data/schema/records'
import { dayBeginMs, localDayOf } from '@/i18n'

/** The transactions of one local day; `date` is the moment of the latest. */
export type TransactionDayGroup = {
  dayKey: CivilDay
  date: Date
  transactions: readonly TransactionRecord[]
}

/** Cuts a list that runs from the newest to the oldest into its days, and puts those in order. */
export function groupByDay(rows: readonly TransactionRecord[]): TransactionDayGroup[] {
  const groups: (TransactionDayGroup & { transactions: TransactionRecord[] })[] = []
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
  for (const { transactions } of groups) transactions.sort((a, b) => placeMs(b) - placeMs(a))
  return groups
}

/** The newest transactions of such a list, by days. */
export function newestByDay(
  rows: readonly TransactionRecord[],
  count: number,
): TransactionDayGroup[] {
  const last = rows[count - 1]
  const begin = last ? dayBeginMs(last.date) : 0
  // Only a whole day knows which of its transactions come first.
  const end = rows.findIndex(({ date }, index) => index >= count && date.getTime() < begin)
  let left = count
  return groupByDay(end < 0 ? rows : rows.slice(0, end)).map((day) => {
    const transactions = day.transactions.slice(0, left)
    left -= transactions.length
    return { ...day, transactions }
  })
}

/** Who opens the app to enter something may begin before the repeats of the day are posted. */
const HEAD_START_MS = 60_000

/**
 * Where a transaction stands within its day. What the app posts is dated at noon. Posted earlier, it
 * stands where it was posted, or what is entered until noon would be below it.
 */
function placeMs({ date, createdAt, recurringId, contributionId }: TransactionRecord): number {
  const isPosting = recurringId !== null || contributionId !== null
  const isEarly = isPosting && createdAt < date && localDayOf(createdAt) === localDayOf(date)
  return isEarly ? createdAt.getTime() - HEAD_START_MS : date.getTime()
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
