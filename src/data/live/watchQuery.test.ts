import { expect, test, vi } from 'vitest'
import { openTestData } from '../../../testing/data/fixture'
import { databaseInstanceSnapshot, db } from '../database'
import { queryKey, type Watched, watchQuery } from './watchQuery'

test('a query runs again when a table that it reads has changed, and only then', async () => {
  const data = await openTestData()
  const account = await data.add('accounts')
  const query = db.selectFrom('accounts').select(['name', 'archived']).where('archived', '=', false)
  const execute = vi.spyOn(query, 'execute')
  const told: Watched<{ name: string; archived: boolean }>[] = []
  const stop = watchQuery(databaseInstanceSnapshot(), queryKey(query), query, (watched) =>
    told.push(watched),
  )
  const names = () => told.at(-1)?.rows?.map(({ name }) => name)

  await vi.waitFor(() => expect(told.at(-1)?.rows).toEqual([{ name: 'Account', archived: false }]))
  await data.add('categories')
  await db.updateTable('accounts').set({ name: 'Wallet' }).where('id', '=', account.id).execute()
  await vi.waitFor(() => expect(names()).toEqual(['Wallet']))
  expect(execute).toHaveBeenCalledTimes(2)

  stop()
  await data.close()
})

test('queries with other parameters are other queries', () => {
  const named = (name: string) => db.selectFrom('accounts').select('id').where('name', '=', name)
  expect(queryKey(named('a'))).not.toBe(queryKey(named('b')))
  expect(queryKey(named('a'))).toBe(queryKey(named('a')))
})
