export type { MessageKey, PlainMessageKey } from './catalog'
export { appNow } from './clock'
export {
  type DatePrefs,
  defaultDatePrefs,
  formatColumns,
  formatColumnsOf,
  useDateFormatPrefs,
  type WeekStart,
} from './datePrefs'
export { subscribeDayChange } from './dayChange'
export {
  datePatternOf,
  firstWeekdayIndex,
  formatDate,
  formatDayTitle,
  timePatternOf,
  toDateInputValue,
} from './formatDate'
export { i18n, type Localizer, type Translate } from './i18n'
export { dayBeginMs, localDayOf, localMonthOf, noonOfLocalDay, startOfLocalDay } from './localDays'
export { type DateLocale, localeOf } from './locale'
export { parseDateText, parseTimeText, withDatePart } from './parseDate'
export { summaryRangeLabel } from './summaryRangeLabel'
export { useToday } from './useToday'
export { useLanguage, useTranslation } from './useTranslation'
