import {
  type CivilDay,
  firstOccurrenceOnOrAfter,
  laterDay,
  nextOccurrence,
  parseRRule,
  type RRule,
} from '@/core'
import { localDayOf } from '@/i18n'

/** How often something repeats, in the words of the form; the order is that of the list. */
export const RECURRING_PRESETS = [
  'daily',
  'weekdays',
  'weekend',
  'weekly',
  'every2weeks',
  'every4weeks',
  'monthly',
  'monthEnd',
  'quarterly',
  'yearly',
] as const
export type RecurringPreset = (typeof RECURRING_PRESETS)[number]

/** The rule of a recurring transaction, and the day it is due next. */
export type Recurrence = { rrule: string; nextDate: CivilDay }

/** Repeats that begin with the anchor's own day, or the first one not before `from`. */
export function buildRecurring(preset: RecurringPreset, anchor: Date, from: Date): Recurrence {
  const rrule = ruleOf(preset, anchor)
  const nextDate = firstOccurrenceOnOrAfter(parseRRule(rrule), localDayOf(anchor), localDayOf(from))
  return { rrule, nextDate }
}

/** The same for an anchor that has been posted already: repeats begin after its day. */
export function buildRecurringAfter(preset: RecurringPreset, anchor: Date, from: Date): Recurrence {
  const { rrule, nextDate } = buildRecurring(preset, anchor, from)
  const afterAnchor = nextOccurrence(parseRRule(rrule), localDayOf(anchor))
  return { rrule, nextDate: laterDay(afterAnchor, nextDate) }
}

const WEEKDAYS = ['SU', 'MO', 'TU', 'WE', 'TH', 'FR', 'SA']

function ruleOf(preset: RecurringPreset, anchor: Date): string {
  const weekday = WEEKDAYS[anchor.getDay()]
  const day = anchor.getDate()
  switch (preset) {
    case 'daily':
      return 'FREQ=DAILY'
    case 'weekdays':
      return 'FREQ=WEEKLY;BYDAY=MO,TU,WE,TH,FR'
    case 'weekend':
      return 'FREQ=WEEKLY;BYDAY=SA,SU'
    case 'weekly':
      return `FREQ=WEEKLY;BYDAY=${weekday}`
    case 'every2weeks':
      return `FREQ=WEEKLY;INTERVAL=2;BYDAY=${weekday}`
    case 'every4weeks':
      return `FREQ=WEEKLY;INTERVAL=4;BYDAY=${weekday}`
    case 'monthly':
      return `FREQ=MONTHLY;BYMONTHDAY=${day}`
    case 'monthEnd':
      return 'FREQ=MONTHLY;BYMONTHDAY=31'
    case 'quarterly':
      return `FREQ=MONTHLY;INTERVAL=3;BYMONTHDAY=${day}`
    case 'yearly':
      return `FREQ=YEARLY;BYMONTH=${anchor.getMonth() + 1};BYMONTHDAY=${day}`
  }
}

/** The preset closest to a stored rule, which may say more than presets can. */
export function presetOf(rrule: string): RecurringPreset {
  const rule = readRule(rrule)
  switch (rule?.freq) {
    case 'DAILY':
      return 'daily'
    case 'WEEKLY':
      return weeklyPreset(rule)
    case 'YEARLY':
      return 'yearly'
    default:
      if (rule?.interval === 3) return 'quarterly'
      return rule?.byMonthDay === 31 ? 'monthEnd' : 'monthly'
  }
}

/** Null for a rule that can't be read. */
export function readRule(rrule: string): RRule | null {
  try {
    return parseRRule(rrule)
  } catch {
    return null
  }
}

function weeklyPreset({ byDay = [], interval }: RRule): RecurringPreset {
  const days = [...byDay].sort().join()
  if (days === 'FR,MO,TH,TU,WE') return 'weekdays'
  if (days === 'SA,SU') return 'weekend'
  if (interval === 2) return 'every2weeks'
  return interval === 4 ? 'every4weeks' : 'weekly'
}
