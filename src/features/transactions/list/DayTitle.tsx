import type { AmountMinor } from '@/core'
import { formatDayTitle, localDayOf, useDateFormatPrefs, useToday, useTranslation } from '@/i18n'
import { Money } from '@/ui'
import { DayHeading } from '@/ui/lists/DayList'
import { TableGroupRow } from '@/ui/lists/Table'
import { useWideWeb } from '@/ui/theme/useWideWeb'

/** The heading of a day in a list or a table, with its total where one is known. */
export function DayTitle({
  date,
  total = null,
  currency = null,
  level,
}: {
  /** Any moment of the day. */
  date: Date
  total?: AmountMinor | null
  currency?: string | null
  level?: number
}) {
  const { t } = useTranslation()
  const title = formatDayTitle(date, useToday(), useDateFormatPrefs(), {
    today: (day) => t('tx.dayToday', { date: day }),
    yesterday: (day) => t('tx.dayYesterday', { date: day }),
  })
  const sum = total !== null && currency !== null && (
    <Money amount={total} currency={currency} size="$moneyS" tone="muted" explicitSign />
  )
  return useWideWeb() ? (
    <TableGroupRow testID={`tx-table-day-${localDayOf(date)}`} title={title} total={sum} />
  ) : (
    <DayHeading date={title} total={sum} level={level} />
  )
}
