import { describe, expect, it } from 'vitest'
import {
  expandOccurrences,
  firstOccurrenceOnOrAfter,
  lastOccurrenceOnOrBefore,
  nextOccurrence,
  parseRRule,
  RRuleError,
} from './rrule'

const daily = parseRRule('FREQ=DAILY')
const monthEnd = parseRRule('FREQ=MONTHLY;BYMONTHDAY=31')
const quarterly = parseRRule('FREQ=MONTHLY;INTERVAL=3;BYMONTHDAY=15')

describe('parseRRule', () => {
  it.each([
    ['freq=weekly;byday=mo,we', { freq: 'WEEKLY', interval: 1, byDay: ['MO', 'WE'] }],
    [' FREQ=DAILY;;INTERVAL= 2.0 ;', { freq: 'DAILY', interval: 2 }],
    ['FREQ=DAILY;INTERVAL=1000000000', { freq: 'DAILY', interval: 1_000_000_000 }],
    [
      'FREQ=YEARLY;BYMONTH=2;BYMONTHDAY=29',
      { freq: 'YEARLY', interval: 1, byMonth: 2, byMonthDay: 29 },
    ],
  ])('reads %s', (text, expected) => {
    expect(parseRRule(text)).toEqual(expected)
  })

  it.each([
    ['', 'RRULE requires FREQ'],
    ['FOO=1;BAR', 'Malformed RRULE part: BAR'],
    ['RRULE:FREQ=DAILY', 'Unsupported RRULE part: RRULE:FREQ'],
    ['FREQ=DAILY; INTERVAL=2', 'Unsupported RRULE part:  INTERVAL'],
    ['FREQ=Hourly', 'Unsupported FREQ: Hourly'],
    ['FREQ=DAILY;INTERVAL=', 'Invalid INTERVAL: '],
    ['FREQ=DAILY;INTERVAL=1.5', 'Invalid INTERVAL: 1.5'],
    ['FREQ=DAILY;BYDAY=MO', 'BYDAY is only supported for FREQ=WEEKLY'],
    ['FREQ=WEEKLY;BYDAY=1mo', 'Unsupported BYDAY value: 1MO'],
    ['FREQ=WEEKLY;BYMONTHDAY=1', 'BYMONTHDAY is only supported for FREQ=MONTHLY or YEARLY'],
    ['FREQ=MONTHLY;BYMONTHDAY=-1', 'Unsupported BYMONTHDAY: -1 (only positive 1..31)'],
    ['FREQ=DAILY;BYMONTH=1', 'BYMONTH is only supported for FREQ=YEARLY'],
    ['FREQ=YEARLY;BYMONTH=13;BYMONTHDAY=1', 'Invalid BYMONTH: 13'],
    ['FREQ=WEEKLY', 'FREQ=WEEKLY requires BYDAY'],
    ['FREQ=MONTHLY', 'FREQ=MONTHLY requires BYMONTHDAY'],
    ['FREQ=YEARLY;BYMONTH=1', 'FREQ=YEARLY requires BYMONTH and BYMONTHDAY'],
  ])('refuses "%s"', (text, message) => {
    expect(() => parseRRule(text)).toThrow(new RRuleError(message))
  })
})

