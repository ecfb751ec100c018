import { afterEach, beforeEach, expect, test } from 'vitest'
import { db } from '@/data/database'
import { createMemoryKv, type Kv } from '@/platform/localKv'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import {
  claimDevice,
  decideAttachment,
  readBinding,
  readClaimRow,
  readIntent,
  resolveBinding,
  writeIntent,
} from './binding'

let data: TestData
let kv: Kv
beforeEach(async () => {
  data = await openTestData()
  kv = createMemoryKv()
})
afterEach(() => data.close())

test('the database gives a store back the binding that it has lost', async () => {
  expect(await resolveBinding(kv)).toBeNull()
  await claimDevice(kv, 'ann')
  await kv.set('kavro.account.bound_user_id', '')
  expect(await resolveBinding(kv)).toBe('ann')
  expect(await readBinding(kv)).toBe('ann')
  expect(['ann', 'ben'].map((user) => decideAttachment('ann', user))).toEqual(['attach', 'wipe'])
})

test('a claim goes with the transaction that made it', async () => {
  const failing = db.transaction().execute(async (tx) => {
    await claimDevice(kv, 'ann', { tx })
    throw new Error('rolled back')
  })
  await expect(failing).rejects.toThrow('rolled back')
  expect([await readClaimRow(), await readBinding(kv)]).toEqual([null, null])
})

test.each([
  ['{"from":"a","to":"b","accountHasData":true}', { from: 'a', to: 'b', accountHasData: true }],
  ['{"from":"a","to":"b","accountHasData":"true"}', { from: 'a', to: 'b' }],
  ['{"from":"a","to":"a"}', null],
  ['{"from":"a","to":""}', null],
  ['no json', null],
])('the intent %s reads as %j', async (stored, intent) => {
  await kv.set('kavro.migration.intent', stored)
  expect(await readIntent(kv)).toEqual(intent)
  if (!intent) return
  await writeIntent(kv, { from: 'a', to: 'b' })
  expect(await kv.get('kavro.migration.intent')).toBe('{"from":"a","to":"b"}')
})
