import { type DatePrefs, dateLayoutOf } from './datePrefs'
import { dateWords } from './formatDate'

/** Where the year, the month and the day stand when eight digits are typed without a break. */
const EIGHT_DIGITS = {
  dmy: /^(\d{2})(\d{2})(\d{4})$/,
  mdy: /^(\d{2})(\d{2})(\d{4})$/,
  ymd: /^(\d{4})(\d{2})(\d{2})$/,
}

/** The base moment moved to the date the user typed, or null when that is no date. */
export function parseDateText(text: string, prefs: DatePrefs, base: Date): Date | null {
  const { order } = dateLayoutOf(prefs)
  const pieces = text.split(/\D+/).filter(Boolean)
  const [first, second, third, ...more] =
    pieces.length === 1 ? (EIGHT_DIGITS[order].exec(pieces[0] ?? '')?.slice(1) ?? []) : pieces
  if (!first || !second || !third || more.length > 0) return null

  const [year, month, day] = {
    ymd: [first, second, third],
    mdy: [third, first, second],
    dmy: [third, second, first],
  }[order]
  if (year?.length !== 4) return null
  const twoDigits = (piece = '') => String(Number(piece)).padStart(2, '0')
  return withDatePart(base, `${year}-${twoDigits(month)}-${twoDigits(day)}`)
}

/** The base moment on the day "YYYY-MM-DD", at its own time; null when there is no such day. */
export function withDatePart(base: Date, dayText: string): Date | null {
  const match = /^(\d{4})-(\d{2})-(\d{2})$/.exec(dayText)
  if (!match) return null
  const [year, month, day] = [Number(match[1]), Number(match[2]) - 1, Number(match[3])]
  if (year < 1000) return null

  const moved = new Date(base)
  moved.setFullYear(year, month, day)
  const exists =
    moved.getFullYear() === year && moved.getMonth() === month && moved.getDate() === day
  return exists ? moved : null
}

/** The base moment set to the time the user typed ("930", "9:30 pm"), or null. */
export function parseTimeText(text: string, prefs: DatePrefs, base: Date): Date | null {
  const match = /^(\d{1,2})(?:\s*[:.]?\s*(\d{2}))?\s*([^\d\s]+)?$/.exec(text.trim())
  if (!match) return null
  const hour = hourOfDay(Number(match[1]), match[3], prefs, base)
  return hour === null ? null : atTime(base, hour, Number(match[2] ?? 0))
}

/** The typed hour on the 24-hour clock; null when its word for the half of the day makes no sense. */
function hourOfDay(
  typed: number,
  word: string | undefined,
  prefs: DatePrefs,
  base: Date,
): number | null {
  const onTwelveHourClock = typed >= 1 && typed <= 12
  const inHalf = (afternoon: boolean) => (typed % 12) + (afternoon ? 12 : 0)

  if (word === undefined) {
    // On a 12-hour clock a bare hour stays in the half of the day that was set before.
    return prefs.timeFormat === '12' && onTwelveHourClock ? inHalf(base.getHours() >= 12) : typed
  }
  const { am, pm } = dateWords(prefs.locale)
  const half = word.toLowerCase().replaceAll('.', '')
  if (!onTwelveHourClock) return null
  if (['am', 'a', am.toLowerCase()].includes(half)) return inHalf(false)
  if (['pm', 'p', pm.toLowerCase()].includes(half)) return inHalf(true)
  return null
}

function atTime(base: Date, hours: number, minutes: number): Date | null {
  if (hours > 23 || minutes > 59) return null
  const set = new Date(base)
  set.setHours(hours, minutes, 0, 0)
  return set
}
