import {
  type CivilDay,
  dayNumber,
  dayOfNumber,
  fieldsOf,
  monthLength,
  numberOfFields,
} from './days'

const FREQUENCIES = ['DAILY', 'WEEKLY', 'MONTHLY', 'YEARLY'] as const
const DAY_CODES = ['MO', 'TU', 'WE', 'TH', 'FR', 'SA', 'SU'] as const
const PART_NAMES = ['FREQ', 'INTERVAL', 'BYDAY', 'BYMONTHDAY', 'BYMONTH']

type Frequency = (typeof FREQUENCIES)[number]
type DayCode = (typeof DAY_CODES)[number]

/** A recurrence rule without a start: callers pass the day that its phase is counted from. */
export type RRule = {
  freq: Frequency
  /** The rule fires in every `interval`-th day, week, month or year. */
  interval: number
  /** Weekly rules only. */
  byDay?: DayCode[]
  /** Monthly and yearly rules; in a shorter month it means the last day. */
  byMonthDay?: number
  /** Yearly rules only. */
  byMonth?: number
}

/** The only error of recurrence rules: an unreadable rule or one without an occurrence in reach. */
export class RRuleError extends Error {
  override name = 'RRuleError'
}

/** Reads a rule text such as "FREQ=WEEKLY;BYDAY=MO,WE". */
export function parseRRule(text: string): RRule {
  const parts = splitParts(text)
  const freq = readFrequency(parts.get('FREQ'))
  const rule: RRule = { freq, interval: readInterval(parts.get('INTERVAL')) }

  const byDay = parts.get('BYDAY')
  if (byDay !== undefined) {
    if (freq !== 'WEEKLY') throw new RRuleError('BYDAY is only supported for FREQ=WEEKLY')
    rule.byDay = byDay.split(',').map(readDayCode)
  }

  const byMonthDay = parts.get('BYMONTHDAY')
  if (byMonthDay !== undefined) {
    if (freq !== 'MONTHLY' && freq !== 'YEARLY') {
      throw new RRuleError('BYMONTHDAY is only supported for FREQ=MONTHLY or YEARLY')
    }
    const value = readWhole(byMonthDay, 1, 31)
    if (value === null) {
      throw new RRuleError(`Unsupported BYMONTHDAY: ${byMonthDay} (only positive 1..31)`)
    }
    rule.byMonthDay = value
  }

  const byMonth = parts.get('BYMONTH')
  if (byMonth !== undefined) {
    if (freq !== 'YEARLY') throw new RRuleError('BYMONTH is only supported for FREQ=YEARLY')
    const value = readWhole(byMonth, 1, 12)
    if (value === null) throw new RRuleError(`Invalid BYMONTH: ${byMonth}`)
    rule.byMonth = value
  }

  requireFields(rule)
  return rule
}

function splitParts(text: string): Map<string, string> {
  const parts = new Map<string, string>()
  for (const part of text.trim().split(';')) {
    if (part === '') continue
    const equals = part.indexOf('=')
    if (equals < 0) throw new RRuleError(`Malformed RRULE part: ${part}`)
    parts.set(part.slice(0, equals).toUpperCase(), part.slice(equals + 1))
  }
  for (const name of parts.keys()) {
    if (!PART_NAMES.includes(name)) throw new RRuleError(`Unsupported RRULE part: ${name}`)
  }
  return parts
}

function readFrequency(value: string | undefined): Frequency {
  if (!value) throw new RRuleError('RRULE requires FREQ')
  const freq = FREQUENCIES.find((known) => known === value.toUpperCase())
  if (!freq) throw new RRuleError(`Unsupported FREQ: ${value}`)
  return freq
}

function readInterval(value = '1'): number {
  const interval = readWhole(value, 1, Number.POSITIVE_INFINITY)
  if (interval === null) throw new RRuleError(`Invalid INTERVAL: ${value}`)
  return interval
}

function readDayCode(item: string): DayCode {
  const upper = item.toUpperCase()
  const code = DAY_CODES.find((known) => known === upper)
  if (!code) throw new RRuleError(`Unsupported BYDAY value: ${upper}`)
  return code
}

function readWhole(text: string, least: number, most: number): number | null {
  const value = Number(text)
  return Number.isInteger(value) && value >= least && value <= most ? value : null
}

function requireFields({ freq, byDay, byMonthDay, byMonth }: RRule): void {
  if (freq === 'WEEKLY' && !byDay) throw new RRuleError('FREQ=WEEKLY requires BYDAY')
  if (freq === 'MONTHLY' && !byMonthDay) throw new RRuleError('FREQ=MONTHLY requires BYMONTHDAY')
  if (freq === 'YEARLY' && !(byMonth && byMonthDay)) {
    throw new RRuleError('FREQ=YEARLY requires BYMONTH and BYMONTHDAY')
  }
}

