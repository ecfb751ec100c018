import { fork } from 'node:child_process'
import { once } from 'node:events'
import { copyFileSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { db, ensureDatabaseReady, moveDatabaseTo, powerSync } from '@/data/database'
import { ensureContributionCategory } from '@/data/seeding/seed'
import { buildNodeProgram } from '../nodeProgram'
import { openTestData } from './fixture'

// Each test starts five processes.
vi.setConfig({ testTimeout: 60_000, hookTimeout: 60_000 })

let program: string
let folder: string

beforeAll(async () => {
  program = await buildNodeProgram('data/dyingWriter')
})
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kavro-crash-'))
})
afterEach(() => rmSync(folder, { recursive: true, force: true }))

/** A device on which one template is due; gives the file. */
async function dueDevice(type: 'expense' | 'contribution'): Promise<string> {
  const data = await openTestData()
  const { id: accountId } = await data.add('accounts')
  const { id: targetAccountId } = await data.add('accounts', { spaceId: await data.addSpace() })
  const { id: categoryId } = await data.add('categories')
  if (type === 'contribution') await ensureContributionCategory()
  const links = type === 'contribution' ? { targetAccountId } : { categoryId }
  await data.add('recurringTransactions', { type, accountId, autoPost: true, ...links })
  await powerSync.execute('DELETE FROM ps_crud')
  const file = join(folder, 'device.db')
  await powerSync.execute('VACUUM INTO ?', [file])
  await data.close()
  return file
}

/** Kills a writer before its n-th writing statement, and gives the file that it leaves. */
async function killedBefore(statement: number, operation: string, device: string) {
  const file = join(folder, `killed-${statement}.db`)
  copyFileSync(device, file)
  const [, signal] = await once(fork(program, [file, operation, String(statement)]), 'exit')
  expect(signal).toBe('SIGKILL')
  return file
}

/** How many transactions a file holds, how many writes it has queued, and what is due next. */
async function contents(file: string) {
  await moveDatabaseTo(file)
  await ensureDatabaseReady()
  const transactions = await db.selectFrom('transactions').select('id').execute()
  const queue = await powerSync.getAll('SELECT id FROM ps_crud')
  const templates = await db.selectFrom('recurringTransactions').select('nextDate').execute()
  const due = templates.map(({ nextDate }) => nextDate).sort()
  await moveDatabaseTo(join(folder, 'closed.db'))
  return [transactions.length, queue.length, ...due]
}

test.each([
  ['entry', 'expense', [1, 2, '2026-02-01', '2026-02-01']],
  ['pass', 'expense', [1, 2, '2026-03-01']],
  ['contribution', 'contribution', [2, 3, '2026-03-01']],
] as const)(
  'a writer killed during its %s leaves all of it or nothing',
  async (operation, type, all) => {
    const device = await dueDevice(type)
    const nothing = [0, 0, '2026-02-01']
    const files = await Promise.all([0, 1, 2, 3, 4].map((n) => killedBefore(n, operation, device)))
    const found = []
    for (const file of files) found.push(await contents(file))
    const written = found.findIndex((left) => left[0] !== 0)
    expect(written).toBeGreaterThan(2)
    expect(found).toEqual(found.map((_, statement) => (statement < written ? nothing : all)))
  },
)