describe('expandOccurrences', () => {
  it.each([
    [
      'FREQ=MONTHLY;BYMONTHDAY=31',
      ['2024-01-01', '2024-04-30'],
      ['2024-01-31', '2024-02-29', '2024-03-31', '2024-04-30'],
    ],
    [
      'FREQ=YEARLY;BYMONTH=2;BYMONTHDAY=29',
      ['2023-01-01', '2025-12-31'],
      ['2023-02-28', '2024-02-29', '2025-02-28'],
    ],
    [
      'FREQ=WEEKLY;INTERVAL=2;BYDAY=MO',
      ['2024-01-03', '2024-02-20'],
      ['2024-01-15', '2024-01-29', '2024-02-12'],
    ],
    [
      'FREQ=WEEKLY;BYDAY=WE,MO,MO',
      ['2024-01-03', '2024-01-15'],
      ['2024-01-03', '2024-01-08', '2024-01-10', '2024-01-15'],
    ],
    [
      'FREQ=DAILY;INTERVAL=3',
      ['2024-01-01', '2024-01-07'],
      ['2024-01-01', '2024-01-04', '2024-01-07'],
    ],
    ['FREQ=DAILY', ['2024-01-02', '2024-01-01'], []],
  ] as const)('lists %s', (text, [from, to], expected) => {
    expect(expandOccurrences(parseRRule(text), from, to)).toEqual(expected)
  })

  it('stops where the calendar ends', () => {
    const days = ['9999-12-29', '9999-12-30', '9999-12-31']
    expect(expandOccurrences(daily, '9999-12-29', '9999-12-31')).toEqual(days)
    expect(expandOccurrences(daily, '9999-12-29', '10000-01-31')).toEqual(days)
  })

  it('refuses more than 100000 occurrences', () => {
    expect(expandOccurrences(daily, '2000-01-01', '2273-10-15')).toHaveLength(100_000)
    expect(() => expandOccurrences(daily, '2000-01-01', '2273-10-16')).toThrow(
      new RRuleError('RRULE expansion exceeded safety cap'),
    )
  })
})

describe('searching for one occurrence', () => {
  it('moves a cursor without drifting', () => {
    expect(nextOccurrence(monthEnd, '2024-01-31')).toBe('2024-02-29')
    expect(nextOccurrence(monthEnd, '2024-02-29')).toBe('2024-03-31')
    const fortnightly = parseRRule('FREQ=WEEKLY;INTERVAL=2;BYDAY=MO,TH')
    expect(nextOccurrence(fortnightly, '2024-01-01')).toBe('2024-01-04')
    expect(nextOccurrence(fortnightly, '2024-01-04')).toBe('2024-01-15')
  })

  it.each([
    ['FREQ=DAILY;INTERVAL=2', '2024-01-01', '2024-01-04', '2024-01-05'],
    ['FREQ=MONTHLY;BYMONTHDAY=1', '2025-01-01', '2025-03-09', '2025-04-01'],
    ['FREQ=MONTHLY;INTERVAL=3;BYMONTHDAY=15', '2024-01-15', '2024-03-01', '2024-04-15'],
    ['FREQ=WEEKLY;INTERVAL=2;BYDAY=MO', '2024-01-03', '2024-01-22', '2024-01-29'],
    ['FREQ=YEARLY;INTERVAL=4;BYMONTH=2;BYMONTHDAY=29', '2024-01-01', '2024-03-01', '2028-02-29'],
    ['FREQ=DAILY', '2024-01-05', '2024-01-01', '2024-01-05'],
  ])('finds the first of %s from %s on or after %s', (text, anchor, day, expected) => {
    expect(firstOccurrenceOnOrAfter(parseRRule(text), anchor, day)).toBe(expected)
  })

  it('finds the last occurrence since the anchor', () => {
    expect(lastOccurrenceOnOrBefore(quarterly, '2024-01-15', '2024-12-31')).toBe('2024-10-15')
    expect(lastOccurrenceOnOrBefore(quarterly, '2024-01-15', '2024-04-14')).toBe('2024-01-15')
    expect(lastOccurrenceOnOrBefore(quarterly, '2024-01-16', '2024-04-14')).toBeUndefined()
    expect(lastOccurrenceOnOrBefore(daily, '2024-01-15', '2024-01-14')).toBeUndefined()
  })

  it.each([
    'FREQ=DAILY;INTERVAL=1000000000',
    'FREQ=WEEKLY;INTERVAL=1e300;BYDAY=MO',
    'FREQ=MONTHLY;INTERVAL=1000000000;BYMONTHDAY=1',
    'FREQ=YEARLY;INTERVAL=1000000000;BYMONTH=1;BYMONTHDAY=1',
  ])('reports %s as having no next day', (text) => {
    const rule = parseRRule(text)
    expect(firstOccurrenceOnOrAfter(rule, '2024-01-01', '2024-01-01')).toBe('2024-01-01')
    expect(lastOccurrenceOnOrBefore(rule, '2024-01-01', '2024-06-01')).toBe('2024-01-01')
    expect(() => nextOccurrence(rule, '2024-01-01')).toThrow(
      new RRuleError('no next occurrence within horizon'),
    )
  })
})