// Occurrences are found by period: a rule's days, weeks, months or years are numbered in a row, so
// the periods that fire are plain steps of `interval` from the period that sets the phase. Days are
// day numbers throughout, since day texts stop sorting by date after the year 9999.

const LAST_DAY = dayNumber('9999-12-31')
const MAX_OCCURRENCES = 100_000

/** The rule's days from `from` to `to`, both included; `from` sets the phase. */
export function expandOccurrences(rule: RRule, from: CivilDay, to: CivilDay): CivilDay[] {
  const first = dayNumber(from)
  const last = Math.min(dayNumber(to), LAST_DAY)
  const lastPeriod = periodOf(rule, last)
  const days: CivilDay[] = []
  for (let period = periodOf(rule, first); period <= lastPeriod; period += rule.interval) {
    for (const day of daysInPeriod(rule, period)) {
      if (day < first || day > last) continue
      if (days.length === MAX_OCCURRENCES) {
        throw new RRuleError('RRULE expansion exceeded safety cap')
      }
      days.push(dayOfNumber(day))
    }
  }
  return days
}

/** The first occurrence after the day, which sets the phase. */
export function nextOccurrence(rule: RRule, day: CivilDay): CivilDay {
  const next = firstFrom(rule, dayNumber(day), dayNumber(day) + 1)
  if (next === undefined) throw new RRuleError('no next occurrence within horizon')
  return next
}

/** The first occurrence that lies neither before the day nor before the anchor, which sets the phase. */
export function firstOccurrenceOnOrAfter(rule: RRule, anchor: CivilDay, day: CivilDay): CivilDay {
  const start = dayNumber(anchor)
  const first = firstFrom(rule, start, Math.max(start, dayNumber(day)))
  if (first === undefined) throw new RRuleError('no occurrence within horizon')
  return first
}

/** The last occurrence from the anchor, which sets the phase, up to the day. */
export function lastOccurrenceOnOrBefore(
  rule: RRule,
  anchor: CivilDay,
  day: CivilDay,
): CivilDay | undefined {
  const first = dayNumber(anchor)
  const last = Math.min(dayNumber(day), LAST_DAY)
  const period = firingPeriod(rule, first, last)
  // The period that holds the day may fire only after it; the one before it then holds the answer.
  const days = [...daysInPeriod(rule, period - rule.interval), ...daysInPeriod(rule, period)]
  const found = days.filter((candidate) => candidate >= first && candidate <= last).at(-1)
  return found === undefined ? undefined : dayOfNumber(found)
}

function firstFrom(rule: RRule, anchor: number, target: number): CivilDay | undefined {
  const period = firingPeriod(rule, anchor, target)
  // The period that holds the target may have fired before it; the next one then holds the answer.
  const days = [...daysInPeriod(rule, period), ...daysInPeriod(rule, period + rule.interval)]
  const found = days.find((candidate) => candidate >= target && candidate <= LAST_DAY)
  return found === undefined ? undefined : dayOfNumber(found)
}

/** The last period not after the day's own in which the rule fires, counted from the anchor's. */
function firingPeriod(rule: RRule, anchor: number, day: number): number {
  const start = periodOf(rule, anchor)
  const passed = Math.floor((periodOf(rule, day) - start) / rule.interval)
  return start + passed * rule.interval
}

/** The number of the day, Monday week, month or year that holds a day, by the rule's frequency. */
function periodOf({ freq }: RRule, day: number): number {
  if (freq === 'DAILY') return day
  // Day number 4, 1970-01-05, was a Monday.
  if (freq === 'WEEKLY') return Math.floor((day - 4) / 7)
  const { year, month } = fieldsOf(dayOfNumber(day))
  return freq === 'MONTHLY' ? year * 12 + month - 1 : year
}

/** The days on which a rule fires within one period, ascending. */
function daysInPeriod(rule: RRule, period: number): number[] {
  switch (rule.freq) {
    case 'DAILY':
      return [period]
    case 'WEEKLY':
      return DAY_CODES.flatMap((code, offset) =>
        rule.byDay?.includes(code) ? [period * 7 + 4 + offset] : [],
      )
    case 'MONTHLY': {
      const year = Math.floor(period / 12)
      return [clippedDay(year, period - year * 12, rule.byMonthDay)]
    }
    case 'YEARLY':
      return [clippedDay(period, (rule.byMonth ?? 1) - 1, rule.byMonthDay)]
  }
}

/** Day 31 in a shorter month is that month's last day. */
function clippedDay(year: number, monthIndex: number, day = 1): number {
  return numberOfFields(year, monthIndex, Math.min(day, monthLength(year, monthIndex)))
}
