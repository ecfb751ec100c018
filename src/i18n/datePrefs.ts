import { useMemo } from 'react'
import {
  DEFAULT_DATE_FORMAT,
  DEFAULT_TIME_FORMAT,
  DEFAULT_WEEK_START,
  dateFormatSchema,
  timeFormatSchema,
  weekStartSchema,
} from '@/core'
import { createStore, useStore } from '@/platform/store'
import { type DateLocale, localeOf } from './locale'
import { useLanguage } from './useTranslation'

/** The three columns of the user's settings that say how dates and times look. */
type FormatColumns = {
  timeFormat: '24' | '12'
  dateFormat: 'auto' | 'dmy_dot' | 'dmy_slash' | 'ymd_dash' | 'mdy_slash'
  weekStart: 'monday' | 'sunday'
}

export type WeekStart = FormatColumns['weekStart']

export type DatePrefs = FormatColumns & { locale: DateLocale }

/** The format columns of a settings row; a missing or unknown value takes its default. */
export function formatColumnsOf(
  row: { timeFormat?: unknown; dateFormat?: unknown; weekStart?: unknown } | null | undefined,
): FormatColumns {
  return {
    timeFormat: timeFormatSchema.catch(DEFAULT_TIME_FORMAT).parse(row?.timeFormat),
    dateFormat: dateFormatSchema.catch(DEFAULT_DATE_FORMAT).parse(row?.dateFormat),
    weekStart: weekStartSchema.catch(DEFAULT_WEEK_START).parse(row?.weekStart),
  }
}

/** The preferences of someone who has chosen none. */
export const defaultDatePrefs = (locale: DateLocale): DatePrefs => ({
  locale,
  ...formatColumnsOf(null),
})

/** The user's saved choices, for every screen. */
export const formatColumns = createStore(
  formatColumnsOf(null),
  (a, b) =>
    a.timeFormat === b.timeFormat && a.dateFormat === b.dateFormat && a.weekStart === b.weekStart,
)

/** How this user reads dates, in a component that redraws when that changes. */
export function useDateFormatPrefs(): DatePrefs {
  const locale = localeOf(useLanguage())
  const columns = useStore(formatColumns)
  return useMemo(() => ({ locale, ...columns }), [locale, columns])
}

type DateLayout = { order: 'dmy' | 'ymd' | 'mdy'; sep: '.' | '/' | '-' }

const LAYOUTS = {
  dmy_dot: { order: 'dmy', sep: '.' },
  dmy_slash: { order: 'dmy', sep: '/' },
  ymd_dash: { order: 'ymd', sep: '-' },
  mdy_slash: { order: 'mdy', sep: '/' },
} satisfies Record<string, DateLayout>

/** In which order the parts of a date stand, and what separates them. */
export function dateLayoutOf(prefs: Pick<DatePrefs, 'locale' | 'dateFormat'>): DateLayout {
  if (prefs.dateFormat !== 'auto') return LAYOUTS[prefs.dateFormat]
  return prefs.locale === 'ru' ? LAYOUTS.dmy_dot : LAYOUTS.dmy_slash
}
