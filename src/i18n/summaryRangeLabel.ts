import { addCivilDays, type SummaryRange } from '@/core'
import { appNow } from './clock'
import type { DatePrefs } from './datePrefs'
import { formatDate } from './formatDate'
import type { Translate } from './i18n'

/** What a week, month, quarter or year is called. A week names its year unless that is this one. */
export function summaryRangeLabel(
  { kind, start, end }: SummaryRange,
  prefs: DatePrefs,
  t: Translate,
  now: Date = appNow(),
): string {
  const [year = '', month] = start.split('-')
  switch (kind) {
    case 'week': {
      const last = addCivilDays(end, -1)
      const [lastYear] = last.split('-')
      const days = [start, last].map((day) => formatDate(day, 'dayMonthShort', prefs)).join(' - ')
      return Number(lastYear) === now.getFullYear() ? days : `${days} ${lastYear}`
    }
    case 'month':
      return `${formatDate(start, 'month', prefs)} ${year}`
    case 'quarter':
      return t('tx.summary.quarterOf', { quarter: Math.ceil(Number(month) / 3), year })
    case 'year':
      return year
  }
}
