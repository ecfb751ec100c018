import { afterEach, beforeEach, expect, test } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db, powerSync } from '.'
import { stampedEpoch, writerRev } from './metadata'
import { assertEmptyDatabase, checkpointAfterErasure, LocalDbNotEmptyError } from './preparation'

let data: TestData
beforeEach(async () => {
  data = await openTestData({ owner: null })
})
afterEach(() => data.close())

/** Queues an entry with this metadata, and gives back what it bears after the stamp. */
async function stamped(metadata: unknown): Promise<unknown> {
  const entry = JSON.stringify({ op: 'PUT', id: 'a', type: 'accounts', metadata })
  await powerSync.execute('INSERT INTO ps_crud (data) VALUES (?)', [entry])
  const last = await powerSync.get<{ metadata: unknown; type: string }>(
    `SELECT data ->> '$.metadata' AS metadata, json_type(data, '$.metadata') AS type
     FROM ps_crud ORDER BY id DESC LIMIT 1`,
  )
  expect(last.type).toBe('text')
  return JSON.parse(String(last.metadata))
}

test('every queued write bears the highest epoch that the device knows', async () => {
  const bare = { personal_epoch: 0, writer_rev: 2 }
  expect(await stamped(undefined)).toEqual(bare)
  expect(await stamped('no json')).toEqual(bare)
  expect(await stamped('[1]')).toEqual(bare)
  expect(await stamped('{"kept":"yes","writer_rev":1}')).toEqual({ kept: 'yes', ...bare })

  await data.add('userSettings', { personalEpoch: 2 })
  await data.add('userSettings', { personalEpoch: 5 })
  expect(await stamped(undefined)).toMatchObject({ personal_epoch: 5 })
  await db
    .insertInto('personalEpochState')
    .values({ id: 'current', knownEpoch: 7, scrubbedEpoch: 0 })
    .execute()
  expect(await stamped(undefined)).toMatchObject({ personal_epoch: 7 })
})

test.each([
  ['{"personal_epoch":0,"writer_rev":2}', 0, 2],
  [{ personal_epoch: 3, writer_rev: 1 }, 3, 1],
  ['{"personal_epoch":-1,"writer_rev":1.5}', null, 0],
  ['{"personal_epoch":"3"}', null, 0],
  ['no json', null, 0],
  [null, null, 0],
])('metadata %j reads as epoch %j of revision %j', (metadata, epoch, revision) => {
  expect(stampedEpoch(metadata)).toBe(epoch)
  expect(writerRev(metadata)).toBe(revision)
})

test('after a wipe, a row in any table or in the queue is found', async () => {
  await assertEmptyDatabase(powerSync)
  await db.insertInto('moveLinks').values({ id: 'n', oldId: 'o' }).execute()
  await expect(assertEmptyDatabase(powerSync)).rejects.toThrow(
    new LocalDbNotEmptyError('ps_data_local__move_links'),
  )
})

test('deleted rows are overwritten, and leave the write-ahead log with a checkpoint', async () => {
  const [setting] = (await powerSync.execute('PRAGMA secure_delete')).array
  expect(setting).toEqual({ secure_delete: 1 })
  await checkpointAfterErasure(powerSync)
  const [log] = (await powerSync.execute('PRAGMA wal_checkpoint')).array
  expect(log).toMatchObject({ busy: 0, log: 0 })
})
