import { type CivilDay, civilDay, earlierDay, laterDay } from './days'
import { firstOccurrenceOnOrAfter, type RRule } from './rrule'

/** Occurrences of confirm-first templates before this day never count as pending. */
export const REMINDER_PENDING_SINCE: CivilDay = '2026-12-01'

/** The fields of a recurring template that decide where it starts to count. */
type TemplateStart = { createdAt: Date; nextDate: CivilDay }

/** The day from which a record created at the moment counts. */
export function creationFloorDay(createdAt: Date): CivilDay {
  // One day back in UTC is never later than the moment's local day, whatever the time zone.
  return civilDay(createdAt.getUTCFullYear(), createdAt.getUTCMonth(), createdAt.getUTCDate() - 1)
}

/** The day from which a member's contributions to a space count. */
export function joinFloorDay(joinedAt: Date, joinedDay?: CivilDay | null): CivilDay {
  return joinedDay ?? creationFloorDay(joinedAt)
}

/** The first day on which a template that posts by itself posts. */
export function postingStartDay(rule: RRule, template: TemplateStart, today: CivilDay): CivilDay {
  // A device clock behind the creation moment must not skip today.
  const floor = earlierDay(creationFloorDay(template.createdAt), today)
  const { nextDate } = template
  return nextDate >= floor ? nextDate : firstOccurrenceOnOrAfter(rule, nextDate, floor)
}

/** The first occurrence that a confirm-first template reminds about. */
export function reminderStartDay(
  rule: RRule,
  template: TemplateStart,
  pendingSince: CivilDay = REMINDER_PENDING_SINCE,
): CivilDay {
  const floor = laterDay(creationFloorDay(template.createdAt), pendingSince)
  return firstOccurrenceOnOrAfter(rule, template.nextDate, floor)
}

/** The day itself, or the first occurrence since the member joined the space when that is later. */
export function notBeforeJoined(
  rule: RRule,
  day: CivilDay,
  joinedAt?: Date | null,
  joinedDay?: CivilDay | null,
): CivilDay {
  if (!joinedAt) return day
  const floor = joinFloorDay(joinedAt, joinedDay)
  return day >= floor ? day : firstOccurrenceOnOrAfter(rule, day, floor)
}
