import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { db } from '@/data/database'
import { bootResult } from '@/data/owner/bootOutcome'
import { localOwner } from '@/data/owner/owner'
import { runRecurringCatchUpOnce } from '@/data/recurring/runner'
import { restoreScopeOnBoot } from '@/data/spaces/openSpace'
import { appNow, localDayOf } from '@/i18n'
import { createPlatformKv } from '@/platform/kv'
import { clearSession, currentSession } from '@/services'
import { setSession } from '@/services/session/session'
import { answer, installFakeService } from '@/services/testing/fakeService'
import {
  completeLocalSetup,
  prepareAccountErasure,
  resumeInterruptedOnBoot,
  scheduleAccountBootstrap,
  startSync,
} from '@/sync'
import { claimDevice, clearBinding, clearIntent, writeIntent } from '@/sync/owner/binding'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { bootstrapData } from './boot'

// A browser's start asks for its tab and its cookie first; all the rest is everybody's.
vi.mock('@/platform/device', async (original) => ({ ...(await original()), platformName: 'ios' }))
vi.mock('@/platform/kv', async () => {
  const { createMemoryKv } = await import('@/platform/localKv')
  const device = createMemoryKv()
  return { createPlatformKv: () => device }
})
vi.mock('@/sync', { spy: true })
vi.mock('@/data/spaces/openSpace', { spy: true })

const ANNA = 'b6c6d2f5-9a3e-4c61-9f3b-3a2f7f0c7a11'
const kv = createPlatformKv()
let data: TestData

beforeEach(async () => {
  vi.clearAllMocks()
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(console, 'error').mockReturnValue()
  installFakeService(() => answer(204))
  await clearSession()
  await clearBinding(kv)
  await clearIntent(kv)
  data = await openTestData({ owner: null })
})
afterEach(() => data.close())

const settingsOf = (userId: string) => data.add('userSettings', { id: userId, userId })
const signInAs = (userId: string) =>
  setSession({ userId, email: 'anna@kavro.test', accessToken: 'a', refreshToken: 'r' })

describe('whose data it finds', () => {
  it('gives a new device an owner with starter data and this month’s budget', async () => {
    expect(await bootstrapData()).toBe('local')
    expect(localOwner.get()).not.toBeNull()
    const periods = await db.selectFrom('budgetPeriods').select('userId').execute()
    expect(periods).toEqual([{ userId: localOwner.get() }])
    expect(await db.selectFrom('categories').select('id').execute()).not.toHaveLength(0)
  })

  it('shows nothing while two owners are possible', async () => {
    await settingsOf(ANNA)
    await settingsOf(data.ownerId)
    expect(await bootstrapData()).toBe('unresolved')
    const owners = expect.arrayContaining([ANNA, data.ownerId])
    expect(bootResult.get().detail).toEqual({ reason: 'ambiguous-owner', owners })
    expect(startSync).not.toHaveBeenCalled()
  })

  it('waits for an account that has not arrived yet, and opens one that has', async () => {
    await signInAs(ANNA)
    expect(await bootstrapData()).toBe('awaiting-account')
    expect(localOwner.get()).toBe(ANNA)
    expect(scheduleAccountBootstrap).toHaveBeenCalledWith(ANNA)
    await settingsOf(ANNA)
    expect(await bootstrapData()).toBe('local')
  })
})

it('opens a budget whose currency only a newer version knows, and posts what it can', async () => {
  await data.add('userSettings', { id: ANNA, userId: ANNA, mainCurrency: 'QQQ' })
  const spaceId = (await data.add('spaces')).id
  await data.add('spaceMembers', { spaceId, userId: ANNA })
  const { id: accountId } = await data.add('accounts', { spaceId })
  const repeat = {
    userId: ANNA,
    spaceId,
    accountId,
    autoPost: true,
    nextDate: localDayOf(appNow()),
  }
  await data.add('recurringTransactions', { ...repeat, rrule: 'FREQ=DAILY' })
  expect(await bootstrapData()).toBe('local')
  expect(await db.selectFrom('transactions').select('spaceId').execute()).toEqual([{ spaceId }])
})

it('does not wait long for repeats that look for a rate on a silent network', async () => {
  const owner = { userId: ANNA }
  await data.add('userSettings', { ...owner, id: ANNA })
  const { id: accountId } = await data.add('accounts', owner)
  const repeat = { ...owner, accountId, currency: 'USD', autoPost: true, nextDate: '2026-02-01' }
  await data.add('recurringTransactions', repeat)
  let endSilence = () => {}
  const silence = new Promise<Response>((resolve) => {
    endSilence = () => resolve(answer(503))
  })
  const { calls } = installFakeService(() => silence)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const start = bootstrapData()
  await vi.waitFor(() =>
    expect(calls.map(({ path }) => path)).toContain('/fx/rates?date=2026-02-01'),
  )
  vi.advanceTimersByTime(2_000)
  expect(await start).toBe('local')
  vi.useRealTimers()
  endSilence()
  await runRecurringCatchUpOnce()
})

describe('a session beside somebody else’s data', () => {
  beforeEach(async () => {
    await settingsOf(data.ownerId)
    await signInAs(ANNA)
  })

  it.each([
    ['was never settled', async () => {}],
    ['had been left before her data came', () => claimDevice(kv, ANNA)],
  ])('is left when its sign-in %s', async (_, arrange) => {
    await arrange()
    expect(await bootstrapData()).toBe('local')
    expect(currentSession.get()).toBeNull()
    expect(localOwner.get()).toBe(data.ownerId)
  })

  it.each([
    ['the device is hers', () => Promise.all([claimDevice(kv, ANNA), settingsOf(ANNA)])],
    ['her data is on the move', () => writeIntent(kv, { from: data.ownerId, to: ANNA })],
  ])('shows nothing when %s', async (_, arrange) => {
    await arrange()
    vi.mocked(resumeInterruptedOnBoot).mockRejectedValueOnce(new Error('disk'))
    expect(await bootstrapData()).toBe('unresolved')
    expect(currentSession.get()?.userId).toBe(ANNA)
    expect(bootResult.get().detail).toEqual({ reason: 'foreign-rows', owners: [data.ownerId] })
  })
})

describe('a step that fails', () => {
  it.each([
    ['erasing a deleted account', prepareAccountErasure],
    ['finishing interrupted work', resumeInterruptedOnBoot],
    ['restoring the scope', restoreScopeOnBoot],
    ['connecting', startSync],
  ])('does not stop the start: %s', async (_, step) => {
    vi.mocked<() => Promise<unknown>>(step).mockRejectedValueOnce(new Error('no'))
    expect(await bootstrapData()).toBe('local')
    expect(bootResult.get().outcome).toBe('local')
  })

  it('stops it where the data is not ready, until it is run again', async () => {
    vi.mocked(completeLocalSetup).mockRejectedValueOnce(new Error('disk'))
    await expect(bootstrapData()).rejects.toThrow('disk')
    expect(startSync).not.toHaveBeenCalled()
    expect(await bootstrapData()).toBe('local')
  })
})

it('publishes what it found before the sync starts', async () => {
  await settingsOf(ANNA)
  await settingsOf(data.ownerId)
  await bootstrapData()
  await db.deleteFrom('userSettings').where('userId', '=', ANNA).execute()
  vi.mocked(startSync).mockImplementationOnce(async () => {
    expect(bootResult.get().outcome).toBe('local')
    return 'no-session'
  })
  expect(await bootstrapData()).toBe('local')
  expect(startSync).toHaveResolvedWith('no-session')
})
