import { type CivilDay, expandOccurrences, nextOccurrence, type RRule } from '@/core'
import type { RecurringTransactionRecord } from '../schema/records'
import { TemplateBlockedError } from './blocks'

/** One template's turn in a pass. */
export type Turn = {
  readonly template: RecurringTransactionRecord
  /** The moment that the pass takes as now, and its day on the device's calendar. */
  readonly now: Date
  readonly today: CivilDay
  /** The occurrence in hand: where the template is stuck if anything fails. */
  day: CivilDay
  posted: number
  advanced: number
}

/** Whether an occurrence was written, and whether the template moved on past it. */
export type Outcome = { posted: boolean; advanced: boolean }

export function count(turn: Turn, { posted, advanced }: Outcome): void {
  if (posted) turn.posted += 1
  if (advanced) turn.advanced += 1
}

/** What one template may post in one pass, so that a long absence doesn't hold up the others. */
const MAX_PER_PASS = 100

/** The template's occurrences from the start day up to today, each with the one after it. */
export function* dueOccurrences(
  turn: Turn,
  rule: RRule,
  start: CivilDay,
): Generator<{ day: CivilDay; next: CivilDay }> {
  for (const [index, day] of expandOccurrences(rule, start, turn.today).entries()) {
    turn.day = day
    if (index === MAX_PER_PASS) {
      throw new TemplateBlockedError(
        'backlog',
        `за прогон проведено ${MAX_PER_PASS}, остаток отложен до следующего запуска`,
      )
    }
    // Found first: a rule that ends here must not post what it then can't move past.
    yield { day, next: nextOccurrence(rule, day) }
  }
}
