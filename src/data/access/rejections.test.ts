import { afterEach, beforeEach, expect, it } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db } from '../database'
import { dismissRejection, rejectionsQuery } from './rejections'

let data: TestData

beforeEach(async () => {
  data = await openTestData()
})

afterEach(() => data.close())

it('forgets a refused write on this device alone', async () => {
  const refusal = {
    id: 'refusal',
    occurredAt: new Date(5),
    tableName: 'accounts',
    rowId: 'account',
    op: 'put',
    payload: '{}',
    code: 'validation',
    message: 'no',
    fingerprint: 'f',
  }
  await db.insertInto('syncRejections').values(refusal).execute()
  expect(await rejectionsQuery.list().execute()).toMatchObject([refusal])
  await dismissRejection('refusal')
  expect(await rejectionsQuery.list().execute()).toEqual([])
  expect(await data.queue()).toEqual([])
})
