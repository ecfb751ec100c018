import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createBudgetAllocation, findOrCreateCurrentMonthlyPeriod } from '@/data/access/budget'
import { db, powerSync } from '@/data/database'
import { localOwner } from '@/data/owner/owner'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { autoseedRowIds, seedIfEmpty } from '@/data/seeding/seed'
import { createMemoryKv, type Kv } from '@/platform/localKv'
import { randomUuid } from '@/platform/random'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { readSuperseded, supersededKey } from '../upload/superseded'
import { claimDevice, readClaimRow, readIntent } from './binding'
import { migrateLocalUser, planMigration, resumeMigration } from './migration'

const account = randomUuid()
let data: TestData
let kv: Kv

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  data = await openTestData({ mainCurrency: 'EUR', dateFormat: 'dmy_dot' })
  kv = createMemoryKv()
  await seedIfEmpty()
})
afterEach(() => data.close())

const toAccount = () => ({ from: data.ownerId, to: account })

/** A budget for groceries, and an expense on them. */
async function spendOnGroceries() {
  const seeds = await autoseedRowIds(data.ownerId)
  const categoryId = seeds.categories.get('groceries') ?? ''
  const period = await findOrCreateCurrentMonthlyPeriod(new Date(), PERSONAL_SCOPE)
  const plan = { budgetPeriodId: period.id, categoryId, plannedAmount: 5, kind: 'fixed' } as const
  const allocation = await createBudgetAllocation(plan)
  const { id } = await data.add('accounts', { groupId: seeds.groups.get('default') ?? '' })
  await data.add('transactions', { accountId: id, categoryId })
  return { period, allocation }
}

test('all rows change hands, under the ids that every device of the account derives', async () => {
  const { period, allocation } = await spendOnGroceries()
  const result = await migrateLocalUser(kv, toAccount())
  expect(result.noop).toBe(false)

  const seeds = await autoseedRowIds(account)
  const groceries = seeds.categories.get('groceries')
  expect(await db.selectFrom('transactions').select(['userId', 'categoryId']).execute()).toEqual([
    { userId: account, categoryId: groceries },
  ])
  expect(await db.selectFrom('accounts').select('groupId').execute()).toEqual([
    { groupId: seeds.groups.get('default') },
  ])
  const categories = await db.selectFrom('categories').select(['id', 'updatedAt']).execute()
  expect(categories.map(({ id }) => id).sort()).toEqual([...seeds.categories.values()].sort())
  expect(categories[0]?.updatedAt).toEqual(new Date(0))

  const [newPeriod] = await db.selectFrom('budgetPeriods').selectAll().execute()
  expect(newPeriod).toMatchObject({ userId: account, updatedAt: new Date(0) })
  const [planned] = await db.selectFrom('budgetAllocations').selectAll().execute()
  expect(planned).toMatchObject({ userId: account, categoryId: groceries, plannedAmount: 5 })
  expect(planned?.budgetPeriodId).toBe(newPeriod?.id)
  expect(planned?.updatedAt.getTime()).toBeGreaterThan(allocation.updatedAt.getTime())

  const settings = await db.selectFrom('userSettings').selectAll().execute()
  expect(settings).toMatchObject([{ id: account, mainCurrency: 'EUR', dateFormat: null }])
  expect([localOwner.get(), await readClaimRow(), await readIntent(kv)]).toEqual([
    account,
    account,
    null,
  ])
  expect((await readSuperseded())?.keys).toEqual(
    new Set([
      supersededKey('budget_periods', period.id),
      supersededKey('budget_allocations', allocation.id),
    ]),
  )
})

test('what was entered on a clock that ran ahead moves as a newer version, too', async () => {
  const updatedAt = new Date(Date.now() + 86_400_000)
  const seeds = await autoseedRowIds(data.ownerId)
  await data.add('accounts', { groupId: seeds.groups.get('default') ?? '', updatedAt })
  await data.add('transactions', { updatedAt })
  await migrateLocalUser(kv, toAccount())
  for (const table of ['accounts', 'transactions'] as const) {
    const [row] = await db.selectFrom(table).selectAll().execute()
    expect(row?.updatedAt.getTime()).toBeGreaterThan(updatedAt.getTime())
  }
})

test('an account with data of its own is spared the starter categories that nobody uses', async () => {
  await spendOnGroceries()
  await data.add('categories', { name: 'Own' })
  await migrateLocalUser(kv, { ...toAccount(), accountHasData: true })
  const names = await db.selectFrom('categories').select('name').orderBy('name').execute()
  expect(names).toEqual([{ name: 'Groceries' }, { name: 'Own' }])
})

test('a failed move changes nothing, and the next start finishes it', async () => {
  // The database was claimed before, but what was entered since is nobody's yet.
  await claimDevice(kv, account)
  await powerSync.execute(`
    CREATE TEMP TRIGGER full AFTER INSERT ON ps_data_local__local_user
    BEGIN SELECT RAISE(ABORT, 'disk full'); END`)
  await expect(migrateLocalUser(kv, toAccount())).rejects.toThrow('disk full')
  expect(localOwner.get()).toBe(data.ownerId)
  expect(await db.selectFrom('userSettings').select('userId').execute()).toEqual([
    { userId: data.ownerId },
  ])

  await powerSync.execute('DROP TRIGGER full')
  expect(await resumeMigration(kv)).toMatchObject({ noop: false })
  expect(localOwner.get()).toBe(account)
  expect(await resumeMigration(kv)).toBeNull()
})

test('an intent for an account that the device no longer belongs to is dropped', async () => {
  await kv.set('kavro.migration.intent', JSON.stringify(toAccount()))
  await claimDevice(kv, 'somebody-else')
  expect(await resumeMigration(kv)).toBeNull()
  expect(await readIntent(kv)).toBeNull()
  expect(localOwner.get()).toBe(data.ownerId)
})

const mainCurrency = 'EUR'
test.each([
  [{ hasLocalData: false, hasData: true, local: 'USD' }, { kind: 'nothing-to-migrate' }],
  [{ hasLocalData: true, hasData: false, local: null }, { kind: 'migrate' }],
  [
    { hasLocalData: true, hasData: true, local: null },
    { kind: 'undecidable', reason: 'unknown-currency' },
  ],
  [
    { hasLocalData: true, hasData: true, local: 'USD' },
    { kind: 'replace-only', accountCurrency: 'EUR', localCurrency: 'USD' },
  ],
  [
    { hasLocalData: true, hasData: true, local: 'EUR' },
    { kind: 'choice', accountCurrency: 'EUR' },
  ],
])('%j makes the plan %j', ({ hasLocalData, hasData, local }, plan) => {
  const holdings = { account: { hasData, mainCurrency }, hasLocalData, localMainCurrency: local }
  expect(planMigration(holdings)).toEqual(plan)
})
