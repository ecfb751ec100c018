import type { SyncStatus } from '@powersync/common'
import type { PlainMessageKey } from '@/i18n'
import type { RefreshOutcome, RefreshPhase } from '@/sync'
import type { StatusTone } from './StatusBanner'

/** How long a connected sync may take to complete for the first time before the user is told. */
export const FIRST_SYNC_DEADLINE_MS = 60_000
/** How long the sync may take to connect before it counts as offline. */
export const CONNECTING_DEADLINE_MS = 15_000

/** Whether the user's records reach the service. */
type SyncViewState =
  | 'off'
  | 'unknown'
  | 'offline'
  | 'connecting'
  | 'syncing'
  | 'synced'
  | 'first-sync-stalled'
  | 'stalled'
  | 'contract-mismatch'

export interface SyncView {
  readonly state: SyncViewState
  /** How many writes wait for their upload. */
  readonly pending: number
  readonly lastSyncedAt: Date | undefined
}

/** What the view reads of the sync client's status. */
export type EngineStatus = Pick<
  SyncStatus,
  'connected' | 'connecting' | 'uploading' | 'lastSyncedAt'
>

/** All that the view is made of; times are milliseconds. */
export interface SyncFacts {
  /** Whether this build syncs at all. */
  readonly enabled: boolean
  /** Whether it should be connected: somebody is signed in, and their sign-in is settled. */
  readonly isDue: boolean
  readonly status: EngineStatus | null
  readonly pending: number
  readonly checkpointStalled: boolean
  readonly contractMismatch: boolean
  readonly clientOutdated: boolean
  readonly networkOffline: boolean
  /** Since when the stream has been connected without a completed sync. */
  readonly awaitingFirstSyncSince: number | null
  /** Since when the stream has not been connected. */
  readonly connectingSince: number | null
  readonly now: number
}

export const deriveSyncView = (facts: SyncFacts): SyncView => ({
  state: stateOf(facts),
  pending: facts.pending,
  lastSyncedAt: facts.status?.lastSyncedAt,
})

function stateOf(facts: SyncFacts): SyncViewState {
  const { status, now, awaitingFirstSyncSince, connectingSince } = facts
  if (!facts.enabled || !facts.isDue) return 'off'
  if (!status) return 'unknown'
  if (facts.networkOffline) return 'offline'
  if (facts.clientOutdated) return 'contract-mismatch'

  if (!status.connected) {
    if (isOver(connectingSince, CONNECTING_DEADLINE_MS, now)) return 'offline'
    return status.connecting || connectingSince !== null ? 'connecting' : 'offline'
  }
  if (facts.contractMismatch) return 'contract-mismatch'
  if (facts.checkpointStalled) return 'stalled'
  if (!status.lastSyncedAt) {
    const isLate = isOver(awaitingFirstSyncSince, FIRST_SYNC_DEADLINE_MS, now)
    return isLate ? 'first-sync-stalled' : 'syncing'
  }
  return facts.pending > 0 || status.uploading ? 'syncing' : 'synced'
}

const isOver = (since: number | null, deadline: number, now: number): boolean =>
  since !== null && now - since > deadline

/** Since when a connected stream has been without a completed sync. */
export const trackFirstSyncWait = (
  since: number | null,
  status: EngineStatus | null,
  now: number,
): number | null => (status?.connected && !status.lastSyncedAt ? (since ?? now) : null)

/** Since when the stream has not been connected. */
export const trackConnectingSince = (
  since: number | null,
  status: EngineStatus | null,
  now: number,
): number | null => (status && !status.connected ? (since ?? now) : null)

// ---- What the bar says -----------------------------------------------------------------------

interface SyncBanner {
  readonly key: PlainMessageKey
  readonly tone: StatusTone
  readonly announce: boolean
}

const quiet = (key: PlainMessageKey): SyncBanner => ({ key, tone: 'neutral', announce: false })
const warning = (key: PlainMessageKey): SyncBanner => ({ key, tone: 'warning', announce: true })

/** What the bar says of a sync state; null where there is nothing to say. */
export const SYNC_BANNER: Readonly<Record<SyncViewState, SyncBanner | null>> = {
  off: null,
  synced: null,
  connecting: quiet('sync.state.connecting'),
  syncing: quiet('sync.state.syncing'),
  unknown: warning('sync.state.unknown'),
  offline: warning('sync.state.offline'),
  'first-sync-stalled': warning('sync.state.first-sync-stalled'),
  stalled: warning('sync.state.stalled'),
  'contract-mismatch': warning('sync.state.contract-mismatch'),
}

/** What the bar says of a refresh that the user asked for; null leaves it to the sync state. */
export function refreshBanner(phase: RefreshPhase): SyncBanner | null {
  if (phase.kind === 'idle') return null
  if (phase.kind === 'running') return quiet('sync.refresh.running')
  return outcomeBanner(phase.outcome)
}

function outcomeBanner(outcome: RefreshOutcome): SyncBanner | null {
  switch (outcome.kind) {
    case 'signed-out':
    case 'disabled':
      return null
    case 'synced':
      return { key: 'sync.refresh.synced', tone: 'neutral', announce: true }
    case 'upload-error':
      return warning(UPLOAD_ERROR[outcome.reason])
    default:
      return warning(FAILED_REFRESH[outcome.kind])
  }
}

const FAILED_REFRESH = {
  offline: 'sync.refresh.offline',
  timeout: 'sync.refresh.timeout',
  'stream-down': 'sync.refresh.streamDown',
  unavailable: 'sync.refresh.unavailable',
  'not-connected': 'sync.refresh.notConnected',
  stalled: 'sync.refresh.stalled',
  outdated: 'sync.clientOutdated.title',
} as const satisfies Partial<Record<RefreshOutcome['kind'], PlainMessageKey>>

const UPLOAD_ERROR = {
  server: 'sync.refresh.uploadError.server',
  contract: 'sync.refresh.uploadError.contract',
  'too-large': 'sync.refresh.uploadError.tooLarge',
  'rate-limited': 'sync.refresh.uploadError.rateLimited',
} as const satisfies Record<string, PlainMessageKey>
