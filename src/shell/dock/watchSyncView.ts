import {
  CONNECTING_DEADLINE_MS,
  deriveSyncView,
  type EngineStatus,
  FIRST_SYNC_DEADLINE_MS,
  type SyncView,
  trackConnectingSince,
  trackFirstSyncWait,
} from './syncView'

type Unsubscribe = () => void

/** Where the watch learns about the sync. */
export interface SyncSources {
  readonly enabled: boolean
  isDue(): boolean
  status(): EngineStatus
  pendingCount(): Promise<number>
  networkOffline(): boolean
  checkpointStalled(): boolean
  contractMismatch(): boolean
  clientOutdated(): boolean
  onStatus(listener: (status: EngineStatus) => void): Unsubscribe
  onNetwork(listener: () => void): Unsubscribe
  /** The clock jumps: it was set, or the device has slept. */
  onClockJump(listener: () => void): Unsubscribe
  /** Whether the sync is due, or its health, has changed. */
  onChange(listener: () => void): Unsubscribe
}

/** Shows the sync as it is now and after every change, until it is ended. */
export function watchSyncView(sources: SyncSources, show: (view: SyncView) => void): Unsubscribe {
  let latest = 0
  let awaitingFirstSyncSince: number | null = null
  let connectingSince: number | null = null
  let deadline: ReturnType<typeof setTimeout> | undefined

  async function look(status = sources.status()): Promise<void> {
    latest += 1
    const run = latest
    const now = Date.now()
    awaitingFirstSyncSince = trackFirstSyncWait(awaitingFirstSyncSince, status, now)
    connectingSince = sources.isDue() ? trackConnectingSince(connectingSince, status, now) : null
    awaitDeadline(now)

    const pending = await sources.pendingCount().catch(() => null)
    // A look that began later knows better, also when its count arrived sooner.
    if (run !== latest) return
    show(
      deriveSyncView({
        enabled: sources.enabled,
        isDue: sources.isDue(),
        status: pending === null ? null : status,
        pending: pending ?? 0,
        checkpointStalled: sources.checkpointStalled(),
        contractMismatch: sources.contractMismatch(),
        clientOutdated: sources.clientOutdated(),
        networkOffline: sources.networkOffline(),
        awaitingFirstSyncSince,
        connectingSince,
        now,
      }),
    )
  }

  /** Looks again just after the next wait has become too long. */
  function awaitDeadline(now: number): void {
    clearTimeout(deadline)
    const waits = [
      awaitingFirstSyncSince !== null && awaitingFirstSyncSince + FIRST_SYNC_DEADLINE_MS,
      connectingSince !== null && connectingSince + CONNECTING_DEADLINE_MS,
    ]
    const left = waits.flatMap((end) => (end !== false && end >= now ? [end - now + 1] : []))
    if (left.length > 0) deadline = setTimeout(look, Math.min(...left))
  }

  /** Back on the network, or after a sleep, the connection gets its full time again. */
  function waitAnew(): void {
    if (!sources.networkOffline()) connectingSince = null
    void look()
  }

  const ends = [
    sources.onStatus(look),
    sources.onChange(() => void look()),
    sources.onNetwork(waitAnew),
    sources.onClockJump(waitAnew),
  ]
  void look()

  return () => {
    latest += 1
    clearTimeout(deadline)
    for (const end of ends) end()
  }
}
