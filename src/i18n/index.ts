export type { ListKey, MessageKey, PlainMessageKey } from './catalog'
export { appNow } from './clock'
export {
  type DatePrefs,
  dateLayoutOf,
  defaultDatePrefs,
  type FormatColumns,
  formatColumns,
  formatColumnsOf,
  useDateFormatPrefs,
  type WeekStart,
} from './datePrefs'
export {
  createDayChangeSource,
  type DayChangeSource,
  dayKeyOf,
  msUntilNextDay,
  subscribeDayChange,
} from './dayChange'
export {
  type DateStyle,
  datePatternOf,
  firstWeekdayIndex,
  formatDate,
  formatDayTitle,
  startOfWeek,
  timePatternOf,
  toDateInputValue,
  toTimeInputValue,
} from './formatDate'
export { bindDocumentLang, i18n, type Localizer, type Translate } from './i18n'
export { type DateLocale, localeOf } from './locale'
export { parseDateText, parseTimeText, withDatePart, withTimePart } from './parseDate'
export { summaryRangeLabel } from './summaryRangeLabel'
export { useToday } from './useToday'
export { useLanguage, useTranslation } from './useTranslation'
