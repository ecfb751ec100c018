import type { SyncStatus } from '@powersync/common'
import { powerSync } from '@/data/database'
import { triggerUpload } from '@/data/database/sdkWorkarounds'
import { checkpointFailed, contractBroken } from '@/data/database/syncHealth'
import { localOwner } from '@/data/owner/owner'
import { offline } from '@/platform/offline'
import { singleFlight } from '@/platform/singleFlight'
import { useStore } from '@/platform/store'
import {
  ApiError,
  currentSession,
  fetchPowerSyncToken,
  isAuthenticated,
  SYNC_ENABLED,
} from '@/services'
import { type RefreshOutcome, trackRefresh, type UploadErrorReason } from './refreshPhase'
import { isSyncConnected, lastUploadFailure, reconnectSync, uploadQueueCount } from './start'

/** How long one refresh may take. */
const REFRESH_DEADLINE_MS = 15_000
/** How long queued writes may wait for their upload to begin before the stream is restarted. */
const UPLOAD_START_MS = 3000
/** How long a newer sync may take before the stream is restarted. */
const CHECKPOINT_WAIT_MS = 5000

type RefreshDependencies = {
  enabled: boolean
  hasSession(): boolean
  isConnected(): boolean
  owner(): string | null
  networkOffline(): boolean
  /** Fails unless the service still hands out credentials for the stream. */
  probe(): Promise<unknown>
  pendingCount(): Promise<number>
  status(): Pick<SyncStatus, 'connected' | 'lastSyncedAt' | 'uploading'>
  /** Why the last upload failed, if it did; another object for each failure. */
  uploadFailure(): { readonly error: unknown } | null
  onStatus(listener: () => void): () => void
  triggerUpload(): void
  reconnect(): Promise<void>
  checkpointStalled(): boolean
  /** Gives the timer's canceller. */
  setTimer(callback: () => void, ms: number): () => void
}

/** Synchronises now: sends what is queued, then waits for a newer sync. One run at a time. */
export const createRequestSync = (deps: RefreshDependencies): (() => Promise<RefreshOutcome>) =>
  singleFlight(async () => {
    if (!deps.enabled) return { kind: 'disabled' }
    if (!deps.hasSession()) return { kind: 'signed-out' }
    if (deps.networkOffline()) return { kind: 'offline' }
    if (!deps.isConnected()) return { kind: 'not-connected' }
    return runRefresh(deps)
  })

async function runRefresh(deps: RefreshDependencies): Promise<RefreshOutcome> {
  const owner = deps.owner()
  const change = createWakeUp()
  const cleanUps = [deps.onStatus(change.tell)]
  let finished = false
  let restarted = false
  let lastSync = syncTime()

  function syncTime(): number | undefined {
    return deps.status().lastSyncedAt?.getTime()
  }

  /** Starts a timer, and gives whether it has run out. */
  function timer(ms: number): () => boolean {
    let isOver = false
    const end = () => {
      isOver = true
      change.tell()
    }
    cleanUps.push(deps.setTimer(end, ms))
    return () => isOver
  }

  const deadline = new Promise<RefreshOutcome>((resolve) => {
    const end = () => {
      if (deps.networkOffline()) resolve({ kind: 'offline' })
      else resolve({ kind: deps.status().connected ? 'timeout' : 'stream-down' })
    }
    cleanUps.push(deps.setTimer(end, REFRESH_DEADLINE_MS))
  })

  async function refresh(): Promise<RefreshOutcome> {
    const refusal = await probe()
    if (refusal) return refusal
    if (finished) return { kind: 'timeout' }
    const hasQueue = (await deps.pendingCount()) > 0
    return (await (hasQueue ? pushQueue() : restartOnce())) ?? newerSync()
  }

  async function probe(): Promise<RefreshOutcome | null> {
    try {
      await deps.probe()
      return null
    } catch (error) {
      const reason = classifyProbe(error)
      if (reason === 'network') return { kind: 'offline' }
      if (reason === 'session' || !deps.hasSession()) return { kind: 'signed-out' }
      return { kind: reason === 'outdated' ? 'outdated' : 'unavailable' }
    }
  }

  async function pushQueue(): Promise<RefreshOutcome | null> {
    const oldFailure = deps.uploadFailure()
    const isLate = timer(UPLOAD_START_MS)
    let hasStarted = false
    deps.triggerUpload()
    while (!finished) {
      const { uploading } = deps.status()
      const failure = deps.uploadFailure()
      // Whatever arrives from here on may already answer the upload.
      lastSync = syncTime()
      hasStarted ||= uploading
      if (!uploading) {
        if (failure && failure !== oldFailure) return outcomeOfFailure(failure.error)
        if ((await deps.pendingCount()) === 0) return null
        if (!hasStarted && isLate()) {
          const refusal = await restartOnce()
          if (refusal) return refusal
        }
      }
      await change.next()
    }
    return null
  }

  /** A stalled stream comes back with a restart, or not at all. */
  async function restartOnce(): Promise<RefreshOutcome | null> {
    if (restarted) return null
    if (!deps.hasSession() || deps.owner() !== owner) return { kind: 'signed-out' }
    if (!deps.isConnected()) return { kind: 'not-connected' }
    restarted = true
    await deps.reconnect()
    return null
  }

  async function newerSync(): Promise<RefreshOutcome> {
    const isLate = timer(CHECKPOINT_WAIT_MS)
    while (!finished) {
      const time = syncTime()
      if (deps.status().connected && time !== undefined && time !== lastSync) {
        return { kind: deps.checkpointStalled() ? 'stalled' : 'synced' }
      }
      const refusal = isLate() ? await restartOnce() : null
      if (refusal) return refusal
      await change.next()
    }
    return { kind: 'timeout' }
  }

  try {
    return await Promise.race([refresh(), deadline])
  } finally {
    finished = true
    for (const cleanUp of cleanUps) cleanUp()
    change.tell()
  }
}

