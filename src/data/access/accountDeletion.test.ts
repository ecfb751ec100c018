import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db } from '../database'
import type { AccountRecord, NewRecord } from '../schema/records'
import { archiveAccount, planAccountArchive, unarchiveAccount } from './accountArchive'
import {
  type AccountDeletion,
  AccountDeletionPlanChangedError,
  deleteAccount,
  planAccountDeletion,
} from './accountDeletion'

let data: TestData
let card: AccountRecord

beforeEach(async () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 10, 12), toFake: ['Date'] })
  data = await openTestData({ mainCurrency: 'USD' })
  card = await data.add('accounts', {
    name: 'Card',
    currency: 'EUR',
    initialBalance: 10_000,
    initialFxRate: '1.1',
    initialBalanceMain: 11_000,
    initialMainCurrency: 'USD',
  })
})
afterEach(async () => {
  vi.useRealTimers()
  await data.close()
})

const spend = (fields: Partial<NewRecord<'transactions'>> = {}) =>
  data.add('transactions', {
    accountId: card.id,
    amount: 1_000,
    amountMain: 1_200,
    mainCurrency: 'USD',
    date: new Date(2026, 2, 5),
    ...fields,
  })

const transfer = (from: string, to: string, amount: number, credited: number) =>
  spend({
    type: 'transfer',
    accountId: from,
    transferAccountId: to,
    amount,
    transferAmount: credited,
    transferFxRate: '1',
  })

async function planned(): Promise<AccountDeletion> {
  const plan = await planAccountDeletion(card.id)
  if (plan.blockedBy) throw new Error(plan.blockedBy)
  return plan
}

const liveRows = async () => {
  const tables = ['accounts', 'transactions', 'recurringTransactions'] as const
  const rows = await Promise.all(
    tables.map((table) =>
      db.selectFrom(table).select('id').where('deletedAt', 'is', null).execute(),
    ),
  )
  return rows.flat().map(({ id }) => id)
}

test('an account goes with all that was entered on it, and the plan names what changes', async () => {
  const cash = await data.add('accounts', { name: 'Cash', currency: 'RUB' })
  const savings = await data.add('accounts', { name: 'Bank', currency: 'jpy' })
  const lunch = await spend()
  const toCash = await transfer(card.id, cash.id, 500, 45_000)
  const moreToCash = await transfer(card.id, cash.id, 300, 27_000)
  const fromSavings = await transfer(savings.id, card.id, 700, 600)
  const rent = await data.add('recurringTransactions', { accountId: card.id })
  const into = await data.add('recurringTransactions', {
    type: 'contribution',
    accountId: cash.id,
    targetAccountId: card.id,
  })
  const deleted = await spend({ deletedAt: new Date() })

  const plan = await planned()
  expect(plan).toMatchObject({
    transactionIds: [lunch, toCash, moreToCash, fromSavings].map(({ id }) => id).sort(),
    templateIds: [rent.id],
    transfers: [
      { name: 'Bank', count: 1, balanceChange: { amount: 700, currency: 'JPY' } },
      { name: 'Cash', count: 2, balanceChange: { amount: -72_000, currency: 'RUB' } },
    ],
    balance: { amount: 10_000 - 1_000 - 500 - 300 + 600, currency: 'EUR' },
    totalChange: { amount: -11_000 + 1_200, currency: 'USD' },
  })

  await deleteAccount(plan)
  expect((await liveRows()).sort()).toEqual([cash.id, savings.id, into.id].sort())
  expect(deleted.deletedAt).not.toBeNull()
  expect(await data.queue()).toHaveLength(6)
})

test('every row is deleted at one moment, and each is changed later than before', async () => {
  const tomorrow = new Date(2026, 2, 11)
  await spend({ updatedAt: tomorrow })
  await spend()
  await deleteAccount(await planned())
  const rows = await db.selectFrom('transactions').select(['deletedAt', 'updatedAt']).execute()
  const now = new Date()
  expect(rows).toHaveLength(2)
  expect(rows).toContainEqual({ deletedAt: now, updatedAt: now })
  expect(rows).toContainEqual({ deletedAt: now, updatedAt: new Date(tomorrow.getTime() + 1) })
})

