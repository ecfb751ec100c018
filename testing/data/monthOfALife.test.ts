import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createAccount } from '@/data/access/accounts'
import {
  createBudgetAllocation,
  findOrCreateCurrentMonthlyPeriod,
  updateBudgetPeriod,
} from '@/data/access/budget'
import {
  confirmRecurringOccurrence,
  createRecurringTransaction,
  skipRecurringOccurrence,
} from '@/data/access/recurring'
import { softDelete } from '@/data/access/rules'
import { updateUserSettings } from '@/data/access/settings'
import { createTransaction } from '@/data/access/transactions'
import { db } from '@/data/database'
import { ensureOwner } from '@/data/owner/owner'
import { setFxRateOverride } from '@/data/rates/overrides'
import { runRecurringCatchUpOnce } from '@/data/recurring/runner'
import { autoseedRowIds, seedIfEmpty } from '@/data/seeding/seed'
import { appNow, localDayOf } from '@/i18n'
import { budgetFigures, moneyFigures } from './figures'
import { openTestData, type TestData } from './fixture'
import { createUploadLog } from './uploadLog'

let data: TestData

beforeEach(async () => {
  // Here a day begins while Greenwich still has the one before, and the 29th has 23 hours.
  vi.stubEnv('TZ', 'Europe/Belgrade')
  vi.useFakeTimers({ toFake: ['Date'] })
  data = await openTestData({ owner: null })
})
afterEach(async () => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
  vi.unstubAllGlobals()
  await data.close()
})

/** Lets it be a moment of March 2026; the 32nd is the first of April. */
const itIsMarch = (day: number, hour = 12, minute = 0) =>
  vi.setSystemTime(new Date(2026, 2, day, hour, minute))

