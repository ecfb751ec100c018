import { wrapPowerSyncWithKysely } from '@powersync/kysely-driver'
import type { KavroTables } from '../schema/records'
import { databaseClient } from './client'
import { createDatabaseHolder } from './holder'
import { assertEmptyDatabase, prepareOpenedDatabase } from './preparation'
import { recordPlugin } from './recordPlugin'

export type { KavroPowerSyncDatabase } from './sdkWorkarounds'

const holder = createDatabaseHolder({
  client: databaseClient,
  fileName: 'kavro.db',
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
export const db = wrapPowerSyncWithKysely<KavroTables>(powerSync, { plugins: [recordPlugin()] })

export const databaseInstanceSnapshot = holder.current
export const subscribeDatabaseInstance = holder.subscribe

/** For tests and measurements, which have a database file each. */
export const moveDatabaseTo = holder.moveTo
