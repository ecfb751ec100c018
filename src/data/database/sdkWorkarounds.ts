import type { CommonPowerSyncDatabase } from '@powersync/common'
import { authRuntime } from '@/services'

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
  return database
}

/** The part of the SDK's HTTP client that we use or replace. */
export type SyncRemote = {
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

/** Asks the sync service; a 401 makes the client fetch new credentials for its next request. */
export async function getThroughAppFetch(
  remote: SyncRemote,
  path: string,
  headers: Record<string, string> = {},
): Promise<unknown> {
  const request = await remote.buildRequest(path)
  const answer = await authRuntime().fetchImpl(request.url, {
    method: 'GET',
    headers: { ...headers, ...request.headers },
  })
  if (answer.status === 401) remote.invalidateCredentials()
  if (!answer.ok) throw new Error(`powersync GET ${request.url}: HTTP ${answer.status}`)
  return answer.json()
}
