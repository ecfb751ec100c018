import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createDbLock } from '@/services'
import { databaseClient } from './client'
import { createDatabaseHolder, type DatabaseHolder, databaseFiles } from './holder'
import { assertEmptyDatabase, LocalDbNotEmptyError, prepareOpenedDatabase } from './preparation'

let folder: string
let file: string
let holder: DatabaseHolder

const open = vi.fn(databaseClient.open)
const deleteFile = vi.fn(databaseClient.deleteFile)
const prepare = vi.fn(prepareOpenedDatabase)

beforeEach(() => {
  vi.clearAllMocks()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  folder = mkdtempSync(join(tmpdir(), 'kavro-holder-'))
  file = join(folder, 'kavro.db')
  holder = createDatabaseHolder({
    client: { open, deleteFile },
    fileName: file,
    lock: createDbLock(null, { announce: () => {} }),
    prepare,
    verifyEmpty: assertEmptyDatabase,
  })
})

afterEach(async () => {
  await holder.moveTo(join(folder, 'closed.db'))
  rmSync(folder, { recursive: true })
})

const write = (id: string) =>
  holder.proxy.execute(`INSERT INTO local_user (id, bound_user_id) VALUES (?, 'u')`, [id])
const rows = () => holder.proxy.getAll('SELECT id FROM local_user')

test('opens once for all callers', async () => {
  await Promise.all([holder.ensureReady(), holder.ensureReady()])
  await holder.ensureReady()
  expect(open).toHaveBeenCalledTimes(1)
  expect(prepare).toHaveBeenCalledTimes(1)
})

test('an opening that failed is tried again on a new instance, which listeners follow', async () => {
  const replaced = vi.fn()
  const statusChanged = vi.fn()
  holder.subscribe(replaced)
  writeFileSync(file, 'This is no database. '.repeat(100))
  await expect(holder.ensureReady()).rejects.toThrow('not a database')
  const unlisten = holder.proxy.registerListener({ statusChanged })
  rmSync(file)

  await holder.ensureReady()
  expect(await rows()).toEqual([])
  expect(replaced).toHaveBeenCalledTimes(1)
  expect(statusChanged).toHaveBeenCalledWith(holder.current().currentStatus)
  unlisten()
})

test('a wipe leaves an empty database, and those who call meanwhile join it', async () => {
  await holder.ensureReady()
  await write('old')
  const before = holder.current()
  // Each caller writes as soon as it may: no second wipe may take that away.
  const writing = ['a', 'b', 'c'].map(async (id) => {
    await holder.recreate()
    await write(id)
  })
  await Promise.all(writing)
  await holder.ensureReady()
  expect(await rows()).toEqual([{ id: 'a' }, { id: 'b' }, { id: 'c' }])
  expect(holder.current()).not.toBe(before)
  expect(open).toHaveBeenCalledTimes(2)
})

test('a wipe that could not delete a file deletes the others, and is finished by the next opening', async () => {
  await holder.ensureReady()
  await write('old')
  deleteFile.mockImplementationOnce(async () => {
    throw new Error('in use')
  })
  await expect(holder.recreate()).rejects.toThrow('in use')
  expect(deleteFile.mock.calls.map(([name]) => name)).toEqual(databaseFiles(file))
  expect(open).toHaveBeenCalledTimes(1)
  expect(holder.wipeFailed.get()).toBe(true)

  await holder.ensureReady()
  expect(holder.wipeFailed.get()).toBe(false)
  expect(await rows()).toEqual([])
})

test('a wiped database that holds rows is not used', async () => {
  await holder.ensureReady()
  prepare.mockImplementationOnce(async () => {
    await write('survivor')
  })
  await expect(holder.recreate()).rejects.toThrow(LocalDbNotEmptyError)
  await expect(rows()).rejects.toThrow()
  await holder.ensureReady()
  expect(await rows()).toEqual([])
})
