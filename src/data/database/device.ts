import { platformName } from '@/platform/device'
import type { ReadonlyStore } from '@/platform/store'
import { createDbLock } from '@/services'
import { databaseClient } from './client'
import { createDatabaseHolder } from './holder'
import { assertEmptyDatabase, prepareOpenedDatabase } from './preparation'
import type { KavroPowerSyncDatabase } from './sdkWorkarounds'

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

/** Runs work while nothing is written. */
export const betweenWrites = holder.betweenWrites

/** Removes all data from the device and opens an empty database. */
export const clearLocalDatabase = holder.recreate

/** The sync client's database: always the current instance. */
export const powerSync = holder.proxy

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
