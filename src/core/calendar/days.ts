/** A calendar day without a time zone, "YYYY-MM-DD"; text order is calendar order. */
export type CivilDay = string

/** The setting for the day a week begins on; anything but "sunday" means Monday. */
export type WeekStart = 'monday' | 'sunday'

const DAY_MS = 86_400_000

/** The day text of plain date fields, without any calendar check. */
export function isoDate(year: number, month: number, day: number): CivilDay {
  return `${year}-${twoDigits(month)}-${twoDigits(day)}`
}

/** The day of fields that may overflow: month index 12 is next January, day 0 the day before the first. */
export function civilDay(year: number, monthIndex: number, day: number): CivilDay {
  return dayOfNumber(numberOfFields(year, monthIndex, day))
}

/** The day `count` days later, or earlier when negative. */
export function addCivilDays(day: CivilDay, count: number): CivilDay {
  return dayOfNumber(dayNumber(day) + count)
}

/** The weekday from 0 (Sunday) to 6 (Saturday). */
export function civilWeekday(day: CivilDay): number {
  // 1970-01-01, day number 0, was a Thursday.
  return floorMod(dayNumber(day) + 4, 7)
}

/** The first day of the week that holds the day. */
export function startOfWeekDay(day: CivilDay, weekStart: WeekStart): CivilDay {
  const firstWeekday = weekStart === 'sunday' ? 0 : 1
  return addCivilDays(day, -floorMod(civilWeekday(day) - firstWeekday, 7))
}

/** The first and the last day of the day's month. */
export function monthlyBounds(day: CivilDay): { start: CivilDay; end: CivilDay } {
  const { year, month } = fieldsOf(day)
  return { start: isoDate(year, month, 1), end: isoDate(year, month, monthLength(year, month - 1)) }
}

/** The number of days between two days, both counted: a day until itself is 1. */
export function civilDaysUntil(from: CivilDay, to: CivilDay): number {
  return dayNumber(to) - dayNumber(from) + 1
}

/** The earlier of two days. */
export function earlierDay(a: CivilDay, b: CivilDay): CivilDay {
  return a < b ? a : b
}

/** The later of two days. */
export function laterDay(a: CivilDay, b: CivilDay): CivilDay {
  return a > b ? a : b
}

/** Whether the text is a day that exists in the calendar. */
export function isCivilDay(text: string): boolean {
  if (!/^[0-9]{4}-[0-9]{2}-[0-9]{2}$/.test(text)) return false
  const { year, month, day } = fieldsOf(text)
  return month >= 1 && month <= 12 && day >= 1 && day <= monthLength(year, month - 1)
}

/** The number of days in a month. */
export function monthLength(year: number, monthIndex: number): number {
  if (monthIndex === 1) return isLeapYear(year) ? 29 : 28
  return [3, 5, 8, 10].includes(monthIndex) ? 30 : 31
}

/** Days counted from 1970-01-01, for arithmetic that must not go through texts. */
export function dayNumber(day: CivilDay): number {
  const fields = fieldsOf(day)
  return numberOfFields(fields.year, fields.month - 1, fields.day)
}

/** The day of a day number. */
export function dayOfNumber(number: number): CivilDay {
  const date = new Date(number * DAY_MS)
  return isoDate(date.getUTCFullYear(), date.getUTCMonth() + 1, date.getUTCDate())
}

/** The day number of fields that may overflow; NaN far outside the calendar. */
export function numberOfFields(year: number, monthIndex: number, day: number): number {
  // Date.UTC would read the years 0 to 99 as 1900 to 1999.
  return new Date(0).setUTCFullYear(year, monthIndex, day) / DAY_MS
}

/** The plain numbers of a day text. */
export function fieldsOf(day: CivilDay): { year: number; month: number; day: number } {
  const [year = Number.NaN, month = Number.NaN, dayOfMonth = Number.NaN] = day
    .split('-')
    .map(Number)
  return { year, month, day: dayOfMonth }
}

function isLeapYear(year: number): boolean {
  return (year % 4 === 0 && year % 100 !== 0) || year % 400 === 0
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0')
}

function floorMod(value: number, divisor: number): number {
  return ((value % divisor) + divisor) % divisor
}
