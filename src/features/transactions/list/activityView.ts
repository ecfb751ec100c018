import { type AmountMinor, contributionOf, type PeriodSummary, summarizePeriod } from '@/core'
import { filterDays, isFilterActive, type SearchFields, type TxFilter } from './filter'
import { dayTotal, type TransactionDayGroup } from './groups'

/** The transactions of a period as the tab shows them. */
export type ActivityView = {
  days: readonly ActivityDay[]
  /** Of the shown transactions; null without a main currency. */
  summary: PeriodSummary | null
  /** How many passed the filter; null without one. */
  found: number | null
}

/** A day with its total, which only a whole day has. */
type ActivityDay = TransactionDayGroup & { total: AmountMinor | null }

export function activityView(
  period: readonly TransactionDayGroup[],
  filter: TxFilter,
  fieldsOf: SearchFields,
  currency: string | null,
): ActivityView {
  const filtered = isFilterActive(filter)
  const days = filtered ? filterDays(period, filter, fieldsOf) : period
  const shown = days.flatMap(({ transactions }) => transactions)
  return {
    days: days.map((day) => ({
      ...day,
      total: filtered || currency === null ? null : dayTotal(day, currency),
    })),
    summary:
      currency === null
        ? null
        : summarizePeriod(shown, currency, (row) => contributionOf(row) !== null),
    found: filtered ? shown.length : null,
  }
}
