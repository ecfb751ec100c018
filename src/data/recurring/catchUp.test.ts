import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { localDayOf } from '@/i18n'
import { clearSession } from '@/services'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { answerOldRates } from '../../../testing/data/oldRates'
import { confirmRecurringOccurrence, createRecurringTransaction } from '../access/recurring'
import { findVisible } from '../access/rules'
import { softDeleteTransaction, transactionsQuery, updateTransaction } from '../access/transactions'
import { db, powerSync } from '../database'
import type { NewRecord } from '../schema/records'
import { runRecurringCatchUp } from './catchUp'

const TODAY = new Date(2026, 3, 10, 15)

let data: TestData
let accountId: string

beforeEach(async () => {
  data = await openTestData()
  accountId = (await data.add('accounts')).id
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

afterEach(async () => {
  vi.restoreAllMocks()
  await data.close()
})

/** An automatic expense on the 10th of each month. */
const addTemplate = (fields: Partial<NewRecord<'recurringTransactions'>> = {}) =>
  data.add('recurringTransactions', {
    accountId,
    autoPost: true,
    rrule: 'FREQ=MONTHLY;BYMONTHDAY=10',
    nextDate: '2026-02-10',
    ...fields,
  })

const nextDateOf = async ({ id }: { id: string }) =>
  (await findVisible(db, 'recurringTransactions', id))?.nextDate
const postedDates = async () =>
  (await transactionsQuery.list().execute()).map(({ date }) => date).reverse()

describe('an automatic expense', () => {
  it('posts every month that it owes, once', async () => {
    const template = await addTemplate({ note: 'rent' })
    await addTemplate({ autoPost: false })
    await addTemplate({ nextDate: '2026-04-11' })
    const result = await runRecurringCatchUp(TODAY)
    expect(result).toEqual({ posted: 3, advanced: 3, completed: true, blocked: [] })
    expect(await postedDates()).toEqual([
      new Date(2026, 1, 10, 12),
      new Date(2026, 2, 10, 12),
      new Date(2026, 3, 10, 12),
    ])
    expect(await transactionsQuery.list().execute()).toMatchObject(
      Array(3).fill({ recurringId: template.id, amount: 100, note: 'rent', accountId }),
    )
    expect(await nextDateOf(template)).toBe('2026-05-10')
    expect(await runRecurringCatchUp(TODAY)).toMatchObject({ posted: 0, advanced: 0 })
  })

  it('posts nothing from before it was made', async () => {
    const createdAt = new Date('2026-04-09T12:00:00Z')
    await addTemplate({ rrule: 'FREQ=DAILY', nextDate: '2025-04-10', createdAt })
    await runRecurringCatchUp(TODAY)
    expect(await postedDates()).toEqual([8, 9, 10].map((day) => new Date(2026, 3, day, 12)))
  })

  it('posts to a shared budget nothing for the time that its member was away', async () => {
    const spaceId = await data.addSpace()
    await db.updateTable('spaceMembers').set({ joinedDay: '2026-04-05' }).execute()
    const shared = { spaceId, accountId: (await data.add('accounts', { spaceId })).id }
    const weekly = await addTemplate({
      ...shared,
      rrule: 'FREQ=WEEKLY;BYDAY=WE',
      nextDate: '2026-02-04',
    })
    const monthly = await addTemplate({
      ...shared,
      rrule: 'FREQ=MONTHLY;BYMONTHDAY=20',
      nextDate: '2026-02-20',
    })
    expect(await runRecurringCatchUp(TODAY)).toMatchObject({ posted: 1, advanced: 3, blocked: [] })
    expect(await db.selectFrom('transactions').select('date').execute()).toEqual([
      { date: new Date(2026, 3, 8, 12) },
    ])
    expect([await nextDateOf(weekly), await nextDateOf(monthly)]).toEqual([
      '2026-04-15',
      '2026-04-20',
    ])
  })

  it('leaves the rest of a long absence to the next pass', async () => {
    const daily = await addTemplate({ rrule: 'FREQ=DAILY', nextDate: '2026-01-01' })
    const now = new Date(2026, 3, 12)
    expect(await runRecurringCatchUp(now)).toMatchObject({
      posted: 100,
      blocked: [{ templateId: daily.id, reason: 'backlog', stuckAt: '2026-04-11' }],
    })
    expect(await runRecurringCatchUp(now)).toMatchObject({ posted: 2, blocked: [] })
  })

  it('does not post a day again that the user entered or deleted', async () => {
    const template = await addTemplate()
    const entered = new Date(2026, 1, 10, 9)
    await data.add('transactions', { recurringId: template.id, date: entered })
    expect(await runRecurringCatchUp(new Date(2026, 1, 10))).toMatchObject({ posted: 0 })
    expect(await nextDateOf(template)).toBe('2026-03-10')

    await runRecurringCatchUp(TODAY)
    const [latest] = await transactionsQuery.list().execute()
    await softDeleteTransaction(latest?.id ?? '')
    await db.updateTable('recurringTransactions').set({ nextDate: '2026-04-10' }).execute()
    expect(await runRecurringCatchUp(TODAY)).toMatchObject({ posted: 0, advanced: 1 })
  })

  it('posts a day to which the user has moved what was posted or confirmed for another', async () => {
    const template = await addTemplate()
    const march = new Date(2026, 2, 10)
    const entry = { type: 'expense', amount: 90, currency: 'EUR', fxRate: '1', accountId } as const
    await confirmRecurringOccurrence(template.id, '2026-02-10', { ...entry, date: march })
    expect(await runRecurringCatchUp(march)).toMatchObject({ posted: 1 })

    for (const { id } of await transactionsQuery.list().execute()) {
      await updateTransaction(id, { date: new Date(2026, 3, 10) })
    }
    expect(await runRecurringCatchUp(TODAY)).toMatchObject({ posted: 1 })
  })

  it('posts in the currency of its account at the rate of the day, while there is one', async () => {
    await data.add('fxRates', { date: '2026-03-24', perUsd: '0.8' })
    const template = await addTemplate({
      currency: 'USD',
      rrule: 'FREQ=WEEKLY;BYDAY=TU',
      nextDate: '2026-03-24',
    })
    const { posted, blocked } = await runRecurringCatchUp(TODAY)
    expect(posted).toBe(2)
    expect(blocked).toMatchObject([
      { reason: 'no-rate', stuckAt: '2026-04-07', message: 'нет курса USD -> EUR на 2026-04-07' },
    ])
    expect(await transactionsQuery.list().execute()).toMatchObject(
      Array(2).fill({ amount: 80, currency: 'EUR', originalAmount: 100, originalCurrency: 'USD' }),
    )
    expect(await nextDateOf(template)).toBe('2026-04-07')
  })
})

it('reminds a member of nothing that came due while they were away', async () => {
  const spaceId = await data.addSpace()
  await db.updateTable('spaceMembers').set({ joinedDay: '2026-04-05' }).execute()
  const weekly = { autoPost: false, rrule: 'FREQ=WEEKLY;BYDAY=WE', nextDate: '2026-02-04' }
  const shared = await addTemplate({ ...weekly, spaceId })
  const personal = await addTemplate(weekly)
  await addTemplate({ ...weekly, spaceId, rrule: 'FREQ=NEVER' })
  expect(await runRecurringCatchUp(TODAY)).toMatchObject({ posted: 0, advanced: 1, blocked: [] })
  expect([await nextDateOf(shared), await nextDateOf(personal)]).toEqual([
    '2026-04-08',
    '2026-02-04',
  ])
})

it('stops only the template that can not post, and names the reason', async () => {
  const income = await data.add('categories', { type: 'income' })
  const deleted = await data.add('categories', { deletedAt: new Date() })
  const deletedSpace = await data.addSpace({ deletedAt: new Date() })
  const newerSpace = await data.addSpace({ currency: 'XYZ' })
  const dollars = await data.add('accounts', { currency: 'USD' })
  await data.add('fxRateOverrides', { rate: '0.5' })
  const stuck = {
    'missing-account': { accountId: 'gone' },
    'missing-category': { categoryId: deleted.id },
    'category-type': { categoryId: income.id },
    'invalid-rrule': { rrule: 'FREQ=NEVER' },
    'space-unavailable': { spaceId: deletedSpace },
    'no-rate': { spaceId: newerSpace },
    'invalid-data': { accountId: dollars.id, currency: 'USD', amount: Number.MAX_SAFE_INTEGER },
  }
  const expected = []
  for (const [reason, fields] of Object.entries(stuck)) {
    const { id } = await addTemplate(fields)
    expected.push({ templateId: id, reason, stuckAt: '2026-02-10' })
  }
  await addTemplate({ accountId: 'gone too' })
  const { id: damaged } = await addTemplate()
  const damage = 'UPDATE recurring_transactions SET currency = NULL WHERE id = ?'
  await powerSync.execute(damage, [damaged])
  await addTemplate({ nextDate: '2026-03-10' })

  const { posted, completed, blocked } = await runRecurringCatchUp(TODAY)
  expect({ posted, completed }).toEqual({ posted: 2, completed: true })
  expect(blocked).toMatchObject([
    ...expected,
    { reason: 'missing-account' },
    { templateId: damaged, reason: 'invalid-data' },
  ])
  expect(blocked[0]?.ref).toEqual({ table: 'accounts', id: 'gone' })
  expect(console.warn).toHaveBeenCalledWith(
    expect.stringContaining('заблокировано шаблонов: 9, причины: missing-account 2, '),
  )
  expect(console.warn).toHaveBeenCalledTimes(8)
})

describe('a template that changes while a pass waits for an old rate', () => {
  afterEach(() => clearSession())

  it.each<[string, Partial<NewRecord<'recurringTransactions'>>]>([
    ['another amount', { amount: 500 }],
    ['asking first', { autoPost: false }],
    ['a later date', { nextDate: '2026-05-10' }],
    ['deleted', { deletedAt: new Date() }],
  ])('posts nothing as it was: %s', async (_, change) => {
    const { id } = await addTemplate({ currency: 'USD', nextDate: '2026-01-10' })
    const other = await addTemplate({ nextDate: '2026-04-10' })
    const service = await answerOldRates(data, () =>
      db.updateTable('recurringTransactions').set(change).where('id', '=', id).execute(),
    )
    const result = await runRecurringCatchUp(TODAY)
    expect(service.calls).toHaveLength(1)
    expect(result).toEqual({ posted: 1, advanced: 1, completed: true, blocked: [] })
    expect(await transactionsQuery.list().execute()).toMatchObject([{ recurringId: other.id }])
  })
})

it('posts a new template at once without an account, else once the service has it', async () => {
  const rent = {
    type: 'expense',
    amount: 100,
    currency: 'EUR',
    accountId,
    rrule: 'FREQ=DAILY',
    autoPost: true,
  } as const
  const now = new Date()
  const nextDate = localDayOf(now)
  await createRecurringTransaction({ ...rent, nextDate })
  expect(await runRecurringCatchUp(now)).toMatchObject({ posted: 1, blocked: [] })

  await db.insertInto('localUser').values({ id: 'current', boundUserId: data.ownerId }).execute()
  await createRecurringTransaction({ ...rent, nextDate })
  expect(await runRecurringCatchUp(now)).toMatchObject({
    posted: 0,
    blocked: [{ reason: 'pending-edit', stuckAt: nextDate }],
  })
})

it("waits for the owner's settings", async () => {
  await addTemplate()
  await db.deleteFrom('userSettings').execute()
  const result = await runRecurringCatchUp(TODAY)
  expect(result).toEqual({ posted: 0, advanced: 0, completed: false, blocked: [] })
  expect(await transactionsQuery.list().execute()).toEqual([])
})
