import { copyFileSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { sql } from 'kysely'
import { db, ensureDatabaseReady, moveDatabaseTo, powerSync } from '@/data/database'
import { forgetOwner, localOwner } from '@/data/owner/owner'
import type { NewRecord, RecordOf, UserSettingsRecord } from '@/data/schema/records'
import { activeScope, PERSONAL_SCOPE } from '@/data/scope/scope'
import { randomUuid } from '@/platform/random'
import { type SampleTable, sampleRow } from './samples'

const folder = mkdtempSync(join(tmpdir(), 'kavro-'))
process.once('exit', () => rmSync(folder, { recursive: true, force: true }))

let prepared: Promise<string> | null = null

/** An empty database with all its tables, which takes longer to make than to copy. */
function preparedFile(): Promise<string> {
  prepared ??= prepare(join(folder, 'prepared.db'))
  return prepared
}

async function prepare(file: string): Promise<string> {
  await moveDatabaseTo(file)
  await ensureDatabaseReady()
  // What only the write-ahead log holds would not be copied.
  await powerSync.execute('PRAGMA wal_checkpoint(TRUNCATE)')
  return file
}

/** One entry of the upload queue: what the service would get. */
export type QueuedWrite = {
  op: 'PUT' | 'PATCH' | 'DELETE'
  table: string
  id: string
  /** Column values by SQL name; a PUT leaves empty columns out, a PATCH unchanged ones. */
  data: Record<string, unknown>
}

export type TestData = {
  ownerId: string
  /** Stores a row as if it had long been synced; fields that don't matter may be left out. */
  add<Table extends SampleTable>(
    table: Table,
    fields?: Partial<NewRecord<Table>>,
  ): Promise<RecordOf<Table>>
  /** Stores a row as if it had just been written here, so that it waits for its upload; gives its id. */
  write(table: SampleTable, fields?: object): Promise<string>
  /** Adds a space of which the owner is a member, and gives its id. */
  addSpace(fields?: Partial<NewRecord<'spaces'>>): Promise<string>
  /** What the app has queued for upload since the test began. */
  queue(): Promise<QueuedWrite[]>
  close(): Promise<void>
}

/**
 * A database of its own for a test: a real file, opened through the app's own code, so that `db`
 * and everything built on it work as they do on a device.
 *
 *     const data = await openTestData({ mainCurrency: 'EUR' })
 *     const account = await data.add('accounts', { currency: 'USD' })
 *     await renameAccount(account.id, 'Wallet')
 *     expect(await data.queue()).toMatchObject([{ op: 'PATCH', table: 'accounts' }])
 *     await data.close()
 *
 * It holds an owner with settings and nothing else, of any id unless `userId` gives one;
 * `{ owner: null }` leaves even those out.
 */
export async function openTestData(
  settings: Partial<UserSettingsRecord> | { owner: null } = {},
): Promise<TestData> {
  const file = join(folder, `${randomUuid()}.db`)
  copyFileSync(await preparedFile(), file)
  await moveDatabaseTo(file)
  await ensureDatabaseReady()

  const { userId: ownerId = randomUuid() } = 'owner' in settings ? {} : settings
  forgetOwner()
  activeScope.set(PERSONAL_SCOPE)
  if (!('owner' in settings)) {
    await add('userSettings', { id: ownerId, userId: ownerId, ...settings })
    localOwner.set(ownerId)
  }

  async function add<Table extends SampleTable>(
    table: Table,
    fields: Partial<NewRecord<Table>> = {},
  ): Promise<RecordOf<Table>> {
    const row: { id: string } = { ...sampleRow(table, ownerId), ...fields }
    return db.transaction().execute(async (tx) => {
      const stored = await tx
        .insertInto<SampleTable>(table)
        .values(row)
        .returningAll()
        .$castTo<RecordOf<Table>>()
        .executeTakeFirstOrThrow()
      await sql`delete from ps_crud where id = (select max(id) from ps_crud)`.execute(tx)
      return stored
    })
  }

  return {
    ownerId,
    add,
    async write(table, fields) {
      const row = { ...sampleRow(table, ownerId), ...fields }
      await db.insertInto<SampleTable>(table).values(row).execute()
      return row.id
    },
    async addSpace(fields) {
      const space = await add('spaces', fields)
      await add('spaceMembers', { spaceId: space.id })
      return space.id
    },
    async queue() {
      const entries = await powerSync.getAll<{ data: string }>(
        'SELECT data FROM ps_crud ORDER BY id',
      )
      return entries.map((entry) => {
        const { op, type, id, data } = JSON.parse(entry.data)
        return { op, table: type, id, data: data ?? {} }
      })
    },
    async close() {
      await moveDatabaseTo(join(folder, 'closed.db'))
      rmSync(file, { force: true })
      forgetOwner()
    },
  }
}
