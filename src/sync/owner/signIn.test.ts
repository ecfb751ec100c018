import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { databaseInstance, db } from '@/data/database'
import { bootResult, publishBootOutcome } from '@/data/owner/bootOutcome'
import { localOwner } from '@/data/owner/owner'
import { seedIfEmpty } from '@/data/seeding/seed'
import { notifyRecurringRetry } from '@/data/signals/recurringRetry'
import { appNow, localDayOf } from '@/i18n'
import { createPlatformKv } from '@/platform/kv'
import { clearSession, setSession } from '@/services/session/session'
import { installFakeService } from '@/services/testing/fakeService'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { stubStorage } from '../../../testing/data/storage'
import { armRecurringTriggers, disarmRecurringTriggers } from '../recurring/triggers'
import {
  claimDevice,
  readIntent,
  readWipeMarker,
  resolveBinding,
  writeIntent,
  writeWipeMarker,
} from './binding'
import {
  discardAutoseedAndConnect,
  isHeldByAccount,
  localDataForRegistration,
  planAfterLogin,
  prepareAttachment,
  resumeInterruptedOnBoot,
} from './signIn'

// The sync is off in this build: what the roads do to the data shows all the better.

const kv = createPlatformKv()
let data: TestData
beforeEach(async () => {
  stubStorage()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  installFakeService(() => Promise.reject(new TypeError('offline')))
  data = await openTestData()
  await seedIfEmpty()
})
afterEach(async () => {
  await clearSession()
  vi.unstubAllGlobals()
  await data.close()
})

const account = { hasData: true, mainCurrency: 'EUR' }
const signInAs = (userId: string) => setSession({ userId, email: 'a@kavro.test', accessToken: 'a' })
const answerFor = (id: string) => ({ user: { id, email: 'e', createdAt: 'c' }, account })

test('starter data is nothing to keep; a limit or a category of one’s own is', async () => {
  expect(await localDataForRegistration()).toEqual({ hasLocalData: false, mainCurrency: 'EUR' })
  await data.add('budgetPeriods')
  expect(await planAfterLogin(answerFor('ann'))).toEqual({ kind: 'nothing-to-migrate' })
  const { id } = await data.add('categories')
  expect(await planAfterLogin(answerFor('ann'))).toMatchObject({ kind: 'choice' })
  await db.deleteFrom('categories').where('id', '=', id).execute()
  await db.updateTable('budgetPeriods').set({ totalLimit: 0 }).execute()
  expect(await planAfterLogin(answerFor('ann'))).toMatchObject({ kind: 'choice' })
})

test('a new account takes over nothing of an account that the device is bound to', async () => {
  await data.add('quickQueries')
  expect([await isHeldByAccount(), await localDataForRegistration()]).toMatchObject([
    false,
    { hasLocalData: true },
  ])
  await claimDevice(kv, data.ownerId)
  expect([await isHeldByAccount(), await localDataForRegistration()]).toMatchObject([
    true,
    { hasLocalData: false, mainCurrency: null },
  ])
})

test('rows of a third person leave nothing to decide', async () => {
  await data.add('userSettings', { userId: 'ben' })
  expect(await planAfterLogin(answerFor('ann'))).toMatchObject({ reason: 'foreign-rows' })
  localOwner.set(null)
  expect(await planAfterLogin(answerFor('ann'))).toMatchObject({ reason: 'unknown-currency' })
})

test('without a sync, no data is given up for data that cannot come', async () => {
  await claimDevice(kv, data.ownerId)
  const before = await db.selectFrom('categories').selectAll().execute()
  await expect(prepareAttachment('ann')).rejects.toMatchObject({ branch: 'wipe' })
  await expect(discardAutoseedAndConnect('ann')).rejects.toMatchObject({ branch: 'replace' })
  expect(await db.selectFrom('categories').selectAll().execute()).toEqual(before)
  expect([localOwner.get(), await readWipeMarker(kv)]).toEqual([data.ownerId, null])
})

test.each(['ann', 'ben'])(
  'a device bound to Ann that holds only data entered without an account is free for %s',
  async (userId) => {
    await claimDevice(kv, 'ann')
    expect(await prepareAttachment(userId)).toBe('migrate')
    expect(await resolveBinding(kv)).toBeNull()
  },
)

test('whoever signs in again gets their repeats posted as before', async () => {
  await claimDevice(kv, data.ownerId)
  await signInAs(data.ownerId)
  publishBootOutcome('local')
  armRecurringTriggers()
  await clearSession()
  await signInAs(data.ownerId)
  expect(await prepareAttachment(data.ownerId)).toBe('attach')

  const { id: accountId } = await data.add('accounts')
  const nextDate = localDayOf(appNow())
  const rent = { accountId, autoPost: true, rrule: 'FREQ=DAILY', nextDate }
  await data.add('recurringTransactions', rent)
  notifyRecurringRetry('templates')
  const posted = () => db.selectFrom('transactions').select('id').execute()
  await vi.waitFor(async () => expect(await posted()).toHaveLength(1))
  disarmRecurringTriggers()
})

test.each(['attach', 'migrate'])(
  'no later start takes up what a sign-in left undone: %s',
  async (road) => {
    if (road === 'attach') await claimDevice(kv, data.ownerId)
    await writeWipeMarker(kv, data.ownerId)
    await writeIntent(kv, { from: data.ownerId, to: 'ben' })
    await signInAs(data.ownerId)
    expect(await prepareAttachment(data.ownerId)).toBe(road)
    expect([await readWipeMarker(kv), await readIntent(kv)]).toEqual([null, null])
  },
)

test('whoever signs in again while the start still waits for their data gets it', async () => {
  await claimDevice(kv, data.ownerId)
  await signInAs(data.ownerId)
  publishBootOutcome('awaiting-account')
  vi.spyOn(databaseInstance.get(), 'waitForFirstSync').mockResolvedValue()
  await prepareAttachment(data.ownerId)
  const ready = () => expect(bootResult.get().outcome).toBe('local')
  await vi.waitFor(ready)
  disarmRecurringTriggers()
})

test('data that turned up after the plan is moved, not wiped', async () => {
  await data.add('quickQueries')
  await signInAs('ann')
  await discardAutoseedAndConnect('ann')
  expect(await db.selectFrom('quickQueries').select('userId').execute()).toEqual([
    { userId: 'ann' },
  ])
})

test('a start finishes an interrupted wipe, which outdoes a move', async () => {
  await writeIntent(kv, { from: data.ownerId, to: 'ben' })
  await writeWipeMarker(kv, 'ann')
  await signInAs('ann')
  await resumeInterruptedOnBoot()
  expect(await db.selectFrom('userSettings').selectAll().execute()).toEqual([])
  expect([localOwner.get(), await readIntent(kv), await readWipeMarker(kv)]).toEqual([
    'ann',
    null,
    null,
  ])
})

test.for(['another user', null])(
  'a wipe or a move that failed takes no data once its user has left for %s',
  async (successor) => {
    await writeWipeMarker(kv, 'ben')
    await writeIntent(kv, { from: data.ownerId, to: 'ben' })
    if (successor) await signInAs(successor)
    await resumeInterruptedOnBoot()
    expect(await db.selectFrom('userSettings').select('userId').execute()).toEqual([
      { userId: data.ownerId },
    ])
    expect([await readWipeMarker(kv), await readIntent(kv)]).toEqual([null, null])
  },
)
