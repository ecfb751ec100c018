import { wrapPowerSyncWithKysely } from '@powersync/kysely-driver'
import type { CompiledQuery, UnknownRow } from 'kysely'
import { platformName } from '@/platform/device'
import type { ReadonlyStore } from '@/platform/store'
import { createDbLock } from '@/services'
import type { KavroTables } from '../schema/records'
import { databaseClient } from './client'
import { createDatabaseHolder } from './holder'
import { assertEmptyDatabase, prepareOpenedDatabase } from './preparation'
import { recordPlugin, repeatedReading } from './recordPlugin'
import type { KavroPowerSyncDatabase } from './sdkWorkarounds'

export type { KavroPowerSyncDatabase }

// Only one tab works on the data, so there is nobody to ask for the file before a wipe.
const lock = createDbLock(globalThis.navigator?.locks, { announce: () => {} })

const holder = createDatabaseHolder({
  client: databaseClient,
  fileName: 'kavro.db',
  lock,
  prepare: prepareOpenedDatabase,
  verifyEmpty: assertEmptyDatabase,
})

/** Opens the database, once; everything else here needs it open. */
export const ensureDatabaseReady = holder.ensureReady

/** Removes all data from the device and opens an empty database. */
export const clearLocalDatabase = holder.recreate

/** The sync client's database: always the current instance. */
export const powerSync = holder.proxy

/**
 * Every query of the app is built from this. In a transaction, use its handle only: a write through
 * `db` would wait for the transaction, and a read would miss its changes.
 */
export const db = wrapPowerSyncWithKysely<KavroTables>(powerSync, { plugins: [recordPlugin] })

/**
 * Runs a built query whenever it is called. What has not changed since the last time is the very
 * same record again, and the same list if nothing has.
 */
export function repeatedQuery(query: CompiledQuery): () => Promise<readonly unknown[]> {
  const read = repeatedReading(query)
  return async () => read(await powerSync.getAll<UnknownRow>(query.sql, [...query.parameters]))
}

/** The sync client's current instance, for those who must follow it to the next one. */
export const databaseInstance: ReadonlyStore<KavroPowerSyncDatabase> = {
  get: holder.current,
  subscribe: holder.subscribe,
}

/** For a browser's start, which may have to delete a former user's data before it opens any. */
export const unopenedDatabase = { exclusive: lock.exclusive, deleteFile: holder.deleteFiles }

/** Whether a browser still holds data that it was to erase; a phone tells whoever asked for it. */
export const wipeFailed: ReadonlyStore<boolean> = {
  get: () => platformName === 'web' && holder.wipeFailed.get(),
  subscribe: holder.wipeFailed.subscribe,
}

/** For tests and measurements, which have a database file each. */
export const moveDatabaseTo = holder.moveTo
