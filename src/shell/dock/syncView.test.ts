import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createListeners } from '@/platform/listeners'
import type { RefreshOutcome } from '@/sync'
import {
  deriveSyncView,
  type EngineStatus,
  refreshBanner,
  type SyncFacts,
  type SyncView,
} from './syncView'
import { watchSyncView } from './watchSyncView'

const MINUTE = 60_000
const SYNCED: EngineStatus = {
  connected: true,
  connecting: false,
  uploading: false,
  lastSyncedAt: new Date(5),
}
const NEVER_SYNCED = { ...SYNCED, lastSyncedAt: undefined }
const DOWN = { ...SYNCED, connected: false }

const FACTS: SyncFacts = {
  enabled: true,
  isDue: true,
  status: SYNCED,
  pending: 0,
  checkpointStalled: false,
  contractMismatch: false,
  clientOutdated: false,
  networkOffline: false,
  awaitingFirstSyncSince: null,
  connectingSince: null,
  now: MINUTE,
}

test.for<[SyncView['state'], Partial<SyncFacts>]>([
  ['off', { isDue: false, networkOffline: true }],
  ['unknown', { status: null, networkOffline: true }],
  ['offline', { networkOffline: true, clientOutdated: true }],
  ['contract-mismatch', { status: DOWN, clientOutdated: true }],
  ['contract-mismatch', { contractMismatch: true, checkpointStalled: true }],
  ['stalled', { checkpointStalled: true, pending: 1 }],
  ['syncing', { status: NEVER_SYNCED, awaitingFirstSyncSince: 0 }],
  ['first-sync-stalled', { status: NEVER_SYNCED, awaitingFirstSyncSince: 0, now: MINUTE + 1 }],
  ['syncing', { pending: 1 }],
  ['syncing', { status: { ...SYNCED, uploading: true } }],
  ['synced', {}],
  // Faults of a connection count only while there is one.
  ['connecting', { status: DOWN, connectingSince: MINUTE, contractMismatch: true }],
  ['offline', { status: { ...DOWN, connecting: true }, connectingSince: 0 }],
  ['offline', { status: DOWN }],
])('the sync is %s with %o', ([state, facts]) => {
  expect(deriveSyncView({ ...FACTS, ...facts }).state).toBe(state)
})

test('a refresh by hand is told of, except where the sync state says it all', () => {
  const done = (outcome: RefreshOutcome) => refreshBanner({ kind: 'done', outcome })
  expect(refreshBanner({ kind: 'running' })).toMatchObject({ tone: 'neutral', announce: false })
  expect(done({ kind: 'signed-out' })).toBeNull()
  expect(done({ kind: 'upload-error', reason: 'too-large' })).toEqual({
    key: 'sync.refresh.uploadError.tooLarge',
    tone: 'warning',
    announce: true,
  })
})

/** A watched sync whose every part a test can move. */
function watchFakeSync(status: EngineStatus) {
  const network = createListeners()
  const clock = createListeners()
  const statuses = createListeners<[EngineStatus]>()
  const world = { status, pendingCount: async () => 0 }
  const shown: string[] = []
  const end = watchSyncView(
    {
      enabled: true,
      isDue: () => true,
      status: () => world.status,
      pendingCount: () => world.pendingCount(),
      networkOffline: () => false,
      checkpointStalled: () => false,
      contractMismatch: () => false,
      clientOutdated: () => false,
      onStatus: statuses.add,
      onNetwork: network.add,
      onClockJump: clock.add,
      onChange: () => () => {},
    },
    ({ state }) => shown.push(state),
  )
  const report = (next: EngineStatus) => {
    world.status = next
    statuses.tell(next)
  }
  return { world, shown, end, report, tellNetwork: network.tell, tellClockJump: clock.tell }
}

beforeEach(() => {
  vi.useFakeTimers({ now: 0 })
})
afterEach(() => {
  vi.useRealTimers()
})

test('a wait becomes a warning by itself, and the network gives it its time again', async () => {
  const { shown, tellNetwork, report, end } = watchFakeSync(DOWN)
  await vi.advanceTimersByTimeAsync(10_000)
  tellNetwork()
  await vi.advanceTimersByTimeAsync(15_000)
  expect(shown).toEqual(['connecting', 'connecting'])
  await vi.advanceTimersByTimeAsync(1)
  expect(shown.at(-1)).toBe('offline')

  report(NEVER_SYNCED)
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(shown.at(-1)).toBe('syncing')
  await vi.advanceTimersByTimeAsync(1)
  expect(shown.at(-1)).toBe('first-sync-stalled')

  end()
  expect(vi.getTimerCount()).toBe(0)
})

test('a connection that ended before a night’s sleep is not offline in the morning', async () => {
  const { shown, tellClockJump } = watchFakeSync(DOWN)
  await vi.advanceTimersByTimeAsync(0)
  vi.setSystemTime(480 * MINUTE)
  tellClockJump()
  await vi.advanceTimersByTimeAsync(15_000)
  expect(shown).toEqual(['connecting', 'connecting'])
})

test('a count that arrives late does not bring an old state back', async () => {
  const { world, shown, report } = watchFakeSync(SYNCED)
  await vi.advanceTimersByTimeAsync(0)
  let answer = (_count: number) => {}
  world.pendingCount = () => new Promise((resolve) => (answer = resolve))
  report({ ...SYNCED, uploading: true })
  const answerLate = answer
  world.pendingCount = async () => 0
  report(SYNCED)
  await vi.advanceTimersByTimeAsync(0)
  answerLate(1)
  await vi.advanceTimersByTimeAsync(0)
  expect(shown).toEqual(['synced', 'synced'])
})

test('without a count nobody knows what was sent', async () => {
  const { world, shown, report } = watchFakeSync(SYNCED)
  world.pendingCount = async () => Promise.reject(new Error('closed'))
  report(SYNCED)
  await vi.advanceTimersByTimeAsync(0)
  expect(shown).toEqual(['unknown'])
})
