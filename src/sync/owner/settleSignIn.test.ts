import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { API_PATHS } from '@/core'
import { db, powerSync } from '@/data/database'
import { localOwner } from '@/data/owner/owner'
import { seedIfEmpty } from '@/data/seeding/seed'
import { accountDeletedNotice, fetchPersonalEpoch, signedOutNotice } from '@/services'
import { clearSession, currentSession, setSession } from '@/services/session/session'
import { answer, installFakeService } from '@/services/testing/fakeService'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { stubStorage } from '../../../testing/data/storage'
import { prepareAccountErasure } from './accountErasure'
import { settleSignIn } from './settleSignIn'

// The sync is off in this build; what needs it is tried with a service, in testing/sync.

let data: TestData
beforeEach(async () => {
  stubStorage()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  installFakeService(() => answer(204))
  data = await openTestData({ mainCurrency: 'EUR' })
  await seedIfEmpty()
  await data.add('quickQueries')
  await setSession({ userId: 'ann', email: 'a@kavro.test', accessToken: 'a' })
})
afterEach(async () => {
  await clearSession()
  vi.unstubAllGlobals()
  await data.close()
})

const user = { id: 'ann', email: 'a@kavro.test', createdAt: '' }
const signInTo = (mainCurrency: string | null, hasData = true) => ({
  user,
  account: { hasData, mainCurrency },
})
const isSignedIn = () => currentSession.get() !== null
const owners = async () => (await db.selectFrom('quickQueries').select('userId').execute())[0]

test.each([
  ['RSD', { kind: 'replace-only', accountCurrency: 'RSD', localCurrency: 'EUR' }],
  [null, { kind: 'undecidable', reason: 'unknown-currency' }],
])('whoever leaves the data as it is gets signed out (account in %s)', async (currency, asked) => {
  const choose = vi.fn(async () => 'leave' as const)
  expect(await settleSignIn(signInTo(currency), choose)).toBe('signed-out')
  expect(choose).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(asked))
  expect([isSignedIn(), await owners()]).toEqual([false, { userId: data.ownerId }])
})

test('an empty account takes the data over without a question', async () => {
  const choose = vi.fn()
  expect(await settleSignIn(signInTo('RSD', false), choose)).toBe('signed-in')
  expect(choose).not.toHaveBeenCalled()
  expect([isSignedIn(), await owners()]).toEqual([true, { userId: 'ann' }])
})

test('whoever signs out while the account is asked about keeps their data', async () => {
  const calls = installFakeService(async ({ path }) => {
    if (path === API_PATHS.accountPersonalEpoch) await clearSession()
    return answer(200, { personal_epoch: 0 })
  })
  expect(await settleSignIn(signInTo('EUR', false), vi.fn())).toBe('signed-out')
  expect(calls.to(API_PATHS.accountPersonalEpoch)).toHaveLength(1)
  expect([localOwner.get(), await owners()]).toEqual([data.ownerId, { userId: data.ownerId }])
})

test('a failure ends the session, unless the next start can finish what was begun', async () => {
  const unanswered = () => Promise.reject(new Error('no screen'))
  await expect(settleSignIn(signInTo('EUR'), unanswered)).rejects.toThrow('no screen')
  expect(isSignedIn()).toBe(false)

  await setSession({ userId: 'ann', email: 'a@kavro.test', accessToken: 'a' })
  await powerSync.execute(`
    CREATE TEMP TRIGGER full AFTER INSERT ON ps_data_local__local_user
    BEGIN SELECT RAISE(ABORT, 'disk full'); END`)
  await expect(settleSignIn(signInTo('EUR'), async () => 'keep')).rejects.toThrow('disk full')
  await powerSync.execute('DROP TRIGGER full')
  expect([isSignedIn(), localOwner.get()]).toEqual([true, data.ownerId])
})

test('an account that is deleted while its sign-in asks about the data takes none of it', async () => {
  await prepareAccountErasure()
  installFakeService(() => answer(401, { code: 'account_deleted' }))
  const choose = async () => {
    await expect(fetchPersonalEpoch()).rejects.toThrow('account_deleted')
    return 'keep' as const
  }
  expect(await settleSignIn(signInTo('EUR'), choose)).toBe('signed-out')
  expect([accountDeletedNotice.get(), signedOutNotice.get()]).toEqual([false, true])
  expect([isSignedIn(), await owners()]).toEqual([false, { userId: data.ownerId }])
})
