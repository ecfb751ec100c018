import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { contractBroken } from '@/data/database/syncHealth'
import { ApiError } from '@/services'
import { classifyProbe, classifyUpload, createRequestSync } from './refresh'
import { REFRESH_RESULT_MS, refreshPhase, trackRefresh } from './refreshPhase'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

/** A sync client that does only what a test tells it. */
function fakeSync() {
  const status = { connected: true, uploading: false, lastSyncedAt: new Date(1) }
  let tell = () => {}
  let uploadFailure: { error: unknown } | null = { error: 'old' }
  const sync = {
    queued: 0,
    owner: 'ann',
    offline: false,
    stalled: false,
    reconnect: vi.fn(async () => {}),
    triggerUpload: vi.fn(),
    change(news: Partial<typeof status>): Promise<unknown> {
      Object.assign(status, news)
      tell()
      return vi.advanceTimersByTimeAsync(0)
    },
    fail(error: unknown): void {
      uploadFailure = { error }
    },
  }
  const request = createRequestSync({
    enabled: true,
    hasSession: () => true,
    isConnected: () => true,
    owner: () => sync.owner,
    networkOffline: () => sync.offline,
    probe: async () => 'token',
    pendingCount: async () => sync.queued,
    status: () => status,
    uploadFailure: () => uploadFailure,
    onStatus(listener) {
      tell = listener
      return () => {}
    },
    triggerUpload: sync.triggerUpload,
    reconnect: sync.reconnect,
    checkpointStalled: () => sync.stalled,
    setTimer(callback, ms) {
      const timer = setTimeout(callback, ms)
      return () => clearTimeout(timer)
    },
  })
  return { sync, request }
}

test('with nothing to send, the stream starts anew and tells the latest', async () => {
  const { sync, request } = fakeSync()
  const refresh = request()
  expect(request()).toBe(refresh)
  await sync.change({ connected: false })
  await sync.change({ connected: true })
  await sync.change({ lastSyncedAt: new Date(2) })
  expect(await refresh).toEqual({ kind: 'synced' })
  expect(sync.reconnect).toHaveBeenCalledOnce()
})

test('queued writes go up first; a sync from before their upload does not count', async () => {
  const { sync, request } = fakeSync()
  sync.queued = 2
  const refresh = request()
  await sync.change({ uploading: true })
  await sync.change({ lastSyncedAt: new Date(2) })
  sync.queued = 0
  sync.stalled = true
  await sync.change({ uploading: false })
  await sync.change({ lastSyncedAt: new Date(3) })
  expect(await refresh).toEqual({ kind: 'stalled' })
  expect(sync.triggerUpload).toHaveBeenCalledOnce()
  expect(sync.reconnect).not.toHaveBeenCalled()
})

test('a stalled upload restarts the stream once, and the refresh ends at its deadline', async () => {
  const { sync, request } = fakeSync()
  sync.queued = 1
  const refresh = request()
  await vi.advanceTimersByTimeAsync(2999)
  expect(sync.reconnect).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  sync.queued = 0
  await sync.change({ connected: false })
  await vi.advanceTimersByTimeAsync(12_000)
  expect(await refresh).toEqual({ kind: 'stream-down' })
  expect(sync.reconnect).toHaveBeenCalledOnce()
  expect(vi.getTimerCount()).toBe(0)
})

test('only a new failure of the upload ends the refresh', async () => {
  const { sync, request } = fakeSync()
  sync.queued = 1
  const refresh = request()
  await sync.change({ uploading: true })
  sync.fail(new ApiError('unexpected', 413))
  await sync.change({ uploading: false })
  expect(await refresh).toEqual({ kind: 'upload-error', reason: 'too-large' })
})

test('another owner’s stream is left alone', async () => {
  const { sync, request } = fakeSync()
  sync.queued = 1
  const refresh = request()
  await vi.advanceTimersByTimeAsync(1000)
  sync.owner = 'ben'
  await vi.advanceTimersByTimeAsync(2000)
  expect(await refresh).toEqual({ kind: 'signed-out' })
  expect(sync.reconnect).not.toHaveBeenCalled()
})

test.each([
  [new ApiError('network', 0), 'network', 'network'],
  [new ApiError('session_expired', 401), 'session', 'session'],
  [new ApiError('client_outdated', 426), 'outdated', 'contract'],
  [new ApiError('rate_limited', 429), 'server', 'rate-limited'],
  [new ApiError('unexpected', 413), 'server', 'too-large'],
  [new Error('other'), 'server', 'server'],
])('%s is a failure of %s for the probe, of %s for the upload', (error, probe, upload) => {
  expect([classifyProbe(error), classifyUpload(error)]).toEqual([probe, upload])
  contractBroken.set(true)
  expect(classifyUpload(error)).toBe('contract')
  contractBroken.set(false)
})

test('screens see a refresh run, end and pass, however many asked for it', async () => {
  const seen: string[] = []
  const unsubscribe = refreshPhase.subscribe(() => seen.push(refreshPhase.get().kind))
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const broken = Promise.reject(new Error('unexpected'))
  expect(trackRefresh(broken)).toBe(trackRefresh(broken))
  expect(await trackRefresh(broken)).toEqual({ kind: 'timeout' })
  await vi.advanceTimersByTimeAsync(REFRESH_RESULT_MS)
  expect(seen).toEqual(['running', 'done', 'idle'])
  unsubscribe()
})
