import { afterEach, beforeEach, expect, test } from 'vitest'
import type { NewTransaction } from '@/data/access/transactions'
import { db } from '@/data/database'
import { PERSONAL_SCOPE, type Scope } from '@/data/scope/scope'
import { openTestData, type TestData } from '../../testing/data/fixture'
import { moveTransactionScope } from './moveTransaction'
import { clearMoveLinks, readMoveLinks } from './upload/moveLinks'

let data: TestData
let space: Scope
let input: NewTransaction
beforeEach(async () => {
  data = await openTestData()
  const spaceId = await data.addSpace()
  space = { kind: 'space', spaceId }
  const account = await data.add('accounts', { spaceId })
  input = {
    type: 'expense',
    amount: 700,
    currency: 'EUR',
    fxRate: '1',
    accountId: account.id,
    date: new Date(),
  }
})
afterEach(() => data.close())

test('a moved transaction is a new row in place of the old, in one linked upload', async () => {
  const old = await data.add('transactions', { createdAt: new Date('2025-05-05T00:00:00.000Z') })
  const moved = await moveTransactionScope(old.id, space, input)
  expect(moved).toMatchObject({ amount: 700, createdAt: old.createdAt })

  const tombstone = await db
    .selectFrom('transactions')
    .selectAll()
    .where('id', '=', old.id)
    .executeTakeFirstOrThrow()
  expect(tombstone.deletedAt).toEqual(tombstone.updatedAt)
  expect(await data.queue()).toMatchObject([
    { op: 'PUT', id: moved.id },
    { op: 'PATCH', id: old.id },
  ])
  expect(await readMoveLinks()).toEqual(new Map([[moved.id, old.id]]))
  await clearMoveLinks([moved.id])
  expect(await readMoveLinks()).toEqual(new Map())
})

test.each([
  [{ type: 'transfer' }, 'transaction is not movable'],
  [{ contributionId: 'c' }, 'transaction is not movable'],
  [{ userId: 'someone' }, 'transaction is not movable'],
  [{ type: 'income' }, 'move keeps the type'],
  [{}, 'move requires another scope'],
] as const)('a transaction with %j stays where it is: "%s"', async (fields, message) => {
  const spaceId = space.kind === 'space' ? space.spaceId : null
  const old = await data.add('transactions', { spaceId, ...fields })
  const target = message === 'move requires another scope' ? space : PERSONAL_SCOPE
  await expect(moveTransactionScope(old.id, target, input)).rejects.toThrow(message)
  expect(await data.queue()).toEqual([])
})
