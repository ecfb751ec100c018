import { expect, test } from 'vitest'
import type { TransactionRecord } from '@/data/schema/records'
import { transactionRecord } from '../../../../testing/data/records'
import { activityView } from './activityView'
import { EMPTY_FILTER, type TxFilter } from './filter'
import { groupByDay } from './groups'

const transfer = {
  type: 'transfer',
  transferAccountId: 'savings',
  transferAmount: 100,
  transferFxRate: '1',
} as const

/** Rows of 2026-05-DD, the newest first, searched by their notes. */
const view = (
  rows: readonly (Partial<TransactionRecord> & { day: number })[],
  filter: Partial<TxFilter> = {},
  currency: string | null = 'EUR',
) =>
  activityView(
    groupByDay(
      rows.map(({ day, ...fields }) =>
        transactionRecord({ date: new Date(2026, 4, day, 12), ...fields }),
      ),
    ),
    { ...EMPTY_FILTER, ...filter },
    ({ note }) => [note, undefined],
    currency,
  )

test('days begin and end at local midnight, and transfers add nothing to them', () => {
  const { days, found } = view([
    { day: 3, date: new Date(2026, 4, 3, 0, 1), type: 'income', amountMain: 250 },
    { day: 2, date: new Date(2026, 4, 2, 23, 59), amountMain: 100 },
    { day: 2, type: 'income', amountMain: 30 },
    { day: 1, ...transfer },
  ])
  expect(days.map(({ dayKey, total }) => [dayKey, total])).toEqual([
    ['2026-05-03', 250],
    ['2026-05-02', -70],
    ['2026-05-01', 0],
  ])
  expect(found).toBeNull()
})

test('what a repeat posts before noon stands where it was posted, and never on another day', () => {
  const at = (day: number, hour: number, second = 0) => new Date(2026, 4, day, hour, 0, second)
  const rent = { recurringId: 'rent' }
  const { days } = view([
    { day: 3, note: 'share', contributionId: 'pair', createdAt: at(3, 7) },
    { day: 3, note: 'rent', ...rent, createdAt: at(3, 8) },
    // The form was opened right before the rent was posted.
    { day: 3, note: 'coffee', date: at(3, 8, -5), createdAt: at(3, 8, 20) },
    { day: 3, note: 'night bus', date: at(3, 1) },
    // Dinner was paid for in advance, at an hour that its user has chosen.
    { day: 2, note: 'dinner', date: at(2, 20), createdAt: at(2, 9) },
    { day: 2, note: 'posted late', ...rent, createdAt: at(3, 8) },
    { day: 2, note: 'posted at the other end of the world', ...rent, createdAt: at(1, 23) },
    { day: 2, note: 'breakfast', date: at(2, 10) },
  ])
  expect(days.map(({ transactions }) => transactions.map(({ note }) => note))).toEqual([
    ['coffee', 'rent', 'share', 'night bus'],
    ['dinner', 'posted late', 'posted at the other end of the world', 'breakfast'],
  ])
})

test('after a change of the main currency, a day booked in the old one has no total', () => {
  const old = { amountMain: 980_000, mainCurrency: 'RUB' }
  const { days, summary } = view([
    { day: 3, ...transfer, ...old },
    { day: 2, ...old },
    { day: 2 },
    { day: 1, mainCurrency: 'eur' },
  ])
  expect(days.map(({ total }) => total)).toEqual([0, null, -100])
  expect(summary).toMatchObject({ expense: 100, otherMain: 2 })
  expect(view([{ day: 1 }], {}, null)).toMatchObject({ days: [{ total: null }], summary: null })
})

test.for([
  [{ query: ' ЁЛК' }, ['Ёлка', 'берёзы и елки'], 2],
  [{ query: 'ЕЛК', kind: 'income' }, ['берёзы и елки'], 1],
  [{ kind: 'transfer' }, [null], 1],
  [{ query: 'coffee' }, [], 0],
  [{ query: '  ' }, ['Ёлка', 'берёзы и елки', null], null],
] as const)('%o finds %o', ([filter, notes, found]) => {
  const shown = view(
    [
      { day: 3, note: 'Ёлка' },
      { day: 2, note: 'берёзы и елки', type: 'income', contributionId: 'pair' },
      { day: 2, ...transfer },
    ],
    filter,
  )
  expect(shown.days.flatMap((day) => day.transactions.map(({ note }) => note))).toEqual(notes)
  expect(shown.found).toBe(found)
  // The summary is of what is shown, and a contribution is no income.
  const contributed = notes.some((note) => note === 'берёзы и елки')
  expect(shown.summary).toMatchObject({ income: 0, contributions: contributed ? 100 : 0 })
  expect(shown.days.every(({ total }) => (total === null) === (found !== null))).toBe(true)
})
