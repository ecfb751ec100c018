import { afterEach, describe, expect, it, vi } from 'vitest'
import {
  type DatePrefs,
  datePatternOf,
  defaultDatePrefs,
  formatColumnsOf,
  formatDate,
  formatDayTitle,
  parseDateText,
  parseTimeText,
  timePatternOf,
  toDateInputValue,
  withDatePart,
} from '.'

const en = defaultDatePrefs('en')
const ru = defaultDatePrefs('ru')
const twelve: DatePrefs = { ...en, timeFormat: '12' }

describe('formatting', () => {
  const moment = new Date(2024, 4, 17, 14, 5)

  it.each([
    ['date', '17/05/2024', '17.05.2024'],
    ['dateWeekday', '17/05/2024 (Fri)', '17.05.2024 (Пт)'],
    ['dateTime', '17/05/2024 14:05', '17.05.2024 14:05'],
    ['dayMonth', 'May 17', '17 мая'],
    ['dayMonthShort', 'May 17', '17 мая'],
    ['dayMonthYear', 'May 17, 2024', '17 мая 2024'],
    ['month', 'May', 'Май'],
  ] as const)('%s', (style, english, russian) => {
    const now = new Date(2025, 0, 1)
    expect(formatDate(moment, style, en, now)).toBe(english)
    expect(formatDate(moment, style, ru, now)).toBe(russian)
  })

  it.each([
    [0, '12:05 AM'],
    [12, '12:05 PM'],
    [13, '1:05 PM'],
  ])('shows hour %i on the 12-hour clock as %s', (hour, text) => {
    expect(formatDate(new Date(2024, 0, 1, hour, 5), 'time', twelve)).toBe(text)
  })

  afterEach(() => {
    vi.unstubAllEnvs()
  })

  it.each(['America/Los_Angeles', 'Pacific/Auckland'])('reads a bare day as local in %s', (tz) => {
    vi.stubEnv('TZ', tz)
    expect(formatDate('2024-05-17', 'date', en)).toBe('17/05/2024')
  })

  it('gives no text for what is no date', () => {
    expect(formatDate('soon', 'date', en)).toBe('')
    expect(formatDate(new Date(Number.NaN), 'time', en)).toBe('')
  })

  it('words today and yesterday, across a new year too', () => {
    const now = new Date(2025, 0, 1, 9)
    const labels = { today: (d: string) => `T ${d}`, yesterday: (d: string) => `Y ${d}` }
    const titles = [1, 0, -1].map((day) =>
      formatDayTitle(new Date(2025, 0, day, 23), now, en, labels),
    )
    expect(titles).toEqual(['T January 1', 'Y December 31, 2024', 'December 30, 2024'])
  })

  it('names what a field asks for', () => {
    expect([datePatternOf(en), datePatternOf(ru)]).toEqual(['DD/MM/YYYY', 'ДД.ММ.ГГГГ'])
    expect([timePatternOf(en), timePatternOf(twelve)]).toEqual(['HH:MM', 'H:MM AM/PM'])
  })
})

describe('reading what was typed', () => {
  const base = new Date(2020, 0, 31, 15, 20, 30)
  const dateOf = (text: string, dateFormat: DatePrefs['dateFormat']) => {
    const date = parseDateText(text, { ...en, dateFormat }, base)
    return date && toDateInputValue(date)
  }

  it.each([
    [' 1.2.2024 ', 'dmy_dot', '2024-02-01'],
    ['01022024', 'dmy_slash', '2024-02-01'],
    ['02012024', 'mdy_slash', '2024-02-01'],
    ['20240201', 'ymd_dash', '2024-02-01'],
    ['29 02 2024', 'dmy_dot', '2024-02-29'],
    ['31.04.2024', 'dmy_dot', null],
    ['29.02.2023', 'dmy_dot', null],
    ['1.2.24', 'dmy_dot', null],
    ['1.2', 'dmy_dot', null],
    ['1.2.2024.5', 'dmy_dot', null],
    ['1.102.2024', 'dmy_dot', null],
    ['', 'dmy_dot', null],
  ] as const)('date "%s" (%s) is %s', (text, format, expected) => {
    expect(dateOf(text, format)).toBe(expected)
  })

  it('keeps the time of day when the date changes', () => {
    expect(withDatePart(base, '2024-02-29')).toEqual(new Date(2024, 1, 29, 15, 20, 30))
    expect(withDatePart(base, '0999-02-01')).toBeNull()
  })

  it.each([
    ['930', en, '09:30'],
    ['9 30', en, '09:30'],
    ['1230', en, '12:30'],
    ['123', en, '01:23'],
    ['9pm', en, '21:00'],
    ['9 p.m.', en, '21:00'],
    ['12 AM', en, '00:00'],
    ['7:15', twelve, '19:15'],
    ['21:30', twelve, '21:30'],
    ['13pm', en, null],
    ['9 later', en, null],
    ['24:00', en, null],
    ['9:60', en, null],
  ])('time "%s" is %s', (text, prefs, expected) => {
    const time = parseTimeText(text, prefs, base)
    expect(time && formatDate(time, 'time', en)).toBe(expected)
  })
})

it('replaces only the unknown choices of a settings row', () => {
  const row = { timeFormat: '12', dateFormat: 'stardate' }
  expect(formatColumnsOf(row)).toEqual({
    timeFormat: '12',
    dateFormat: 'auto',
    weekStart: 'monday',
  })
})
