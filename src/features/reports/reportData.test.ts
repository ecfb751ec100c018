import { expect, test } from 'vitest'
import { NO_PLANNED } from '@/data/budget/localDayMath'
import type { BudgetRecords } from '@/data/budget/useBudgetRecords'
import { allocation, march, spend } from '../../../testing/data/marchBudget'
import { transactionRecord } from '../../../testing/data/records'
import { reportOf, soundRecords } from './reportData'

/** What the service may send, whatever the record's type says. */
const damaged = <Row extends object>(row: Row, damage: Record<string, unknown>): Row =>
  Object.assign({ ...row }, damage)

const NOTHING: BudgetRecords = {
  periods: [],
  allocations: [],
  transactions: [],
  mainCurrency: 'EUR',
  plannedIn: () => NO_PLANNED,
}
const marchDays = { first: '2026-03-01', last: '2026-03-31' }

test.each<[string, Partial<BudgetRecords>, ReturnType<typeof soundRecords>['broken']]>([
  ['an intact period', { periods: [march()] }, []],
  ['a period without a currency', { periods: [damaged(march(), { currency: '' })] }, [marchDays]],
  [
    'a period that ends before it starts',
    { periods: [march({ periodStart: '2026-03-31', periodEnd: '2026-03-01' })] },
    [marchDays],
  ],
  ['a period without an end', { periods: [damaged(march(), { periodEnd: null })] }, [null]],
  [
    'an allocation of a known period',
    { periods: [march()], allocations: [damaged(allocation('fixed', 5), { carryOver: null })] },
    [marchDays],
  ],
  [
    'an allocation of a missing period',
    { allocations: [damaged(allocation('fixed', 5), { carryOver: null })] },
    [null],
  ],
  [
    'a transaction late in the evening',
    { transactions: [transactionRecord({ amount: 0, date: new Date(2026, 2, 5, 23, 30) })] },
    [{ first: '2026-03-05', last: '2026-03-05' }],
  ],
  [
    'transactions without a moment',
    {
      transactions: [
        transactionRecord({ date: new Date('no date') }),
        damaged(transactionRecord(), { date: null }),
      ],
    },
    [null, null],
  ],
])('the days of %s', (_, rows, spans) => {
  expect(soundRecords({ ...NOTHING, ...rows }).broken).toEqual(spans)
})

const report = (records: Partial<BudgetRecords>) =>
  reportOf(
    soundRecords({ ...NOTHING, ...records }),
    { kind: 'month', offset: -1, today: new Date(2026, 3, 9), weekStart: 'monday' },
    'personal',
    () => false,
  )

test('leaves damaged entries and those of another main currency out, and counts them apart', () => {
  const lastMinute = new Date(2026, 2, 31, 23, 59)
  const transactions = [
    spend(500, lastMinute),
    spend(70, new Date(2026, 3, 1)),
    spend(900, lastMinute, { contributionId: 'pair' }),
    spend(90, lastMinute, { mainCurrency: 'USD' }),
    spend(90, lastMinute, { currency: '' }),
    spend(90, new Date('no date')),
  ]
  expect(report({ periods: [march()], transactions })).toMatchObject({
    summary: { expense: 500, contributions: 900 },
    excluded: { otherMain: 1, broken: 1, undated: 1 },
  })
})

test('tells a damaged budget from none, in its own month only', () => {
  const lost = damaged(march(), { currency: null })
  const february = { periodStart: '2026-02-01', periodEnd: '2026-02-28' }
  expect(report({ periods: [lost] })?.budget).toBe('damaged')
  expect(report({ periods: [damaged(lost, february)] })?.budget).toBeNull()
})

test('writes nothing in a currency that it does not know', () => {
  expect(report({ mainCurrency: null })).toBeNull()
  expect(report({ periods: [march({ currency: 'XXQ' })] })).toBeNull()
})
