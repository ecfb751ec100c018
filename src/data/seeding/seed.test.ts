/*
 * Checks what a new owner and a new space are given, and when nothing is given. Each test opens
 * its own database with Russian as the language, calls the seeding functions in the order an app
 * could, and reads back the rows or the upload queue. Ids are derived instead of random, which is
 * why expected ids can be worked out beforehand and repeated calls find the earlier rows.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { SEED_CATEGORIES } from '@/core'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { NotFoundError } from '../access/errors'
import { softDelete } from '../access/rules'
import { db } from '../database'
import { MERGE_YIELD_AT } from '../owner/clock'
import {
  autoseedRowIds,
  ensureContributionCategory,
  ensureSpaceAccount,
  seedIfEmpty,
  seedSpaceIfEmpty,
} from './seed'

let data: TestData
beforeEach(async () => {
  data = await openTestData({ locale: 'ru' })
})
afterEach(() => data.close())

const allOf = (table: 'accountGroups' | 'accounts' | 'categories') =>
  db.selectFrom(table).selectAll().execute()

test('a new owner starts with a group and categories named in their language', async () => {
  expect(await seedIfEmpty()).toBe(true)

  const ids = await autoseedRowIds(data.ownerId)
  expect(await allOf('accountGroups')).toMatchObject([
    { id: ids.groups.get('default'), name: 'Мои счета', spaceId: null },
  ])
  const categories = await allOf('categories')
  // A seed's position in the list is its sort order. Comparing maps keeps the row order of the
  // unsorted query out of the check.
  expect(new Map(categories.map(({ id, sortOrder }) => [id, sortOrder]))).toEqual(
    new Map(SEED_CATEGORIES.map(({ key }, index) => [ids.categories.get(key), index])),
  )
  expect(categories.find(({ sortOrder }) => sortOrder === 1)).toMatchObject({
    name: 'Продукты',
    description: expect.stringMatching(/[а-я]/),
    type: 'expense',
    icon: 'shopping-basket',
    archived: false,
  })
  expect(await allOf('accounts')).toEqual([])
  // One group and 28 categories make 29 inserts; no account is among them.
  expect((await data.queue()).map(({ op }) => op)).toEqual(Array(29).fill('PUT'))
})

test('an owner who has deleted every group is not seeded again', async () => {
  await data.add('accountGroups', { deletedAt: new Date() })
  // Neither a stranger's rows nor a space's say anything about the owner's own.
  await data.add('accountGroups', { userId: 'stranger' })
  expect(await seedIfEmpty()).toBe(false)
  expect(await data.queue()).toEqual([])
})

test('a space is seeded by a member, unless anyone had groups there before', async () => {
  const spaceId = await data.addSpace()
  // A personal group of the owner does not count as one of the space, so seeding goes ahead.
  await data.add('accountGroups')
  expect(await seedSpaceIfEmpty(spaceId)).toBe(true)
  const categories = await allOf('categories')
  expect(categories).toHaveLength(SEED_CATEGORIES.length)
  for (const category of categories) {
    // Rows of a space carry the fixed merge time in place of the one from newRow, and belong to
    // the member who seeded them.
    expect(category).toMatchObject({ spaceId, userId: data.ownerId, updatedAt: MERGE_YIELD_AT })
  }
  expect(await seedSpaceIfEmpty(spaceId)).toBe(false)

  const partnersSpace = await data.addSpace()
  await data.add('accountGroups', {
    userId: 'partner',
    spaceId: partnersSpace,
    deletedAt: new Date(),
  })
  expect(await seedSpaceIfEmpty(partnersSpace)).toBe(false)

  // This space is added without a membership, so the call rejects before the seeding transaction
  // begins.
  const { id: foreign } = await data.add('spaces')
  await expect(seedSpaceIfEmpty(foreign)).rejects.toThrow(new NotFoundError('spaces', foreign))
})

test('the first account of a space is made by its owner, once', async () => {
  const spaceId = await data.addSpace({ currency: 'RUB' })
  // Without a group there is nowhere to put the account.
  expect(await ensureSpaceAccount(spaceId)).toBe(false)

  // The later group is added first, so the choice must come from the sort order and not from the
  // order of insertion. Neither has the derived id of the default group.
  await data.add('accountGroups', { spaceId, sortOrder: 1 })
  const first = await data.add('accountGroups', { spaceId, sortOrder: 0 })
  expect(await ensureSpaceAccount(spaceId)).toBe(true)
  const [account] = await allOf('accounts')
  expect(account).toMatchObject({
    spaceId,
    groupId: first.id,
    name: 'Общий счёт',
    currency: 'RUB',
    updatedAt: MERGE_YIELD_AT,
  })
  expect(await ensureSpaceAccount(spaceId)).toBe(false)

  // The deleted account is still found by its derived id, for which the lookup ignores the
  // deletion. Other accounts count only while they live.
  await softDelete(db, 'accounts', account?.id ?? '')
  expect(await ensureSpaceAccount(spaceId)).toBe(false)
})

test.each([
  ['a member who does not own the space', { ownerUserId: 'partner' }, false],
  ['a deleted space', { deletedAt: new Date() }, false],
  ['a space that has an account', {}, true],
])('no account is made for %s', async (_, space, hasAccount) => {
  const spaceId = await data.addSpace(space)
  // With a group in place, a false result can't come from the lack of one.
  await data.add('accountGroups', { spaceId })
  if (hasAccount) await data.add('accounts', { userId: 'partner', spaceId })
  expect(await ensureSpaceAccount(spaceId)).toBe(false)
})

test('the default group of a space takes its first account, wherever it stands', async () => {
  const spaceId = await data.addSpace()
  await seedSpaceIfEmpty(spaceId)
  const [seeded] = await allOf('accountGroups')
  // The default group is looked for by its derived id first; the lowest sort order decides only
  // when that group is not among the live ones.
  await data.add('accountGroups', { spaceId, sortOrder: -1 })
  await ensureSpaceAccount(spaceId)
  expect(await allOf('accounts')).toMatchObject([{ groupId: seeded?.id }])
})

test.for([
  ['was deleted', { deletedAt: new Date() }],
  ['an earlier version made an income', { type: 'income' }],
] as const)('the contribution category that %s can be used again', async ([, fields]) => {
  const id = await ensureContributionCategory()
  // The update has no condition, since the contribution category is the only one in this database.
  await db.updateTable('categories').set(fields).execute()
  expect(await ensureContributionCategory()).toBe(id)
  const writes = await data.queue()
  // By now the category is live and an expense, so this call only reads and the queue stays as it
  // was.
  expect(await ensureContributionCategory()).toBe(id)
  expect(await data.queue()).toEqual(writes)
  // The 28 seeds take the sort orders 0 to 27, so this category follows at 28.
  expect(await allOf('categories')).toMatchObject([
    { id, name: 'Общий бюджет', type: 'expense', sortOrder: 28, deletedAt: null },
  ])
})
