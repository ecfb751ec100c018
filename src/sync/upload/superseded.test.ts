import { afterEach, beforeEach, expect, test } from 'vitest'
import { db, powerSync } from '@/data/database'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import {
  clearSuperseded,
  readSuperseded,
  splitSuperseded,
  supersededDone,
  writeSuperseded,
} from './superseded'

let data: TestData
beforeEach(async () => {
  data = await openTestData()
})
afterEach(() => data.close())

test('writes queued up to the marks are void, later ones are not', async () => {
  const old = await data.add('budgetPeriods')
  const other = await data.add('budgetPeriods')
  const edit = (id: string) =>
    db.updateTable('budgetPeriods').set({ totalLimit: 5 }).where('id', '=', id).execute()

  expect(await readSuperseded()).toBeNull()
  await edit(old.id)
  await db.transaction().execute(async (tx) => {
    await tx.deleteFrom('budgetPeriods').where('id', '=', old.id).execute()
    await writeSuperseded(tx, [{ table: 'budget_periods', id: old.id }])
  })
  await edit(other.id)
  await db.insertInto('budgetPeriods').values(old).execute()

  const set = await readSuperseded()
  const entries = (await powerSync.getCrudBatch())?.crud ?? []
  const { send, cut, late } = splitSuperseded(entries, set)
  expect(cut.map(({ op }) => op)).toEqual(['PATCH', 'DELETE'])
  expect(send.map(({ id }) => id)).toEqual([other.id, old.id])
  expect(late.map(({ id }) => id)).toEqual([old.id])

  const done = [entries[0], entries[2], undefined].map((first) => set && supersededDone(first, set))
  expect(done).toEqual([false, true, true])
  await clearSuperseded()
  expect(await readSuperseded()).toBeNull()
})
