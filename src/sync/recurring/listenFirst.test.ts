import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { agreementCheckpoint } from '@/data/contributions/agreementCheckpoint'
import { isAnythingDue } from '@/data/recurring/catchUp'
import { offline } from '@/platform/offline'
import { clearSession, setSession } from '@/services/session/session'
import { installFakeService } from '@/services/testing/fakeService'
import { reconnectSync } from '../connection/start'
import { listenFirst } from './listenFirst'

vi.hoisted(() => {
  process.env.EXPO_PUBLIC_KAVRO_API_URL = 'http://service.test'
  process.env.EXPO_PUBLIC_KAVRO_SYNC_URL = 'http://service.test'
})
vi.mock('@/data/recurring/catchUp', () => ({ isAnythingDue: vi.fn(async () => true) }))
vi.mock('../connection/start', () => ({
  reconnectSync: vi.fn(async () => agreementCheckpoint.set(false)),
}))

beforeEach(async () => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  installFakeService(() => new Response())
  await setSession({ userId: 'anna', email: 'a@kavro.test', accessToken: 'a', refreshToken: 'r' })
  // From before the device was put away.
  agreementCheckpoint.set(true)
})
afterEach(async () => {
  vi.restoreAllMocks()
  vi.useRealTimers()
  await clearSession()
})

/** Listens after an absence; gives whether that is over. */
function listen(): () => boolean {
  let isOver = false
  void listenFirst({ wasAway: true }).then(() => {
    isOver = true
  })
  return () => isOver
}

it('ends with the first download since the return, or when a call would have failed', async () => {
  const isOver = listen()
  await vi.advanceTimersByTimeAsync(14_000)
  expect(isOver()).toBe(false)
  agreementCheckpoint.set(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(isOver()).toBe(true)

  const isOverToo = listen()
  await vi.advanceTimersByTimeAsync(15_000)
  expect(isOverToo()).toBe(true)
})

it('begins anew when the device has slept meanwhile', async () => {
  const isOver = listen()
  await vi.advanceTimersByTimeAsync(1_000)
  vi.setSystemTime(Date.now() + 86_400_000)
  await vi.advanceTimersByTimeAsync(14_000)
  expect([isOver(), vi.mocked(reconnectSync).mock.calls.length]).toEqual([false, 2])
  await vi.advanceTimersByTimeAsync(15_000)
  expect(isOver()).toBe(true)
})

it('gives a laptop that wakes up the time to find its network', async () => {
  vi.spyOn(offline, 'get').mockReturnValue(true)
  const isOver = listen()
  await vi.advanceTimersByTimeAsync(5_000)
  expect(isOver()).toBe(false)
})

it.each<[string, () => unknown]>([
  ['nothing is due', () => vi.mocked(isAnythingDue).mockResolvedValueOnce(false)],
  ['nobody is signed in', clearSession],
])('takes no time when %s', async (_, arrange) => {
  await arrange()
  const isOver = listen()
  await vi.advanceTimersByTimeAsync(0)
  expect(isOver()).toBe(true)
})
