import { wrapPowerSyncWithKysely } from '@powersync/kysely-driver'
import type { CompiledQuery, UnknownRow } from 'kysely'
import { createPromiseChain } from '@/platform/promiseChain'
import type { KavroTables } from '../schema/records'
import { powerSync } from './device'
import { recordPlugin, repeatedReading } from './recordPlugin'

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
  const inTurn = createPromiseChain()
  return async () => {
    const rows = await powerSync.getAll<UnknownRow>(query.sql, [...query.parameters])
    return inTurn(() => read(rows))
  }
}
