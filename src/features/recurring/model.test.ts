import { describe, expect, test } from 'vitest'
import type { RecurringTransactionRecord } from '@/data/schema/records'
import { recurringRecord } from '../../../testing/data/records'
import {
  nextShownDate,
  pendingOccurrence,
  type RecurringListRow,
  recurringGroups,
  sortRecurring,
} from './model'

type Template = Partial<RecurringTransactionRecord>

const TODAY = '2027-03-10'
const DAILY = 'FREQ=DAILY'

const row = (template: Template, fields: Partial<RecurringListRow> = {}): RecurringListRow => ({
  template: recurringRecord({ nextDate: TODAY, ...template }),
  title: 'Rent',
  ...fields,
})

describe('the days of a template', () => {
  test.for<[string, Template, string]>([
    ['overdue, on its next day', { nextDate: '2027-03-01' }, '2027-04-01'],
    ['due today again', { nextDate: '2027-03-03', rrule: 'FREQ=WEEKLY;BYDAY=WE' }, TODAY],
    [
      'in phase',
      { nextDate: '2027-03-03', rrule: 'FREQ=WEEKLY;INTERVAL=2;BYDAY=WE' },
      '2027-03-17',
    ],
    ['with an unreadable rule', { nextDate: '2027-03-01', rrule: 'FREQ=HOURLY' }, '2027-03-01'],
  ])('are shown: %s', ([, template, day]) => {
    expect(nextShownDate(recurringRecord(template), TODAY)).toBe(day)
  })

  test.for<[string, Template, Partial<RecurringListRow>, [day: string, more: number] | null]>([
    ['the oldest of three', { nextDate: '2027-03-08' }, {}, ['2027-03-08', 2]],
    ['today', {}, {}, [TODAY, 0]],
    ['nothing before its time', { nextDate: '2027-03-11' }, {}, null],
    ['nothing that posts itself', { nextDate: '2027-03-08', autoPost: true }, {}, null],
    ['nothing unreadable', { nextDate: '2027-03-08', rrule: 'FREQ=HOURLY' }, {}, null],
    [
      'nothing from before it was made',
      { nextDate: '2027-03-01', createdAt: new Date('2027-03-08T12:00:00Z') },
      {},
      ['2027-03-07', 3],
    ],
    [
      'nothing from before the user joined',
      { nextDate: '2027-03-01' },
      { joinedAt: new Date('2027-03-09T12:00:00Z'), joinedDay: '2027-03-09' },
      ['2027-03-09', 1],
    ],
  ])('wait for confirmation: %s', ([, template, fields, expected]) => {
    const pending = pendingOccurrence(row({ rrule: DAILY, ...template }, fields), TODAY)
    expect(pending && [pending.day, pending.more]).toEqual(expected)
  })
})

test('the next due comes first, then titles in the order of the language', () => {
  const ids = (locale: string) =>
    sortRecurring(
      [
        row({ id: 'later', nextDate: '2027-04-01' }, { title: 'A' }),
        row({ id: 'z', rrule: DAILY }, { title: 'Ёлка' }),
        row({ id: 'b', rrule: DAILY }, { title: 'жильё' }),
        row({ id: 'a', rrule: DAILY }, { title: 'жильё' }),
      ],
      TODAY,
      locale,
    ).map(({ template }) => template.id)
  expect(ids('ru')).toEqual(['z', 'a', 'b', 'later'])
})

describe('groups', () => {
  const rateOf = (from: string, to: string) => (`${from}${to}` === 'USDEUR' ? '0.5' : null)
  const groups = (rows: RecurringListRow[], mainCurrency: string | null = 'EUR') =>
    recurringGroups({ rows, mainCurrency, rateOf, today: TODAY, locale: 'en' })

  test('total what is due in 30 days, today included', () => {
    const shared = { type: 'contribution' } as const
    const { MAX_SAFE_INTEGER } = Number
    const all = groups([
      row({ rrule: 'FREQ=MONTHLY;BYMONTHDAY=8' }),
      row({ rrule: 'FREQ=MONTHLY;BYMONTHDAY=9' }),
      row({ rrule: 'FREQ=WEEKLY;BYDAY=WE', currency: 'USD', amount: 20 }),
      row({ rrule: DAILY, currency: 'GBP' }),
      row({ rrule: DAILY, amount: MAX_SAFE_INTEGER }),
      row({ rrule: 'FREQ=HOURLY', currency: 'GBP' }),
      row({ ...shared, rrule: DAILY }, { unavailable: true }),
      row({ type: 'income', rrule: DAILY, amount: 1 }),
    ])
    expect(all.map(({ kind, total, rows }) => [kind, total, rows.length])).toEqual([
      ['income', { amount: 30, currency: 'EUR', missing: 0 }, 1],
      // The 9th of April is the 31st day; five Wednesdays of 10 euros each are within.
      ['expense', { amount: 150, currency: 'EUR', missing: 2 }, 6],
      ['contribution', { amount: 0, currency: 'EUR', missing: 0 }, 1],
    ])
  })

  test('leave out no type that a newer version may write', () => {
    const unknown = row({ amount: 7 })
    Object.assign(unknown.template, { type: 'of a newer version' })
    expect(groups([unknown])).toMatchObject([
      { kind: 'contribution', total: { amount: 7 }, rows: [{}] },
    ])
  })

  test('have no total without a main currency, and do not exist without rows', () => {
    expect(groups([row({})], null)).toMatchObject([{ kind: 'expense', total: null, rows: [{}] }])
    expect(groups([])).toEqual([])
  })

  test('state an amount in the currency of its account too, where a rate is known', () => {
    const rows = [
      row({ id: 'a', currency: 'USD' }, { accountCurrency: 'EUR' }),
      row({ id: 'b', currency: 'GBP' }, { accountCurrency: 'EUR' }),
      row({ id: 'c' }, { accountCurrency: 'eur' }),
      row({ id: 'd', currency: 'USD' }),
    ]
    const approximate = groups(rows)[0]?.rows.map(({ approx }) => approx)
    expect(approximate).toEqual([{ amount: 50, currency: 'EUR' }, null, null, null])
  })
})
