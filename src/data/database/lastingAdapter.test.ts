import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { LockContext } from '@powersync/common'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FileLostError } from './fileConnection'
import { fileOutOfReach, fileReopened } from './fileReach'
import { LastingAdapter } from './lastingAdapter'
import { NodeAdapter } from './nodeAdapter'

let folder: string
let adapter: LastingAdapter
/** What the browser opened, the newest last. */
let openings: Opening[]

type Opening = { file: NodeAdapter; tellClosed: (event?: unknown) => void; end: () => void }

const resume = vi.fn(async () => {})

const open = vi.fn(async () => {
  const file = new NodeAdapter(join(folder, 'kavro.db'))
  await file.initialize()
  const end = vi.fn()
  const closed = new Promise((tellClosed) => {
    openings.push({ file, tellClosed, end })
  })
  return { adapter: file, closed, end }
})

function newest(): Opening {
  const opening = openings.at(-1)
  if (!opening) throw new Error('nothing is open')
  return opening
}

class ClosedFile extends LockContext {
  executeRaw(): Promise<never> {
    return Promise.reject(new Error('disk I/O error'))
  }
}

/** Closes the file as a browser does: the database still takes questions, and fails over them. */
async function closeFile({ file }: Opening): Promise<void> {
  await file.close()
  file.readLock = (work) => work(new ClosedFile())
  file.writeLock = file.readLock
}

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
  folder = mkdtempSync(join(tmpdir(), 'kavro-lasting-'))
  openings = []
  adapter = new LastingAdapter({ name: 'kavro.db', open, resume })
  await adapter.execute('CREATE TABLE entries (name TEXT)')
})

afterEach(async () => {
  await adapter.close().catch(() => {})
  fileOutOfReach.set(false)
  rmSync(folder, { recursive: true })
  vi.restoreAllMocks()
})

const save = (name: string) =>
  adapter.writeTransaction((tx) => tx.execute('INSERT INTO entries VALUES (?)', [name]))

const saved = async () => {
  const rows = await adapter.getAll<{ name: string }>('SELECT name FROM entries')
  return rows.map(({ name }) => name)
}

test('a closed file opens again for the next write, and all who watch it are told', async () => {
  await save('before')
  const tablesUpdated = vi.fn()
  const reopened = vi.fn()
  adapter.registerListener({ tablesUpdated })
  const stop = fileReopened.add(reopened)
  const first = newest()
  await closeFile(first)

  await save('after')
  expect(await saved()).toEqual(['before', 'after'])
  expect(first.end).toHaveBeenCalled()
  expect(openings).toHaveLength(2)
  expect(resume).toHaveBeenCalled()
  expect(reopened).toHaveBeenCalledTimes(1)
  expect(tablesUpdated).toHaveBeenCalledWith({ tables: ['entries'] })
  stop()
})

test.for([[new FileLostError(), new FileLostError()], [new Error('disk I/O error')]])(
  'a file that is closed once more on its way is opened again: %s',
  async (failures) => {
    for (const failure of failures) open.mockRejectedValueOnce(failure)
    newest().tellClosed()
    await save('after')
    expect(await saved()).toEqual(['after'])
    expect(fileOutOfReach.get()).toBe(false)
  },
)

test('a write that waits for a lost answer goes to the newly opened file', async () => {
  newest().file.writeLock = () => new Promise(() => {})
  const saving = save('waiting')
  await vi.waitFor(() => expect(openings).toHaveLength(1))
  newest().tellClosed()
  await saving
  expect(await saved()).toEqual(['waiting'])
})

test.for([{ carriedOut: true }, { carriedOut: false }])(
  'a commit without an answer counts if it was carried out: $carriedOut',
  async ({ carriedOut }) => {
    const { file, tellClosed } = newest()
    const writeLock = file.writeLock.bind(file)
    file.writeLock = (work) =>
      writeLock((context) => {
        const executeRaw = context.executeRaw.bind(context)
        context.executeRaw = async (sql, parameters) => {
          if (sql !== 'COMMIT') return executeRaw(sql, parameters)
          await executeRaw(carriedOut ? sql : 'ROLLBACK')
          tellClosed()
          return new Promise(() => {})
        }
        return work(context)
      })
    const saving = save('once').then(
      () => true,
      () => false,
    )
    expect(await saving).toBe(carriedOut)
    expect(await saved()).toEqual(carriedOut ? ['once'] : [])
  },
)

test('a write that was cut in half is not repeated by itself', async () => {
  const halfWay = adapter.writeTransaction(async (tx) => {
    await tx.execute(`INSERT INTO entries VALUES ('half')`)
    newest().tellClosed()
    await tx.execute(`INSERT INTO entries VALUES ('whole')`)
  })
  await expect(halfWay).rejects.toThrow()
  // Node's own connection lives on, unlike a browser's worker.
  await openings[0]?.file.close()
  await save('next')
  expect(await saved()).toEqual(['next'])
})

test('a busy database is waited for, and opened no second time', async () => {
  let finish = () => {}
  const long = adapter.writeTransaction(async (tx) => {
    await new Promise<void>((resolve) => {
      finish = resolve
    })
    await tx.execute(`INSERT INTO entries VALUES ('long')`)
  })
  newest().file.readLock = newest().file.writeLock
  vi.useFakeTimers()
  const looking = adapter.reopenIfLost()
  await vi.advanceTimersByTimeAsync(3_600_000)
  vi.useRealTimers()
  finish()
  await long
  expect(await looking).toBe(false)
  expect(openings).toHaveLength(1)
})

test('who waits in vain for the lock hears of it while another has it', async () => {
  const { file } = newest()
  file.readLock = () => new Promise(() => {})
  file.writeLock = () => Promise.reject(new Error('timed out'))
  await expect(save('late')).rejects.toThrow('timed out')
})

test('what was being written has ended before the file opens again', async () => {
  const { file, end } = newest()
  let finish = () => {}
  const last = adapter.writeTransaction(async (tx) => {
    await tx.execute(`INSERT INTO entries VALUES ('last')`)
    await new Promise<void>((resolve) => {
      finish = resolve
    })
  })
  file.readLock = () => Promise.reject(new Error('disk I/O error'))
  const looking = adapter.reopenIfLost()
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(end).not.toHaveBeenCalled()
  finish()
  await last
  expect(await looking).toBe(true)
  expect(await saved()).toEqual(['last'])
})

test('a lost file can be closed, and nothing opens it after that', async () => {
  newest().tellClosed()
  await adapter.close()
  const known = openings.length
  await expect(save('late')).rejects.toThrow()
  expect(openings).toHaveLength(known)
  for (const { end } of openings) expect(end).toHaveBeenCalled()
})

test('a file that was deleted is not replaced by an empty one', async () => {
  await closeFile(newest())
  rmSync(join(folder, 'kavro.db'))
  await expect(save('lost')).rejects.toThrow('исчез')
  expect(fileOutOfReach.get()).toBe(true)
})
