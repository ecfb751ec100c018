import { STAMP_EPOCH_SQL, soundMetadataSql, WRITER_REV } from './metadata'
import type { KavroPowerSyncDatabase } from './sdkWorkarounds'

/** A database that has just been wiped still holds rows. */
export class LocalDbNotEmptyError extends Error {
  override readonly name = 'LocalDbNotEmptyError'

  constructor(readonly table: string) {
    super(`[db] база после стирания не пуста: строки в ${table}`)
  }
}

type OpenedDatabase = Pick<KavroPowerSyncDatabase, 'execute' | 'getAll'>

/** Readies an opened database for use; doing so again changes nothing. */
export async function prepareOpenedDatabase(database: OpenedDatabase): Promise<void> {
  await enableSecureDelete(database)
  await installEpochStamp(database)
}

/** Deleted rows are overwritten in the file. The setting belongs to the connection that writes. */
async function enableSecureDelete(database: OpenedDatabase): Promise<void> {
  const [row] = (await database.execute('PRAGMA secure_delete = ON')).array
  if (row && Object.values(row)[0] !== 1) {
    console.error(`[db] secure_delete не включился: ${JSON.stringify(row)}`)
  }
}

const STAMP = 'kavro_crud_personal_epoch'
const CURRENT_STAMP = `${STAMP}_v4`

/**
 * Stamps every queued write with the personal-data epoch and this writer's revision, inside the
 * write's own transaction. Metadata that is there already is kept. The `|| ''` makes a text of the
 * object, which JSON functions would otherwise nest.
 */
async function installEpochStamp(database: OpenedDatabase): Promise<void> {
  // Asked first: even a statement that changes nothing takes a while, and each start waits for it.
  const stamps = await database.getAll<{ name: string }>(
    `SELECT name FROM sqlite_master WHERE type = 'trigger' AND name LIKE '${STAMP}%'`,
  )
  const installed = stamps.map(({ name }) => name)
  if (!installed.includes(CURRENT_STAMP)) {
    await database.execute(`
      CREATE TRIGGER IF NOT EXISTS ${CURRENT_STAMP} AFTER INSERT ON ps_crud
      BEGIN
        UPDATE ps_crud
        SET data = json_set(data, '$.metadata', json_set(${soundMetadataSql('NEW.data')},
          '$.personal_epoch', (${STAMP_EPOCH_SQL}),
          '$.writer_rev', ${WRITER_REV}
        ) || '')
        WHERE id = NEW.id;
      END`)
  }
  for (const name of installed) {
    if (name !== CURRENT_STAMP) await database.execute(`DROP TRIGGER IF EXISTS ${name}`)
  }
}

/** Proves that no row has survived a wipe, neither of the app's tables nor of the upload queue. */
export async function assertEmptyDatabase(database: KavroPowerSyncDatabase): Promise<void> {
  const tables = await database.getAll<{ name: string }>(`
    SELECT name FROM sqlite_master WHERE type = 'table' AND (
      name IN ('ps_crud', 'ps_oplog')
      OR substr(name, 1, 9) = 'ps_data__'
      OR substr(name, 1, 15) = 'ps_data_local__'
    )`)
  for (const { name } of tables) {
    const quoted = `"${name.replaceAll('"', '""')}"`
    const row = await database.getOptional(`SELECT 1 AS found FROM ${quoted} LIMIT 1`)
    if (row) throw new LocalDbNotEmptyError(name)
  }
}

/** Removes the last traces of erased rows: what the write-ahead log still holds of them. */
export async function checkpointAfterErasure(database: KavroPowerSyncDatabase): Promise<void> {
  await enableSecureDelete(database)
  const result = await database.execute<{ busy: number }>('PRAGMA wal_checkpoint(TRUNCATE)')
  const [row] = result.array
  if (row && row.busy !== 0) {
    const state = JSON.stringify(row)
    console.warn(`[db] wal_checkpoint(TRUNCATE) не завершён, мешает читатель: ${state}`)
  }
}
