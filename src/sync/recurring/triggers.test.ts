import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { publishBootOutcome } from '@/data/owner/bootOutcome'
import { localOwner } from '@/data/owner/owner'
import type { RecurringBlockReason } from '@/data/recurring/blocks'
import { publishRecurringHealth } from '@/data/recurring/health'
import { runRecurringCatchUpOnce } from '@/data/recurring/runner'
import { notifyRecurringRetry, type RecurringRetry } from '@/data/signals/recurringRetry'
import { createListeners } from '@/platform/listeners'
import { clearSession } from '@/services'
import { setSession } from '@/services/session/session'
import { installFakeService } from '@/services/testing/fakeService'
import { armRecurringTriggers, createRecurringTriggers, disarmRecurringTriggers } from './triggers'

vi.mock('@/data/recurring/runner', () => ({ runRecurringCatchUpOnce: vi.fn(async () => {}) }))

const QUARTER_HOUR = 15 * 60 * 1000

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

/** Armed triggers among stand-ins of all that they listen to. */
function armed({ hasSession = false, listenFirst = vi.fn(async () => {}) } = {}) {
  const foreground = createListeners()
  const dayChange = createListeners()
  const retry = createListeners<[RecurringRetry]>()
  const health = createListeners()
  const download = createListeners()
  const state = { blocked: new Set<RecurringBlockReason>(), foreground: true }
  const run = vi.fn(async () => {})
  const log = vi.fn()
  const triggers = createRecurringTriggers({
    run,
    log,
    hasBlockedReason: (reason) => state.blocked.has(reason),
    canRun: () => true,
    hasSession: () => hasSession,
    listenFirst,
    isForeground: () => state.foreground,
    subscribeForeground: foreground.add,
    subscribeDayChange: dayChange.add,
    subscribeRetry: retry.add,
    subscribeHealth: health.add,
    subscribeDownload: download.add,
    setTimer: (callback, ms) => setTimeout(callback, ms),
    clearTimer: (timer) => clearTimeout(timer),
  })
  triggers.arm()
  return { triggers, state, run, log, foreground, dayChange, retry, health, download }
}

it('runs when something may help a blocked template, and for what the user has changed', async () => {
  const { state, run, retry } = armed()
  retry.tell('upload')
  retry.tell('rates')
  expect(run).not.toHaveBeenCalled()
  state.blocked.add('pending-edit')
  retry.tell('rates')
  retry.tell('upload')
  expect(run).toHaveBeenCalledTimes(1)
  state.blocked.clear()
  retry.tell('own-rates')
  retry.tell('templates')
  expect(run).toHaveBeenCalledTimes(3)
})

it('looks for a missing rate every quarter of an hour while the app is in front', async () => {
  const { state, run, health, foreground } = armed()
  state.blocked.add('no-rate')
  health.tell()
  await vi.advanceTimersByTimeAsync(2 * QUARTER_HOUR)
  expect(run).toHaveBeenCalledTimes(2)

  state.foreground = false
  await vi.advanceTimersByTimeAsync(2 * QUARTER_HOUR)
  expect(run).toHaveBeenCalledTimes(2)
  state.foreground = true
  foreground.tell()
  await vi.advanceTimersByTimeAsync(QUARTER_HOUR)
  expect(run).toHaveBeenCalledTimes(4)

  state.blocked.clear()
  health.tell()
  expect(vi.getTimerCount()).toBe(0)
})

it('goes on after a failed pass, until disarmed', async () => {
  const { triggers, state, run, log, dayChange } = armed()
  triggers.arm()
  state.blocked.add('no-rate')
  run.mockRejectedValueOnce(new Error('no database'))
  dayChange.tell()
  await vi.advanceTimersByTimeAsync(QUARTER_HOUR)
  expect(log.mock.calls).toEqual([
    ['[recurring] догон по поводу day-change не выполнен', new Error('no database')],
  ])
  expect(run).toHaveBeenCalledTimes(2)

  triggers.disarm()
  dayChange.tell()
  await vi.advanceTimersByTimeAsync(QUARTER_HOUR)
  expect(run).toHaveBeenCalledTimes(2)
  expect(dayChange.count()).toBe(0)
})

it('runs once the device has listened, which each return makes it do anew', async () => {
  const ends: (() => void)[] = []
  const listenFirst = vi.fn(() => new Promise<void>((resolve) => ends.push(resolve)))
  const { triggers, run, retry, foreground, download } = armed({ hasSession: true, listenFirst })
  const runsAfter = async (end: number) => {
    ends[end]?.()
    await vi.advanceTimersByTimeAsync(0)
    return run.mock.calls.length
  }
  foreground.tell()
  retry.tell('templates')
  download.tell()
  expect(listenFirst.mock.calls).toEqual([[{ wasAway: false }], [{ wasAway: true }]])
  expect([await runsAfter(0), await runsAfter(1)]).toEqual([0, 1])
  // What comes late is made up for.
  download.tell()
  expect(run).toHaveBeenCalledTimes(2)

  foreground.tell()
  triggers.disarm()
  triggers.arm()
  expect([await runsAfter(2), await runsAfter(3)]).toEqual([2, 3])
})

it.each<['native' | 'web', number]>([
  ['native', 1],
  ['web', 0],
])(
  'runs for the owner of the data alone, after a sign-out (%s) so often: %i',
  async (transport, afterwards) => {
    installFakeService(() => new Response(), { transport })
    const signIn = (userId: string) =>
      setSession({ userId, email: 'a@kavro.test', accessToken: 'access', refreshToken: 'refresh' })
    publishRecurringHealth({
      completed: true,
      blocked: [
        { templateId: 'rent', reason: 'no-rate', stuckAt: '2026-04-01', at: 0, message: '' },
      ],
    })
    const runs = () => {
      vi.mocked(runRecurringCatchUpOnce).mockClear()
      notifyRecurringRetry('rates')
      return vi.mocked(runRecurringCatchUpOnce).mock.calls.length
    }

    armRecurringTriggers()
    localOwner.set(null)
    expect(runs()).toBe(0)
    localOwner.set('anna')
    publishBootOutcome('awaiting-account')
    expect(runs()).toBe(0)
    await signIn('anna')
    publishBootOutcome('local')
    expect(runs()).toBe(1)

    await clearSession()
    expect(runs()).toBe(afterwards)
    await signIn('boris')
    expect(runs()).toBe(0)
    // He leaves the data as it is.
    await clearSession()
    expect(runs()).toBe(afterwards)
    disarmRecurringTriggers()
  },
)
