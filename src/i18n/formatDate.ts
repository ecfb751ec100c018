import { en, ru } from './catalog'
import { appNow } from './clock'
import { type DatePrefs, dateLayoutOf, type WeekStart } from './datePrefs'
import { localDayOf, startOfLocalDay } from './localDays'
import type { DateLocale } from './locale'

type DateStyle =
  | 'date'
  | 'dateWeekday'
  | 'time'
  | 'dateTime'
  | 'weekday'
  | 'dayMonth'
  | 'dayMonthShort'
  | 'dayMonthYear'
  | 'month'
  | 'monthGenitive'

const WEEKDAYS = {
  ru: ['Вс', 'Пн', 'Вт', 'Ср', 'Чт', 'Пт', 'Сб'],
  en: ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'],
} satisfies Record<DateLocale, string[]>

/** Month names, the words for morning and afternoon, and the letters of entry patterns. */
export const dateWords = (locale: DateLocale) => (locale === 'ru' ? ru.dates : en.dates)

/** A date or time as the user reads it; "" for a text or moment that is no date. */
export function formatDate(
  value: Date | string,
  style: DateStyle,
  prefs: DatePrefs,
  now: Date = appNow(),
): string {
  const moment = typeof value === 'string' ? readMoment(value) : value
  if (Number.isNaN(moment.getTime())) return ''
  const words = dateWords(prefs.locale)
  const month = moment.getMonth()

  switch (style) {
    case 'date':
      return formatNumericDate(moment, prefs)
    case 'dateWeekday':
      return `${formatNumericDate(moment, prefs)} (${weekdayOf(moment, prefs.locale)})`
    case 'time':
      return formatTime(moment, prefs)
    case 'dateTime':
      return `${formatNumericDate(moment, prefs)} ${formatTime(moment, prefs)}`
    case 'weekday':
      return weekdayOf(moment, prefs.locale)
    case 'dayMonth':
      return withDay(moment, words.monthsGenitive[month], prefs.locale)
    case 'dayMonthShort':
      return withDay(moment, words.monthsShort[month], prefs.locale)
    case 'dayMonthYear': {
      const text = withDay(moment, words.monthsGenitive[month], prefs.locale)
      const year = moment.getFullYear()
      if (year === now.getFullYear()) return text
      return prefs.locale === 'ru' ? `${text} ${year}` : `${text}, ${year}`
    }
    case 'month':
      return words.monthsNominative[month] ?? ''
    case 'monthGenitive':
      return words.monthsGenitive[month] ?? ''
  }
}

type DayLabel = (date: string) => string

/** The heading of one day in a list; `labels` word today and yesterday around the date. */
export function formatDayTitle(
  day: Date,
  now: Date,
  prefs: DatePrefs,
  labels: { today: DayLabel; yesterday: DayLabel },
): string {
  const text = formatDate(day, 'dayMonthYear', prefs, now)
  const key = localDayOf(day)
  const yesterday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1)
  if (key === localDayOf(now)) return labels.today(text)
  if (key === localDayOf(yesterday)) return labels.yesterday(text)
  return text
}

/** What a date field asks for, such as DD/MM/YYYY. */
export function datePatternOf(prefs: Pick<DatePrefs, 'locale' | 'dateFormat'>): string {
  const { day, month, year } = dateWords(prefs.locale).pattern
  return arrange({ day, month, year }, prefs)
}

/** What a time field asks for, such as HH:MM. */
export function timePatternOf(prefs: Pick<DatePrefs, 'locale' | 'timeFormat'>): string {
  const { am, pm, pattern } = dateWords(prefs.locale)
  return prefs.timeFormat === '24'
    ? `${pattern.hour}:${pattern.minute}`
    : `${pattern.hour12}:${pattern.minute} ${am}/${pm}`
}

/** The weekday a calendar's first column shows, counted from Sunday. */
export const firstWeekdayIndex = (weekStart: WeekStart): 0 | 1 => (weekStart === 'sunday' ? 0 : 1)

/** The local date as a native date field takes it: "2024-05-17". */
export const toDateInputValue = (moment: Date): string =>
  `${fourDigits(moment.getFullYear())}-${twoDigits(moment.getMonth() + 1)}-${twoDigits(moment.getDate())}`

const twoDigits = (value: number) => String(value).padStart(2, '0')
const fourDigits = (value: number) => String(value).padStart(4, '0')

/** A bare day is that day's local midnight; left to `Date`, it would be midnight in Greenwich. */
const readMoment = (text: string): Date =>
  /^\d{4}-\d{2}-\d{2}$/.test(text) ? startOfLocalDay(text) : new Date(text)

function formatNumericDate(moment: Date, prefs: DatePrefs): string {
  const parts = {
    day: twoDigits(moment.getDate()),
    month: twoDigits(moment.getMonth() + 1),
    year: fourDigits(moment.getFullYear()),
  }
  return arrange(parts, prefs)
}

function arrange(
  { day, month, year }: { day: string; month: string; year: string },
  prefs: Pick<DatePrefs, 'locale' | 'dateFormat'>,
): string {
  const { order, sep } = dateLayoutOf(prefs)
  const parts = { dmy: [day, month, year], ymd: [year, month, day], mdy: [month, day, year] }
  return parts[order].join(sep)
}

function formatTime(moment: Date, prefs: DatePrefs): string {
  if (prefs.timeFormat !== '12')
    return `${twoDigits(moment.getHours())}:${twoDigits(moment.getMinutes())}`
  const { am, pm } = dateWords(prefs.locale)
  const hours = moment.getHours()
  return `${hours % 12 || 12}:${twoDigits(moment.getMinutes())} ${hours < 12 ? am : pm}`
}

const weekdayOf = (moment: Date, locale: DateLocale) => WEEKDAYS[locale][moment.getDay()] ?? ''

const withDay = (moment: Date, month: string | undefined, locale: DateLocale) =>
  locale === 'ru' ? `${moment.getDate()} ${month}` : `${month} ${moment.getDate()}`