test.for<[string, () => Promise<unknown>]>([
  ['a new transaction', () => spend()],
  ['a corrected balance', () => db.updateTable('accounts').set({ initialBalance: 5 }).execute()],
  [
    'a new main currency',
    () => db.updateTable('userSettings').set({ mainCurrency: 'EUR' }).execute(),
  ],
  [
    'a deletion elsewhere',
    () => db.updateTable('transactions').set({ deletedAt: new Date() }).execute(),
  ],
])('%s since the confirmation stops the deletion', async ([, change]) => {
  await spend()
  const plan = await planned()
  await change()
  const before = await liveRows()
  await expect(deleteAccount(plan)).rejects.toThrow(AccountDeletionPlanChangedError)
  expect(await liveRows()).toEqual(before)
})

test('only spending on a day of a finished period changes the past', async () => {
  await data.add('budgetPeriods', { periodStart: '2026-02-01', periodEnd: '2026-02-28' })
  await data.add('budgetPeriods', { periodStart: '2026-03-01', periodEnd: '2026-03-10' })
  const cash = await data.add('accounts')
  const { id } = await transfer(card.id, cash.id, 1, 1)
  await db
    .updateTable('transactions')
    .set({ date: new Date(2026, 1, 28) })
    .where('id', '=', id)
    .execute()
  await spend()
  const plan = await planned()
  expect(plan.pastPeriods).toBe(false)

  vi.setSystemTime(new Date(2026, 2, 11))
  expect(await planned()).toMatchObject({ pastPeriods: true })
  await expect(deleteAccount(plan)).rejects.toThrow(AccountDeletionPlanChangedError)
})

test('damaged rows leave figures out, and do not keep the account', async () => {
  const broken = await data.add('accounts', { name: 'Broken', currency: '' })
  await transfer(card.id, broken.id, 100, 100)
  await transfer(card.id, 'gone', 100, 100)
  await db.updateTable('accounts').set({ currency: '' }).where('id', '=', card.id).execute()
  const plan = await planned()
  expect(plan).toMatchObject({
    transfers: [
      { name: '', balanceChange: null },
      { name: 'Broken', balanceChange: null },
    ],
    balance: null,
    totalChange: null,
  })
  await deleteAccount(plan)
  expect(await liveRows()).toEqual([broken.id])
})

describe('an account has to stay', () => {
  test('with contributions to a shared budget', async () => {
    await spend({ contributionId: 'contribution' })
    expect(await planAccountDeletion(card.id)).toMatchObject({ blockedBy: 'contributions' })
  })

  test.for([
    ['mine', false, null],
    ['mine', true, 'shared-not-empty'],
    ['theirs', false, 'not-owner'],
    ['theirs', true, 'not-owner'],
  ] as const)('in a shared budget of %s (used: %s): %s', async ([owner, used, blockedBy]) => {
    const spaceId = await data.addSpace({
      ownerUserId: owner === 'mine' ? data.ownerId : 'partner',
    })
    const shared = await data.add('accounts', { spaceId })
    if (used) await data.add('recurringTransactions', { spaceId, accountId: shared.id })
    expect(await planAccountDeletion(shared.id)).toMatchObject({ blockedBy })
  })
})

test('the archive hides an account and leaves the rest as it is', async () => {
  await spend({ amount: 10_000 })
  await data.add('recurringTransactions', { accountId: card.id })
  expect(await planAccountArchive(card.id)).toEqual({ balanceNonZero: false, recurringCount: 1 })
  await archiveAccount(card.id)
  await archiveAccount(card.id)
  expect(await data.queue()).toMatchObject([{ data: { archived: 1 } }])
  await unarchiveAccount(card.id)
  expect(await data.queue()).toHaveLength(2)
})
