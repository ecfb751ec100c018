import { describe, expect, it } from 'vitest'
import {
  addCivilDays,
  civilDay,
  civilDaysUntil,
  civilWeekday,
  isCivilDay,
  isoDate,
  monthlyBounds,
  startOfWeekDay,
} from './days'

describe('days', () => {
  it('writes plain fields as they stand', () => {
    expect(isoDate(2024, 5, 7)).toBe('2024-05-07')
    expect(isoDate(2024, 2, 30)).toBe('2024-02-30')
  })

  it.each([
    [2024, 12, 1, '2025-01-01'],
    [2024, -1, 1, '2023-12-01'],
    [2024, 2, 0, '2024-02-29'],
    [2023, 1, 29, '2023-03-01'],
    [9999, 12, 1, '10000-01-01'],
  ])('carries overflowing fields %i, %i, %i', (year, monthIndex, day, expected) => {
    expect(civilDay(year, monthIndex, day)).toBe(expected)
  })

  it.each([
    ['2024-02-28', 1, '2024-02-29'],
    ['2023-02-28', 1, '2023-03-01'],
    ['2024-01-01', -1, '2023-12-31'],
    ['2024-02-30', 0, '2024-03-01'],
  ])('adds to %s %i days', (day, count, expected) => {
    expect(addCivilDays(day, count)).toBe(expected)
  })

  it('finds weekdays and week starts', () => {
    expect([civilWeekday('2024-06-02'), civilWeekday('2024-06-01')]).toEqual([0, 6])
    expect(civilWeekday('1969-12-31')).toBe(3)
    expect(startOfWeekDay('2024-06-02', 'monday')).toBe('2024-05-27')
    expect(startOfWeekDay('2024-06-02', 'sunday')).toBe('2024-06-02')
    expect(startOfWeekDay('2024-06-03', 'monday')).toBe('2024-06-03')
    expect(startOfWeekDay('2024-06-03', 'sunday')).toBe('2024-06-02')
  })

  it.each([
    ['2024-02-10', '2024-02-29'],
    ['1900-02-10', '1900-02-28'],
    ['2000-02-10', '2000-02-29'],
    ['2024-04-30', '2024-04-30'],
    ['2024-12-31', '2024-12-31'],
  ])('ends the month of %s on %s', (day, end) => {
    expect(monthlyBounds(day)).toEqual({ start: `${day.slice(0, 7)}-01`, end })
  })

  it('counts both ends', () => {
    expect(civilDaysUntil('2024-06-10', '2024-06-30')).toBe(21)
    expect(civilDaysUntil('2024-06-10', '2024-06-10')).toBe(1)
    expect(civilDaysUntil('2024-03-01', '2024-02-29')).toBe(0)
  })

  it('knows which days exist', () => {
    const existing = ['2024-02-29', '2024-12-31', '0050-01-01']
    const others = [
      '2023-02-29',
      '2024-04-31',
      '2024-13-01',
      '2024-01-00',
      '2024-1-1',
      '10000-01-01',
    ]
    expect([...existing, ...others].filter(isCivilDay)).toEqual(existing)
  })
})
