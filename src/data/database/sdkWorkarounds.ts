import { type CommonPowerSyncDatabase, CrudBatch } from '@powersync/common'
import { getFromSyncService } from './syncGet'
import { checkpointFailed } from './syncHealth'

// Everything that leans on the sync SDK beyond its public interface, or steps around it, is here.
// What else to know of it: its tables are views, so a write always reports 0 affected rows (ask
// with "returning"), and "insert or replace" silently replaces.

/** The sync client's database. */
export type KavroPowerSyncDatabase = CommonPowerSyncDatabase

/** Makes a new instance of the SDK's database fit for Kavro. */
export function tamed(database: KavroPowerSyncDatabase): KavroPowerSyncDatabase {
  // The file opens from the constructor on. A failure there belongs to whoever waits for it, and
  // must not count as unhandled before someone does.
  database.waitForReady().catch(() => {})
  sendSyncGetsThroughApp(database)
  completeWithoutCheckpoint(database)
  return database
}

/**
 * With a checkpoint, a row written during the upload would vanish from the device until the
 * service's stream has caught up. Without it, the SDK asks for one itself once the queue is empty,
 * and holds downloads back until then.
 */
function completeWithoutCheckpoint(database: KavroPowerSyncDatabase): void {
  const getCrudBatch = database.getCrudBatch.bind(database)
  database.getCrudBatch = async (limit) => {
    const batch = await getCrudBatch(limit)
    return batch && new CrudBatch(batch.crud, batch.haveMore, () => batch.complete())
  }
}

/**
 * The first entries of a batch as one of their own: completing it leaves the others in the queue.
 * The SDK could only read the queue once more, which takes time, and which may have changed.
 */
export function leadingPart(database: object, { crud }: CrudBatch, count: number): CrudBatch {
  const leading = crud.slice(0, count)
  const last = leading.at(-1)
  return new CrudBatch(leading, count < crud.length, async () => {
    if (last) await closeUpTo(database, last.clientId)
  })
}

/** Takes the entries up to this position off the upload queue. */
export async function closeUpTo(database: object, queueId: number): Promise<void> {
  if (!hasBucketStorage(database)) throw new Error('[db] SDK синхронизации изменился')
  await database.bucketStorageAdapter.handleCrudCheckpoint(queueId)
}

const hasBucketStorage = (
  database: object,
): database is {
  bucketStorageAdapter: { handleCrudCheckpoint(lastQueueId: number): Promise<void> }
} => 'bucketStorageAdapter' in database

/** The part of the SDK's HTTP client that we use or replace. */
type SyncRemote = {
  get(path: string, headers?: Record<string, string>): Promise<unknown>
  buildRequest(path: string): Promise<{ url: string; headers: Record<string, string> }>
  invalidateCredentials(): void
}

type SyncStreams = {
  generateSyncStreamImplementation(...connection: unknown[]): { options: { remote: SyncRemote } }
}

/** GETs to the sync service take the app's own road, as all its other requests do. */
function sendSyncGetsThroughApp(database: KavroPowerSyncDatabase): void {
  if (!makesSyncStreams(database)) throw new Error('[db] SDK синхронизации изменился')
  const generate = database.generateSyncStreamImplementation.bind(database)
  database.generateSyncStreamImplementation = (...connection) => {
    const stream = generate(...connection)
    const { remote } = stream.options
    remote.get = (path, headers) => getThroughAppFetch(remote, path, headers)
    return stream
  }
}

const makesSyncStreams = (database: object): database is SyncStreams =>
  'generateSyncStreamImplementation' in database

const WRITE_CHECKPOINT_PATH = '/write-checkpoint2.json'

/** Asks the sync service; a 401 makes the client fetch new credentials for its next request. */
export async function getThroughAppFetch(
  remote: SyncRemote,
  path: string,
  headers: Record<string, string> = {},
): Promise<unknown> {
  const request = await remote.buildRequest(path)
  const answer = await getFromSyncService(request.url, { ...headers, ...request.headers })
  if (answer.status === 401) remote.invalidateCredentials()
  if (!answer.ok) throw new Error(`powersync GET ${request.url}: HTTP ${answer.status}`)
  const body: unknown = JSON.parse(answer.text)
  // This checkpoint ends the hold on downloads, also after one that an upload asked for in vain.
  if (path.startsWith(WRITE_CHECKPOINT_PATH)) checkpointFailed.set(false)
  return body
}

/** Uploads what is queued without waiting for the next write; nothing without a connection. */
export function triggerUpload(database: KavroPowerSyncDatabase): void {
  if (hasSyncStream(database)) database.syncStreamImplementation?.triggerCrudUpload()
}

const hasSyncStream = (
  database: object,
): database is { syncStreamImplementation: { triggerCrudUpload(): void } | null } =>
  'syncStreamImplementation' in database
