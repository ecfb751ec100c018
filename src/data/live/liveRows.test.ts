import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { accountsQuery } from '../access/accounts'
import { databaseInstance, db, powerSync } from '../database'
import { localOwner } from '../owner/owner'
import { heldLoad } from './held'
import { forgetIdleRows, liveRows, REMEMBERED_QUERIES } from './liveRows'

let data: TestData
beforeEach(async () => {
  data = await openTestData()
})
afterEach(() => data.close())

const accounts = () => db.selectFrom('accounts').selectAll().orderBy('name')
const names = () => db.selectFrom('accounts').select(['name', 'archived'])
const ready = (value: unknown) => ({ status: 'ready', value })

test('all who watch a query share one reading, which follows its tables alone', async () => {
  await data.add('accounts')
  const reads = vi.spyOn(databaseInstance.get(), 'getAll')
  const [first, second] = [liveRows(names()), liveRows(names())]
  expect(second).toBe(first)
  const heard = vi.fn()
  const stops = [first.subscribe(heard), second.subscribe(() => {})]

  await vi.waitFor(() => expect(first.get()).toEqual(ready([{ name: 'Account', archived: false }])))
  await data.add('categories')
  await db.updateTable('accounts').set({ name: 'Wallet' }).execute()
  await vi.waitFor(() => expect(first.get()).toEqual(ready([{ name: 'Wallet', archived: false }])))
  expect(reads.mock.calls.filter(([sql]) => /^select .*archived/i.test(sql))).toHaveLength(2)
  expect(heard).toHaveBeenCalled()
  for (const stop of stops) stop()
})

test('what has not changed stays the same object, down to the whole list', async () => {
  const { id } = await data.add('accounts', { name: 'Card' })
  await data.add('accounts', { name: 'Safe' })
  const live = liveRows(accounts())
  const rows = () => {
    const load = live.get()
    return load.status === 'ready' && !load.refreshing ? load.value : []
  }
  const stop = live.subscribe(() => {})
  await vi.waitFor(() => expect(rows()).toHaveLength(2))
  const before = rows()

  await db.updateTable('accounts').set({ name: 'Bank' }).where('id', '=', id).execute()
  await vi.waitFor(() => expect(rows()[0]?.name).toBe('Bank'))
  expect(rows()[1]).toBe(before[1])

  const after = rows()
  stop()
  await Promise.resolve()
  // The next visitor sees the last rows at once, as what they are, and keeps them if they still hold.
  const again = liveRows(accounts())
  expect(again.get()).toEqual({ ...ready(after), refreshing: true })
  const leave = again.subscribe(() => {})
  await vi.waitFor(() => expect(again.get()).toEqual(ready(after)))
  expect(rows()).toBe(after)
  leave()
})

test('damaged rows are left out and counted, and the rest stay the same list', async () => {
  await data.add('accounts', { name: 'Card' })
  const { id } = await data.add('accounts', { name: 'Safe' })
  await powerSync.execute('UPDATE accounts SET currency = NULL WHERE id = ?', [id])
  const live = liveRows(accountsQuery.list())
  const rows = () => {
    const load = live.get()
    return load.status === 'ready' && !load.refreshing ? load.value : []
  }
  const stop = live.subscribe(() => {})
  await vi.waitFor(() => expect(rows()).toMatchObject([{ name: 'Card' }]))
  expect(live.get()).toMatchObject({ leftOut: 1 })

  const before = rows()
  const reads = vi.spyOn(databaseInstance.get(), 'getAll')
  await data.add('accounts', { userId: 'somebody else' })
  await vi.waitFor(() => expect(reads).toHaveBeenCalled())
  await vi.waitFor(() => expect(rows()).toBe(before))
  stop()
})

test('a screen that failed of its rows waits for new ones, while others keep theirs', async () => {
  await data.add('accounts')
  const [failed, open] = [liveRows(names()), liveRows(accounts())]
  const [leave, stop] = [failed.subscribe(() => {}), open.subscribe(() => {})]
  for (const live of [failed, open]) {
    await vi.waitFor(() => expect(live.get()).toMatchObject({ status: 'ready' }))
  }
  leave()
  forgetIdleRows()
  expect(liveRows(names()).get()).toMatchObject({ status: 'loading' })
  expect(liveRows(accounts())).toBe(open)
  stop()
})

test('a failing query says so, and can be tried again', async () => {
  const live = liveRows(names())
  vi.spyOn(databaseInstance.get(), 'getAll').mockRejectedValueOnce(new Error('disk'))
  const stop = live.subscribe(() => {})
  await vi.waitFor(() => expect(live.get()).toMatchObject({ status: 'failed' }))
  const load = live.get()
  if (load.status === 'failed') load.retry?.()
  await vi.waitFor(() => expect(live.get()).toEqual(ready([])))
  stop()
})

test('only queries that nobody watches are forgotten, and all with their owner', () => {
  const named = (name: string) => db.selectFrom('accounts').select('id').where('name', '=', name)
  const watched = liveRows(named('watched'))
  const idle = liveRows(named('idle'))
  const stop = watched.subscribe(() => {})
  for (let index = 0; index < REMEMBERED_QUERIES; index++) liveRows(named(`${index}`))
  expect(liveRows(named('watched'))).toBe(watched)
  expect(liveRows(named('idle'))).not.toBe(idle)

  localOwner.set('somebody else')
  expect(liveRows(named('watched'))).not.toBe(watched)
  stop()
})

test('former rows are held while a changed query loads, but not for another owner', () => {
  const former = { owner: 'ann', load: { status: 'ready', value: [1] } } as const
  const loading = { status: 'loading', since: 0 } as const
  const stuck = { status: 'stuck', why: 'timeout' } as const
  expect(heldLoad(former, loading, 'ann')).toEqual({ ...ready([1]), refreshing: true })
  expect(heldLoad(former, loading, 'ben')).toBe(loading)
  expect(heldLoad(former, stuck, 'ann')).toBe(stuck)
})
