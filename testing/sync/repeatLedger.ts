import { expect } from 'vitest'
import { addCivilDays, type CivilDay, expandOccurrences, parseRRule } from '@/core'
import type { RecurringTransactionRecord } from '@/data/schema/records'
import { localDayOf } from '@/i18n'
import type { Row } from '../service/rows'

type Planned = Pick<RecurringTransactionRecord, 'id' | 'nextDate' | 'createdAt'>

/** Knows what the app must have posted by itself, apart from what people entered. */
export function createRepeatLedger() {
  /** From which day on each automatic repeat has posted all its days. */
  const completeFrom = new Map<string, CivilDay>()
  /** Whose writes may have been refused since all was calm. */
  const doubtful = new Set<unknown>()
  /** Contributions that have lost a half that way. */
  const broken = new Set<unknown>()

  function checkDays(repeat: Row, entries: readonly Row[], members: readonly Row[]): void {
    const nextDate = String(repeat.next_date)
    const complete = completeFrom.get(repeat.id)
    if (complete === undefined) return
    if (doubtful.has(repeat.user_id)) {
      completeFrom.set(repeat.id, later(complete, nextDate))
      return
    }
    const first = later(complete, joinedDay(repeat, members))
    const posted = entries
      .filter((entry) => entry.recurring_id === repeat.id && entry.deleted_at === null)
      .map(({ date }) => localDayOf(new Date(String(date))))
      .filter((day) => first <= day && day < nextDate)
    const owed = expandOccurrences(
      parseRRule(String(repeat.rrule)),
      first,
      addCivilDays(nextDate, -1),
    )
    expect(posted.sort(), `the days of the repeat ${repeat.id}`).toEqual(owed)
  }

  function checkHalves(id: unknown, halves: readonly Row[]): void {
    const live = halves.filter(({ deleted_at }) => deleted_at === null)
    if (live.length === 0 || live.length === 2) return
    if (halves.some(({ user_id }) => doubtful.has(user_id))) broken.add(id)
    expect(broken, `the contribution ${id} has lost a half`).toContain(id)
  }

  return {
    planned({ id, nextDate, createdAt }: Planned): void {
      completeFrom.set(id, later(nextDate, localDayOf(createdAt)))
    },

    /** Some of these users' writes may not count. */
    doubt(users: readonly { id: string }[]): void {
      for (const { id } of users) doubtful.add(id)
    },

    /** Once everything has been sent: compares with what the service holds. */
    settle(repeats: readonly Row[], entries: readonly Row[], members: readonly Row[]): void {
      for (const repeat of repeats) checkDays(repeat, entries, members)
      const halves = entries.filter(({ contribution_id }) => contribution_id !== null)
      for (const id of new Set(halves.map(({ contribution_id }) => contribution_id))) {
        checkHalves(
          id,
          halves.filter(({ contribution_id }) => contribution_id === id),
        )
      }
      doubtful.clear()
    },
  }
}

/**
 * Members owe the shared budget nothing for the time before they joined it or came back, by the
 * clock of the device on which they did. A personal repeat owes all its days.
 */
function joinedDay({ user_id, space_id, type }: Row, members: readonly Row[]): CivilDay {
  if (space_id === null && type !== 'contribution') return ''
  return String(members.findLast((member) => member.user_id === user_id)?.joined_day ?? '')
}

const later = (a: CivilDay, b: CivilDay): CivilDay => (a > b ? a : b)
