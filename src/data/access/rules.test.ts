import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db } from '../database'
import { PERSONAL_SCOPE, type Scope } from '../scope/scope'
import { MainCurrencyChangedError, NotFoundError, UnknownCurrencyError } from './errors'
import {
  assertPricedIn,
  findVisible,
  getAccountInScope,
  hasLiveMembership,
  mainCurrencyOfScope,
  myLiveMembership,
  myLiveSpaceId,
  nextUpdatedAt,
  requireVisibleRow,
  softDelete,
  updateRow,
} from './rules'

let data: TestData
let space: Scope & { kind: 'space' }

beforeEach(async () => {
  data = await openTestData({ mainCurrency: 'usd' })
  space = { kind: 'space', spaceId: await data.addSpace({ currency: 'RUB' }) }
})
afterEach(async () => {
  vi.useRealTimers()
  await data.close()
})

const leaveSpace = () => db.updateTable('spaceMembers').set({ revokedAt: new Date() }).execute()

test('a write refers only to rows of its own scope', async () => {
  const own = await data.add('accounts')
  const strangers = await data.add('accounts', { userId: 'stranger' })
  const shared = await data.add('accounts', { userId: 'partner', spaceId: space.spaceId })
  const deleted = await data.add('accounts', { deletedAt: new Date() })

  expect(await getAccountInScope(own.id, PERSONAL_SCOPE)).toEqual(own)
  expect(await getAccountInScope(shared.id, space)).toEqual(shared)
  for (const [id, scope] of [
    [shared.id, PERSONAL_SCOPE],
    [strangers.id, PERSONAL_SCOPE],
    [deleted.id, PERSONAL_SCOPE],
    [own.id, space],
  ] as const) {
    await expect(getAccountInScope(id, scope)).rejects.toThrow(new NotFoundError('accounts', id))
  }
})

test('with the membership, all that belongs to the space is out of sight', async () => {
  const { id } = await data.add('transactions', { userId: 'partner', spaceId: space.spaceId })
  expect(await findVisible(db, 'transactions', id)).toMatchObject({ id })
  expect(await hasLiveMembership(space.spaceId)).toBe(true)
  expect(await myLiveSpaceId()).toBe(space.spaceId)

  await leaveSpace()
  expect(await findVisible(db, 'transactions', id)).toBeNull()
  expect(await hasLiveMembership(space.spaceId)).toBe(false)
  expect(await myLiveSpaceId()).toBeNull()

  const { id: again } = await data.add('spaceMembers', { spaceId: space.spaceId })
  expect(await myLiveMembership(space.spaceId)).toMatchObject({ id: again })
})

test('a row changes in its own scope, and each change is later than the last', async () => {
  const tomorrow = new Date(Date.now() + 86_400_000)
  const row = await data.add('categories', { spaceId: space.spaceId, updatedAt: tomorrow })
  const renamed = await updateRow(db, 'categories', row, { name: 'Food' })
  expect(renamed).toEqual({ ...row, name: 'Food', updatedAt: new Date(tomorrow.getTime() + 1) })

  await softDelete(db, 'categories', row.id)
  const at = new Date(tomorrow.getTime() + 2)
  expect(await db.selectFrom('categories').selectAll().execute()).toEqual([
    { ...renamed, updatedAt: at, deletedAt: at },
  ])
  expect(await data.queue()).toEqual([
    {
      op: 'PATCH',
      table: 'categories',
      id: row.id,
      data: { name: 'Food', updated_at: expect.anything() },
    },
    {
      op: 'PATCH',
      table: 'categories',
      id: row.id,
      data: { updated_at: at.toISOString(), deleted_at: at.toISOString() },
    },
  ])
  await expect(requireVisibleRow(db, 'categories', row.id)).rejects.toThrow(NotFoundError)
  await expect(softDelete(db, 'categories', row.id)).rejects.toThrow(NotFoundError)
})

test('a row that went away between reading and writing is missed', async () => {
  const row = await data.add('categories', { spaceId: space.spaceId })
  await leaveSpace()
  await expect(updateRow(db, 'categories', row, { name: 'Food' })).rejects.toThrow(NotFoundError)
})

test('a change takes the time of the service, unless the row is ahead of it', () => {
  vi.useFakeTimers({ now: new Date('2026-03-01T10:00:00Z') })
  const at = (time: string) => new Date(`2026-03-01T${time}Z`)
  expect(nextUpdatedAt(at('09:59:00'))).toEqual(at('10:00:00'))
  expect(nextUpdatedAt(at('10:00:00'))).toEqual(at('10:00:00.001'))
})

test('each scope has its main currency', async () => {
  expect(await mainCurrencyOfScope(PERSONAL_SCOPE)).toBe('USD')
  expect(await mainCurrencyOfScope(space)).toBe('RUB')
  await expect(mainCurrencyOfScope({ kind: 'space', spaceId: 'x' })).rejects.toThrow(
    new NotFoundError('spaces', 'x'),
  )
  await db.updateTable('userSettings').set({ mainCurrency: 'XYZ' }).execute()
  await expect(mainCurrencyOfScope(PERSONAL_SCOPE)).rejects.toThrow(new UnknownCurrencyError('XYZ'))
  await db.deleteFrom('userSettings').execute()
  await expect(mainCurrencyOfScope(PERSONAL_SCOPE)).rejects.toThrow(
    new NotFoundError('user_settings', data.ownerId),
  )
})

test('a rate chosen for a former main currency is refused where it would be used', () => {
  assertPricedIn('USD', 'EUR', 'eur')
  assertPricedIn('EUR', 'EUR', 'USD')
  assertPricedIn('USD', 'EUR')
  expect(() => assertPricedIn('USD', 'EUR', 'RUB')).toThrow(
    new MainCurrencyChangedError('RUB', 'EUR'),
  )
})
