import { afterEach, expect, test, vi } from 'vitest'
import {
  allocation,
  budgetOf,
  common,
  march,
  spend,
  TODAY,
} from '../../../testing/data/marchBudget'
import type { RecurringTransactionRecord } from '../schema/records'
import { budgetChainOf, budgetPlanned, runningBudget, splitReserveLiveSets } from './budget'
import { NO_PLANNED, periodSpent } from './localDayMath'
import { monthsOf } from './months'

const february = march({ id: 'february', periodStart: '2026-02-01', periodEnd: '2026-02-28' })

afterEach(() => vi.unstubAllEnvs())

test('without a main currency, and before the month has one, there is no budget', () => {
  const running = (currency: string | null, periods = [march()]) =>
    runningBudget(budgetChainOf(periods, [], [], TODAY), currency, TODAY, () => NO_PLANNED)

  expect(running('????', [])).toEqual({ status: 'no-currency', unknown: '????' })
  expect(running('', [])).toEqual({ status: 'no-currency' })
  expect(running('eur', [february, march({ periodStart: '2026-3-01' })])).toEqual({
    status: 'no-month',
    excluded: { periods: 1, allocations: 0, transactions: 0 },
  })
  expect(running('usd')).toMatchObject({ status: 'ready', value: { mainCurrency: 'USD' } })
})

test('an expense counts on its local day, whatever the day in Greenwich', () => {
  vi.stubEnv('TZ', 'America/New_York')
  const lastEvening = new Date('2026-04-01T03:30:00Z')
  const eveningBefore = new Date('2026-03-01T04:30:00Z')
  expect(budgetOf([spend(70, lastEvening), spend(5, eveningBefore)]).spent).toBe(70)
})

test('after a flight expenses count on the days of the new place', () => {
  const firstNight = new Date('2026-03-01T00:30+01:00')
  const records = [[march()], [], [spend(70, firstNight)]] as const
  const spentIn = (timeZone: string) => {
    vi.stubEnv('TZ', timeZone)
    return periodSpent(monthsOf(records, TODAY).chain)
  }
  expect(spentIn('Europe/Berlin')).toBe(70)
  expect(spentIn('America/New_York')).toBe(0)
})

test('damaged records are left out and counted', () => {
  const { spent, excluded } = budgetOf([spend(70), spend(30, TODAY, { amount: 0 })])
  expect(spent).toBe(70)
  expect(excluded).toEqual({ periods: 0, allocations: 0, transactions: 1 })
})

test('a month keeps its currency, and its answers tell how many expenses they leave out', () => {
  const inDollars = (date = TODAY) => spend(900, date, { mainCurrency: 'USD' })
  const { spent, otherMain, canSpend } = budgetOf([
    spend(70),
    inDollars(),
    inDollars(),
    inDollars(new Date(2026, 2, 31, 23, 30)),
    inDollars(new Date(2026, 1, 28)),
    spend(900, TODAY, { mainCurrency: 'USD', type: 'income' }),
  ])
  expect([spent, otherMain]).toEqual([70, 3])
  expect(canSpend(500, '')).toMatchObject({ verdict: 'YES', otherMain: 3 })
})

test('plans may reach the limit, not pass it', () => {
  const plan = [allocation('fixed', 400), allocation('discretionary', null)]
  const { overLimit, pool } = budgetOf([], { allocations: [...plan, allocation('flexible', 600)] })
  expect({ overLimit, pool }).toEqual({ overLimit: false, pool: 0 })
  expect(budgetOf([], { allocations: [...plan, allocation('flexible', 601)] }).overLimit).toBe(true)
  expect(budgetOf([], { allocations: plan, totalLimit: null }).overLimit).toBe(false)
})

test('money is set aside only for templates that rest on what still exists', () => {
  const live = splitReserveLiveSets([
    { kind: 'account', id: 'card', spaceId: null },
    { kind: 'category', id: 'rent', spaceId: null },
    { kind: 'member', id: 'me', spaceId: 'home' },
    { kind: 'member', id: 'nobody', spaceId: null },
  ])
  const template = (fields: Partial<RecurringTransactionRecord>): RecurringTransactionRecord => ({
    ...common,
    id: 'template',
    type: 'expense',
    amount: 300,
    currency: 'EUR',
    accountId: 'card',
    categoryId: 'rent',
    note: null,
    rrule: 'FREQ=MONTHLY;BYMONTHDAY=25',
    nextDate: '2026-03-25',
    autoPost: true,
    targetAccountId: null,
    agreementSpaceId: null,
    ...fields,
  })
  const planned = budgetPlanned({
    templates: [
      template({ id: 'mine' }),
      template({ id: 'shared', spaceId: 'home' }),
      template({ id: 'left the space', spaceId: 'home', userId: 'former' }),
      template({ id: 'account deleted', accountId: 'old' }),
      Object.assign(template({ id: 'damaged' }), { currency: null }),
      template({ id: 'next month', nextDate: '2026-04-25' }),
      template({ id: 'no rate', currency: 'GBP' }),
      template({
        id: 'contribution',
        type: 'contribution',
        categoryId: null,
        targetAccountId: 'joint',
        currency: 'USD',
      }),
    ],
    spaceAccounts: [{ id: 'joint', spaceName: 'Home', joinedAt: null, joinedDay: null }],
    live,
    today: TODAY,
    period: march(),
    rateOf: (from) => (from === 'USD' ? '0.5' : null),
    contributionCategoryId: 'given',
  })
  expect(planned.items.map(({ templateId }) => templateId)).toEqual([
    'mine',
    'shared',
    'contribution',
  ])
  expect(planned.obligations.at(-1)).toMatchObject({ categoryId: 'given', amountMain: 150 })
  expect(planned.withoutRate).toBe(1)
})
