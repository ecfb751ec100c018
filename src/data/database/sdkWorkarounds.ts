import { type CommonPowerSyncDatabase, CrudBatch } from '@powersync/common'
import { checkpointFailed } from './syncHealth'
import { fetchWriteCheckpoint, type SyncRemote } from './writeCheckpoint'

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
  confirmUploadsThroughApp(database)
  letGoAfterFailure(database)
  return database
}

/**
 * After some errors, as of a full disk, SQLite takes a transaction back by itself. The ROLLBACK that
 * follows then fails, and over that the query builder would never let go of the database.
 */
function letGoAfterFailure(database: KavroPowerSyncDatabase): void {
  const writeTransaction = database.writeTransaction.bind(database)
  database.writeTransaction = (work, timeout) =>
    writeTransaction((transaction) => {
      const rollback = transaction.rollback.bind(transaction)
      // Whoever wrote hears of the first error, which is what went wrong.
      transaction.rollback = () => rollback().catch(() => {})
      return work(transaction)
    }, timeout)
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

type SyncStreams = {
  generateSyncStreamImplementation(...connection: unknown[]): { options: { remote: SyncRemote } }
}

/**
 * Once the queue is empty, the SDK asks the service to confirm the uploads, and holds downloads back
 * until it has. It gets nothing else.
 */
function confirmUploadsThroughApp(database: KavroPowerSyncDatabase): void {
  if (!makesSyncStreams(database)) throw new Error('[db] SDK синхронизации изменился')
  // Without a stream there is nothing to hold back, and the SDK asks again when it has one. A mark
  // from before would be shown until then.
  database.registerListener({
    statusChanged({ connected }) {
      if (!connected) checkpointFailed.set(false)
    },
  })
  const generate = database.generateSyncStreamImplementation.bind(database)
  database.generateSyncStreamImplementation = (...connection) => {
    const stream = generate(...connection)
    const { remote } = stream.options
    remote.get = async (path) => {
      try {
        const answer = await fetchWriteCheckpoint(remote, path)
        checkpointFailed.set(false)
        return answer
      } catch (error) {
        console.error('[sync] не удалось снять write checkpoint, приём изменений заморожен', error)
        if (database.connected) checkpointFailed.set(true)
        throw error
      }
    }
    return stream
  }
}

const makesSyncStreams = (database: object): database is SyncStreams =>
  'generateSyncStreamImplementation' in database

/** Uploads what is queued without waiting for the next write; nothing without a connection. */
export function triggerUpload(database: KavroPowerSyncDatabase): void {
  if (hasSyncStream(database)) database.syncStreamImplementation?.triggerCrudUpload()
}

const hasSyncStream = (
  database: object,
): database is { syncStreamImplementation: { triggerCrudUpload(): void } | null } =>
  'syncStreamImplementation' in database
