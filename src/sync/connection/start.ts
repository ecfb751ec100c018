import { clearLocalDatabase, fileReopened, powerSync } from '@/data/database'
import { checkpointFailed, contractBroken } from '@/data/database/syncHealth'
import { noteSpaceUnsent } from '@/data/signals/unsentWrites'
import { singleFlight } from '@/platform/singleFlight'
import { createStore, type ReadonlyStore } from '@/platform/store'
import { clientOutdated, currentSession, SYNC_ENABLED } from '@/services'
import {
  confirmAccountEpoch,
  epochHoldPending,
  localEpoch,
  markScrubbed,
  scrubbedEpoch,
} from '../erasure/epoch'
import { createEpochGate } from '../erasure/epochGate'
import { createEpochWatch } from '../erasure/epochWatch'
import { purgeErasedPersonal, redactErasedJournal } from '../erasure/erasedWrites'
import { seedAfterErasure } from '../erasure/seedAfterErasure'
import { KavroConnector } from '../upload/connector'
import { localSpaceOf } from '../upload/localSpace'
import { clearMoveLinks, readMoveLinks } from '../upload/moveLinks'
import { recordRejections } from '../upload/rejections'
import { clearSuperseded, readSuperseded } from '../upload/superseded'
import { subscribeClockJump } from './clockJump'
import { unwatchConnection, watchConnection, watchTables } from './connectionWatches'

/** "stopped": a stop came in between, or the service no longer speaks with this version. */
type StartSyncResult = 'disabled' | 'no-session' | 'stopped' | 'already' | 'connected'

const connector = new KavroConnector(
  recordRejections,
  (writes) => noteSpaceUnsent(writes, localSpaceOf),
  { read: readSuperseded, clear: clearSuperseded },
  localEpoch,
  createEpochGate({ pending: epochHoldPending, confirm: confirmAccountEpoch }),
  { read: readMoveLinks, clear: clearMoveLinks },
)

const epochWatch = createEpochWatch({
  purge: purgeErasedPersonal,
  redactJournal: redactErasedJournal,
  loadScrubbed: scrubbedEpoch,
  saveScrubbed: markScrubbed,
  onNextApply,
  scrubDb: powerSync,
})

function onNextApply(callback: () => void): void {
  const asked = Date.now()
  const unlisten = powerSync.registerListener({
    statusChanged({ lastSyncedAt }) {
      if ((lastSyncedAt?.getTime() ?? 0) <= asked) return
      unlisten()
      callback()
    },
  })
}

/** Whether the sync client has taken our connection; its status tells whether data flows. */
let connected = false
/** Whose session the last start was for. */
let syncedUserId: string | null = null
const due = createStore(false)
/** Rises with every stop, so that whatever began before can tell. */
let generation = 0
let connecting: Promise<StartSyncResult> | null = null
let stopping: Promise<void> | null = null
let unwatchEpoch: (() => void) | null = null
let followsClock = false

export const isSyncConnected = (): boolean => connected

/** Whether there should be a connection: not before it is settled what a sign-in does to the data. */
export const syncDue: ReadonlyStore<boolean> = due

export const lastUploadFailure = (): { readonly error: unknown } | null => connector.uploadFailure

/** How many writes wait for their upload. */
export const uploadQueueCount = async (): Promise<number> =>
  (await powerSync.getUploadQueueStats()).count

/** Connects to the sync service, which then keeps the connection by itself. */
export async function startSync(): Promise<StartSyncResult> {
  if (!SYNC_ENABLED) return 'disabled'
  const session = currentSession.get()
  if (!session) return 'no-session'
  syncedUserId = session.userId
  due.set(true)
  if (clientOutdated.get()) return 'stopped'
  if (connected) return 'already'
  if (connecting) return connecting

  const run: Promise<StartSyncResult> = connect(generation).finally(() => {
    if (connecting === run) connecting = null
  })
  connecting = run
  return run
}

async function connect(begunIn: number): Promise<StartSyncResult> {
  // The SDK's own promise waits for the stream, which may not come up for hours.
  const accepted = new AbortController()
  const isUnderWay = powerSync.waitForStatus(
    (status) => status.connecting || status.connected,
    accepted.signal,
  )
  await Promise.race([powerSync.connect(connector), isUnderWay]).finally(() => accepted.abort())
  if (begunIn !== generation) return 'stopped'

  connected = true
  watchEpoch()
  watchConnection(() => begunIn === generation)
  followClock()
  return 'connected'
}

/** Erasures are heeded even after a stop: their rows may have arrived just before it. */
function watchEpoch(): void {
  const check = async () => {
    await epochWatch.check()
    await seedAfterErasure()
  }
  unwatchEpoch?.()
  unwatchEpoch = watchTables(['userSettings'], 100, check)
  void check()
}

/**
 * Restarts the stream when the clock jumps. Set back, it lets the time of the last sync lie ahead, and
 * whoever waits for a later one would wait in vain. A jump forward is mostly a sleep, in which the
 * connection may have died: Android doesn't tell, and its timers have stood still.
 */
function followClock(): void {
  if (followsClock) return
  followsClock = true
  subscribeClockJump((jumpMs) => {
    if (!connected) return
    const seconds = Math.round(jumpMs / 1000)
    console.warn(`[sync] скачок часов ${seconds} с, переподключение потока`)
    reconnectSync().catch((error: unknown) => {
      console.warn('[sync] переподключение после скачка часов', error)
    })
  })
}

/** Ends the connection; an upload under way may finish first. */
export function stopSync(): Promise<void> {
  generation += 1
  unwatchConnection()
  if (!connected && !connecting) return stopInFlight()
  connecting = null
  stopping ??= disconnect().finally(() => {
    stopping = null
  })
  return stopping
}

/** Waits for a stop that is under way: until then, a start would find itself connected already. */
export const stopInFlight = async (): Promise<void> => stopping ?? undefined

async function disconnect(): Promise<void> {
  await powerSync.disconnect()
  connected = false
}

/** Begins a new stream in place of one that has stalled, unless the sync is just being stopped. */
export const reconnectSync = singleFlight(async () => {
  if (!connected || stopping) return
  const stopped = stopSync()
  const begunIn = generation
  await stopped
  if (begunIn === generation) await startSync()
})

// What the stream had agreed with the service is gone with the connection to the file.
fileReopened.add(() => {
  reconnectSync().catch((error: unknown) => {
    console.warn('[sync] переподключение после повторного открытия базы', error)
  })
})

/** Wipes the database. What connected the old one must not pass for a connection of the new one. */
export async function disconnectAndClear(): Promise<void> {
  forgetConnect()
  try {
    await clearLocalDatabase()
    // What was uploaded from the old database holds up no download of the new one.
    checkpointFailed.set(false)
  } finally {
    forgetConnect()
    connected = false
  }
}

function forgetConnect(): void {
  generation += 1
  connecting = null
}

// The sync client would go on with the next user's session, and send them what is still queued.
currentSession.subscribe(() => {
  if (syncedUserId === null || currentSession.get()?.userId === syncedUserId) return
  due.set(false)
  stopSync().catch((error: unknown) => {
    console.warn('[sync] остановка синхронизации после конца сессии не выполнена', error)
  })
})

clientOutdated.subscribe(() => {
  contractBroken.set(true)
  stopSync().catch((error: unknown) => {
    console.warn('[sync] остановка синхронизации устаревшего клиента не выполнена', error)
  })
})
