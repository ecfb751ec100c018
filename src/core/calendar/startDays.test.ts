import { describe, expect, it } from 'vitest'
import { parseRRule } from './rrule'
import { creationFloorDay, notBeforeJoined, postingStartDay, reminderStartDay } from './startDays'

const monthly = (day: number) => parseRRule(`FREQ=MONTHLY;BYMONTHDAY=${day}`)

describe('start days', () => {
  it('counts from the UTC day before the moment', () => {
    expect(creationFloorDay(new Date('2025-03-10T00:30:00Z'))).toBe('2025-03-09')
    expect(creationFloorDay(new Date('2025-03-10T23:59:00Z'))).toBe('2025-03-09')
  })

  it('never posts what lies before the creation', () => {
    const createdAt = new Date('2025-03-10T12:00:00Z')
    const start = (nextDate: string, today: string) =>
      postingStartDay(monthly(1), { createdAt, nextDate }, today)
    expect(start('2025-01-01', '2025-03-20')).toBe('2025-04-01')
    expect(start('2025-03-08', '2025-03-08')).toBe('2025-03-08')
    expect(start('2025-03-17', '2025-03-20')).toBe('2025-03-17')
  })

  it('reminds on occurrences of the rule since the pending day', () => {
    const createdAt = new Date('2024-01-01T12:00:00Z')
    const mondays = parseRRule('FREQ=WEEKLY;BYDAY=MO')
    expect(reminderStartDay(monthly(5), { createdAt, nextDate: '2026-10-05' })).toBe('2026-12-05')
    expect(reminderStartDay(mondays, { createdAt, nextDate: '2027-01-06' })).toBe('2027-01-11')
    expect(reminderStartDay(monthly(5), { createdAt, nextDate: '2025-01-05' }, '2025-01-01')).toBe(
      '2025-01-05',
    )
  })

  it('leaves out contributions from before the member joined', () => {
    const joinedAt = new Date('2025-05-20T08:00:00Z')
    const since = (joined?: Date, joinedDay?: string) =>
      notBeforeJoined(monthly(1), '2025-05-01', joined, joinedDay)
    expect(since(joinedAt)).toBe('2025-06-01')
    expect(since(joinedAt, '2025-05-01')).toBe('2025-05-01')
    expect(since(undefined, '2025-08-01')).toBe('2025-05-01')
  })
})
