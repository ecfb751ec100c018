import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { db, powerSync } from '@/data/database'
import { stampedEpoch } from '@/data/database/metadata'
import { configureAuth } from '@/services/request/runtime'
import { createMemoryTokenStore } from '@/services/request/tokenStore'
import { clearSession, setSession } from '@/services/session/session'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { lastQueuedId } from '../upload/uploadQueue'
import {
  confirmAccountEpoch,
  epochHoldPending,
  learnAccountEpoch,
  rememberKnownEpoch,
  restampQueueTo,
} from './epoch'

const fetchImpl = vi.fn<() => Promise<Response>>()
const serviceTells = (personal_epoch: number) =>
  fetchImpl.mockImplementation(async () => Response.json({ personal_epoch }))

let data: TestData
beforeEach(async () => {
  configureAuth({ store: createMemoryTokenStore(), fetchImpl, baseUrl: 'https://service' })
  fetchImpl.mockReset().mockRejectedValue(new TypeError('offline'))
  data = await openTestData()
  await signIn('ann')
})
afterEach(() => data.close())

const signIn = (userId: string) =>
  setSession({ userId, email: '', accessToken: 'access', refreshToken: 'refresh' })

const write = () => db.updateTable('userSettings').set({ locale: 'ru' }).execute()

async function stamps(): Promise<unknown[]> {
  const batch = await powerSync.getCrudBatch()
  return (batch?.crud ?? []).map(({ metadata }) => stampedEpoch(metadata))
}

/** The epoch that a write made now bears. */
async function nextStamp(): Promise<unknown> {
  await write()
  return (await stamps()).at(-1)
}

test("an account's known epoch never falls, another account's replaces it", async () => {
  await rememberKnownEpoch(3, 'ann')
  await rememberKnownEpoch(2, 'ann')
  expect(await nextStamp()).toBe(3)
  await rememberKnownEpoch(1, 'bob')
  expect(await nextStamp()).toBe(1)
})

test('a new stamp reaches only later writes that bear a lower one or none', async () => {
  await write()
  const boundary = await lastQueuedId()
  await write()
  await rememberKnownEpoch(5, 'ann')
  await write()
  for (const metadata of ['{}', '[]', 'no json', null]) {
    await powerSync.execute(
      `UPDATE ps_crud SET data = json_set(data, '$.metadata', ?) WHERE id = ?`,
      [metadata, boundary + 1],
    )
    expect(await restampQueueTo(3, db, boundary)).toBe(1)
    expect(await stamps()).toEqual([0, 3, 5])
  }
  expect(await restampQueueTo(3, db, boundary)).toBe(0)
})

test('uploads wait until the service has told the epoch of the new account', async () => {
  await write()
  await learnAccountEpoch({ userId: 'ann', restampQueue: false })
  await write()
  expect(await epochHoldPending()).toBe(true)

  // Another sign-in to the same account must not forget what the first one held back.
  await write()
  await learnAccountEpoch({ userId: 'ann', restampQueue: false })
  serviceTells(4)
  await signIn('bob')
  expect(await confirmAccountEpoch()).toBe(false)
  await signIn('ann')
  expect(await confirmAccountEpoch()).toBe(true)
  expect(await epochHoldPending()).toBe(false)
  expect(await stamps()).toEqual([0, 4, 4])

  await clearSession()
  expect(await confirmAccountEpoch()).toBe(true)
})

test('data that is brought into an account bears its epoch, too', async () => {
  await write()
  serviceTells(2)
  await learnAccountEpoch({ userId: 'ann', restampQueue: true })
  expect(await epochHoldPending()).toBe(false)
  expect(await stamps()).toEqual([2])
})

test('the account that the device already has holds nothing up', async () => {
  await learnAccountEpoch({ userId: 'ann', restampQueue: false, hold: false })
  expect(await epochHoldPending()).toBe(false)
  serviceTells(6)
  await learnAccountEpoch({ userId: 'ann', restampQueue: false, hold: false })
  expect(await nextStamp()).toBe(6)
})