/** Lets one sleeper wait for the next change; one that came while it was busy wakes it at once. */
function createWakeUp() {
  let isNews = false
  let wake = () => {}
  return {
    tell(): void {
      isNews = true
      wake()
    },
    async next(): Promise<void> {
      if (!isNews) {
        await new Promise<void>((resolve) => {
          wake = resolve
        })
      }
      isNews = false
    },
  }
}

export function classifyProbe(error: unknown): 'network' | 'session' | 'outdated' | 'server' {
  if (!(error instanceof ApiError)) return 'server'
  switch (error.code) {
    case 'network':
      return 'network'
    case 'session_expired':
    case 'unauthorized':
      return 'session'
    case 'client_outdated':
      return 'outdated'
    default:
      return 'server'
  }
}

export function classifyUpload(error: unknown): UploadErrorReason | 'network' | 'session' {
  if (contractBroken.get()) return 'contract'
  if (!(error instanceof ApiError)) return 'server'
  if (error.status === 413) return 'too-large'
  switch (error.code) {
    case 'network':
      return 'network'
    case 'rate_limited':
      return 'rate-limited'
    case 'session_expired':
    case 'session_changed':
      return 'session'
    case 'client_outdated':
      return 'contract'
    default:
      return 'server'
  }
}

function outcomeOfFailure(error: unknown): RefreshOutcome {
  const reason = classifyUpload(error)
  if (reason === 'network') return { kind: 'offline' }
  if (reason === 'session') return { kind: 'signed-out' }
  return { kind: 'upload-error', reason }
}

const refresh = createRequestSync({
  enabled: SYNC_ENABLED,
  hasSession: isAuthenticated,
  isConnected: isSyncConnected,
  owner: localOwner.get,
  networkOffline: offline.get,
  probe: fetchPowerSyncToken,
  pendingCount: uploadQueueCount,
  status: () => powerSync.currentStatus,
  uploadFailure: lastUploadFailure,
  onStatus: (listener) => powerSync.registerListener({ statusChanged: listener }),
  triggerUpload: () => triggerUpload(powerSync),
  reconnect: reconnectSync,
  checkpointStalled: checkpointFailed.get,
  setTimer(callback, ms) {
    const timer = setTimeout(callback, ms)
    return () => clearTimeout(timer)
  },
})

/** Synchronises now, and shows it on all screens; never fails. */
export const requestSync = (): Promise<RefreshOutcome> => trackRefresh(refresh())

/** Whether there is anything to synchronise with. */
export const useRefreshAvailable = (): boolean => useStore(currentSession) !== null && SYNC_ENABLED