test.each([
  ['en-IE', 'My accounts', 'Groceries'],
  ['ru-EE', 'Мои счета', 'Продукты'],
])('a month with Kavro in %s, without an account', async (language, groupName, groceriesName) => {
  // The first start.
  itIsMarch(1)
  const { named, queued } = createUploadLog(data)
  vi.stubGlobal('navigator', { languages: [language] })
  const { userId } = await ensureOwner()
  await seedIfEmpty()
  const march = named('March', await findOrCreateCurrentMonthlyPeriod(appNow()))

  const seeds = await autoseedRowIds(userId)
  for (const [key, id] of [...seeds.groups, ...seeds.categories]) named(key, { id })
  const category = (key: string) => seeds.categories.get(key) ?? ''
  const firstRows = await queued()
  expect(firstRows).toHaveLength(31)
  expect(firstRows.slice(0, 2)).toMatchObject([
    { PUT: 'user_settings', main_currency: 'EUR', locale: language.slice(0, 2) },
    { PUT: 'account_groups', name: groupName },
  ])
  expect(firstRows).toContainEqual(expect.objectContaining({ name: groceriesName, sort_order: 1 }))
  expect(firstRows.at(-1)).toEqual({
    PUT: 'budget_periods',
    period_type: 'monthly',
    period_start: '2026-03-01',
    period_end: '2026-03-31',
    currency: 'EUR',
  })

  // Three accounts: 1,000 + 20,000 × 0.01 + 500 × 0.8 = 1,600 euros.
  const groupId = seeds.groups.get('default') ?? ''
  const open = async (name: string, currency: string, initialBalance: number, rate?: string) =>
    named(
      name,
      await createAccount({
        groupId,
        name,
        type: 'bank',
        currency,
        initialBalance,
        initialFxRate: rate,
      }),
    )
  const card = await open('card', 'EUR', 1_000_00)
  const cash = await open('cash', 'RSD', 20_000_00, '0.01')
  const savings = await open('savings', 'USD', 500_00, '0.8')
  const account = { group_id: 'default', type: 'bank', archived: 0, sort_order: 0 }
  expect(await queued()).toMatchObject([
    { PUT: 'accounts', ...account, name: 'card', initial_balance_main: 1_000_00 },
    { PUT: 'accounts', ...account, name: 'cash', initial_balance_main: 200_00 },
    { PUT: 'accounts', ...account, name: 'savings', initial_balance_main: 400_00 },
  ])
  const start = { card: 1_000_00, cash: 20_000_00, savings: 500_00, total: 1_600_00, main: 'EUR' }
  expect(await moneyFigures()).toEqual(start)

  // A limit of 1,000, of which 400 are for the rent, and 300 planned for groceries.
  const groceries = category('groceries')
  const plan = async (periodId: string, key: string, plannedAmount: number) =>
    createBudgetAllocation({
      budgetPeriodId: periodId,
      categoryId: category(key),
      plannedAmount,
      kind: key === 'housing' ? 'fixed' : 'flexible',
    })
  await updateBudgetPeriod(march.id, { totalLimit: 1_000_00 })
  await plan(march.id, 'housing', 400_00)
  await plan(march.id, 'groceries', 300_00)
  const allocation = { PUT: 'budget_allocations', budget_period_id: 'March', carry_over: 1 }
  expect(await queued()).toEqual([
    { PATCH: 'budget_periods', row: 'March', total_limit: 1_000_00 },
    { ...allocation, category_id: 'housing', planned_amount: 400_00, kind: 'fixed' },
    { ...allocation, category_id: 'groceries', planned_amount: 300_00, kind: 'flexible' },
  ])
  expect(await budgetFigures(groceries)).toMatchObject({ spent: 0, free: 600_00, envelope: 300_00 })

  // Groceries for 45, 100 changed into dinars, and a game for 50 dollars, paid with the card.
  itIsMarch(3)
  const spend = (amount: number, key: string, more = {}) =>
    createTransaction({
      type: 'expense',
      amount,
      currency: 'EUR',
      fxRate: '1',
      accountId: card.id,
      categoryId: category(key),
      date: appNow(),
      ...more,
    })
  await spend(45_00, 'groceries')
  await createTransaction({
    type: 'transfer',
    amount: 100_00,
    currency: 'EUR',
    fxRate: '1',
    accountId: card.id,
    transferAccountId: cash.id,
    transferAmount: 10_000_00,
    transferFxRate: '100',
    date: appNow(),
  })
  await spend(40_00, 'leisure', { original: { amount: 50_00, currency: 'USD', fxRate: '0.8' } })
  const inEuros = (amount: number) => ({
    amount,
    currency: 'EUR',
    amount_main: amount,
    main_currency: 'EUR',
    fx_rate: '1',
    account_id: 'card',
    tags: '[]',
  })
  const expense = { PUT: 'transactions', type: 'expense' }
  expect(await queued()).toEqual([
    { ...expense, ...inEuros(45_00), category_id: 'groceries', date: '2026-03-03' },
    {
      PUT: 'transactions',
      type: 'transfer',
      ...inEuros(100_00),
      transfer_account_id: 'cash',
      transfer_amount: 10_000_00,
      transfer_fx_rate: '100',
      date: '2026-03-03',
    },
    {
      ...expense,
      ...inEuros(40_00),
      original_amount: 50_00,
      original_currency: 'USD',
      original_fx_rate: '0.8',
      category_id: 'leisure',
      date: '2026-03-03',
    },
  ])
  expect(await moneyFigures()).toEqual({ ...start, card: 815_00, cash: 30_000_00, total: 1_515_00 })
  expect(await budgetFigures(groceries)).toMatchObject({
    spent: 85_00,
    free: 515_00,
    envelope: 255_00,
  })

  // A salary and a rent in dinars that post themselves, a gym and a phone that ask first.
  await setFxRateOverride('EUR', 'RSD', '100')
  const repeat = async (key: string, day: number, amount: number, more = {}) =>
    named(
      `every ${key}`,
      await createRecurringTransaction({
        type: 'expense',
        amount,
        currency: 'EUR',
        accountId: card.id,
        categoryId: category(key),
        rrule: `FREQ=MONTHLY;BYMONTHDAY=${day}`,
        nextDate: localDayOf(new Date(2026, 2, day)),
        ...more,
      }),
    )
  await repeat('salary', 5, 2_000_00, { type: 'income', autoPost: true })
  await repeat('housing', 10, 40_000_00, { currency: 'RSD', autoPost: true })
  const gym = await repeat('sport', 12, 30_00)
  const phone = await repeat('mobile', 13, 15_00)
  expect((await queued()).map((entry) => entry.PUT)).toEqual([
    'fx_rate_overrides',
    ...Array(4).fill('recurring_transactions'),
  ])

  itIsMarch(11)
  expect(await runRecurringCatchUpOnce()).toMatchObject({ posted: 2, advanced: 2, blocked: [] })
  const moved = { PATCH: 'recurring_transactions' }
  expect(await queued()).toEqual([
    {
      PUT: 'transactions',
      type: 'income',
      ...inEuros(2_000_00),
      category_id: 'salary',
      date: '2026-03-05',
      recurring_id: 'every salary',
    },
    { ...moved, row: 'every salary', next_date: '2026-04-05' },
    {
      ...expense,
      ...inEuros(400_00),
      original_amount: 40_000_00,
      original_currency: 'RSD',
      original_fx_rate: '0.01',
      category_id: 'housing',
      date: '2026-03-10',
      recurring_id: 'every housing',
    },
    { ...moved, row: 'every housing', next_date: '2026-04-10' },
  ])
  expect(await moneyFigures()).toMatchObject({ card: 2_415_00, total: 3_115_00 })
  expect(await budgetFigures(groceries)).toMatchObject({ spent: 485_00, free: 515_00 })

  // The gym was dearer this time; the phone costs nothing this month.
  itIsMarch(13)
  const { accountId, categoryId } = gym
  const visit = { type: 'expense', amount: 35_00, currency: 'EUR', fxRate: '1' } as const
  const date = new Date(2026, 2, 12)
  await confirmRecurringOccurrence(gym.id, '2026-03-12', { ...visit, accountId, categoryId, date })
  await skipRecurringOccurrence(phone.id, '2026-03-13')
  expect(await queued()).toEqual([
    {
      ...expense,
      ...inEuros(35_00),
      category_id: 'sport',
      date: '2026-03-12',
      recurring_id: 'every sport',
    },
    { ...moved, row: 'every sport', next_date: '2026-04-12' },
    { ...moved, row: 'every mobile', next_date: '2026-04-13' },
  ])
  expect(await moneyFigures()).toMatchObject({ card: 2_380_00, total: 3_080_00 })

  // The last groceries of March, late at night, leave 235 of their envelope to April.
  itIsMarch(31, 23, 30)
  await spend(20_00, 'groceries')
  expect(await budgetFigures(groceries)).toMatchObject({
    spent: 540_00,
    free: 460_00,
    envelope: 235_00,
  })
  itIsMarch(32, 0, 30)
  const april = named('April', await findOrCreateCurrentMonthlyPeriod(appNow()))
  await updateBudgetPeriod(april.id, { totalLimit: 900_00 })
  await plan(april.id, 'groceries', 300_00)
  expect(await queued()).toMatchObject([
    { ...expense, amount: 20_00, date: '2026-03-31' },
    { PUT: 'budget_periods', period_start: '2026-04-01', period_end: '2026-04-30' },
    { PATCH: 'budget_periods', row: 'April', total_limit: 900_00 },
    { PUT: 'budget_allocations', budget_period_id: 'April', category_id: 'groceries' },
  ])
  const unspent = { spent: 0, free: 900_00, envelope: 535_00 }
  expect(await budgetFigures(groceries)).toEqual({ ...unspent, currency: 'EUR' })

  // With dollars as the main currency, only what was priced in them adds up. April goes along.
  await updateUserSettings({ mainCurrency: 'USD' })
  expect(await queued()).toEqual([
    { PATCH: 'user_settings', main_currency: 'USD' },
    { PATCH: 'budget_periods', row: 'April', currency: 'USD' },
  ])
  await spend(8_00, 'groceries', { fxRate: '1.25' })
  expect(await queued()).toMatchObject([{ ...expense, amount: 8_00, amount_main: 10_00 }])
  const end = { card: 2_352_00, cash: 30_000_00, savings: 500_00, main: 'USD' }
  expect(await moneyFigures()).toEqual({ ...end, total: 490_00 })
  expect(await budgetFigures(groceries)).toMatchObject({
    currency: 'USD',
    spent: 10_00,
    free: 890_00,
  })

  // The savings account was closed.
  await softDelete(db, 'accounts', savings.id)
  expect(await queued()).toEqual([{ PATCH: 'accounts', row: 'savings', deleted_at: '2026-04-01' }])
  expect(await moneyFigures()).toEqual({
    card: 2_352_00,
    cash: 30_000_00,
    total: -10_00,
    main: 'USD',
  })
})
