import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import { API_PATHS, type CrudEntryDto } from '@/core'
import { skipRecurringOccurrence } from '@/data/access/recurring'
import { createTransaction } from '@/data/access/transactions'
import { db, powerSync } from '@/data/database'
import { checkpointFailed, contractBroken } from '@/data/database/syncHealth'
import { runRecurringCatchUp } from '@/data/recurring/catchUp'
import type { RecordPatch } from '@/data/schema/records'
import { seedSpaceIfEmpty } from '@/data/seeding/seed'
import { overwriteView, resolveArrivedRows } from '@/data/signals/overwriteNotices'
import type { MissedWrite } from '@/data/signals/unsentWrites'
import { isWorkUnderWay } from '@/platform/inOnePiece'
import { createSpace, login } from '@/services'
import { configureAuth } from '@/services/request/runtime'
import { createMemoryTokenStore } from '@/services/request/tokenStore'
import { clearSession } from '@/services/session/session'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { type SampleTable, sampleRow } from '../../../testing/data/samples'
import { moveTransactionScope } from '../moveTransaction'
import { KavroConnector } from './connector'
import { clearMoveLinks, readMoveLinks } from './moveLinks'
import { recordRejections } from './rejections'
import { clearSuperseded, readSuperseded, writeSuperseded } from './superseded'

// The app reads the service's address once, when it starts.
const service = await vi.hoisted(async () => {
  const { startService } = await import('../../../testing/service/server')
  const started = await startService({ rateDays: 0 })
  process.env.EXPO_PUBLIC_KAVRO_SYNC_URL = started.syncUrl
  return started
})
afterAll(() => service.close())

const CHECKPOINT_PATH = '/write-checkpoint2.json'

/** Every upload as it went out. */
const posted: { ops: CrudEntryDto[]; capabilities: string | null }[] = []

/** A row for which the service refuses any whole batch that holds it. */
let indigestible: string | null = null

function configure(): void {
  configureAuth({
    store: createMemoryTokenStore(),
    baseUrl: service.url,
    fetchImpl(url, init) {
      if (url.endsWith(API_PATHS.crud)) {
        const capabilities = new Headers(init?.headers).get('x-kavro-capabilities')
        const batch = JSON.parse(String(init?.body))
        posted.push({ ...batch, capabilities })
        if (batch.ops.some(({ id }: CrudEntryDto) => id === indigestible)) {
          return Promise.resolve(Response.json({ message: ['bad'] }, { status: 400 }))
        }
      }
      return fetch(url, init)
    },
  })
}

let data: TestData
let accounts = 0
beforeEach(async () => {
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue()
  configure()
  accounts += 1
  const user = { email: `user${accounts}@example.com`, password: 'longenough' }
  service.control.createAccount(user)
  const { user: account } = await login(user)
  data = await openTestData({ userId: account.id })
  posted.length = 0
  noteMissing.mockClear()
  indigestible = null
})
afterEach(async () => {
  service.control.clearFaults()
  vi.restoreAllMocks()
  await data.close()
})

const noteMissing = vi.fn(async (_: MissedWrite[]) => {})
const newConnector = (uploadGate = async () => true) =>
  new KavroConnector(
    recordRejections,
    noteMissing,
    { read: readSuperseded, clear: clearSuperseded },
    async () => 0,
    uploadGate,
    { read: readMoveLinks, clear: clearMoveLinks },
  )

const journal = () => db.selectFrom('syncRejections').select(['rowId', 'code', 'message']).execute()

const stored = (table: 'account_groups' | 'transactions', id: string) =>
  service.control.rows({ table }).find((row) => row.id === id)

test('what the service refuses lands in the journal, the rest on the service', async () => {
  const group = await data.write('accountGroups')
  const orphan = await data.write('accounts', { groupId: crypto.randomUUID() })
  await data.write('spaces')
  await newConnector().uploadData(powerSync)

  expect(stored('account_groups', group)).toMatchObject({ name: 'Group' })
  expect(await data.queue()).toEqual([])
  expect(await journal()).toMatchObject([
    { code: 'not_translatable', message: expect.stringContaining('spaces') },
    { rowId: orphan, code: '23503' },
  ])
})

test('a tab may leave while its upload waits, but not before it has noted the answer', async () => {
  await data.write('accounts', { groupId: crypto.randomUUID() })
  const noted: boolean[] = []
  const upload = new KavroConnector(async () => {
    noted.push(isWorkUnderWay())
  }).uploadData(powerSync)
  await vi.waitFor(() => expect(posted).toHaveLength(1))
  expect(isWorkUnderWay()).toBe(false)
  await upload
  expect([noted, isWorkUnderWay()]).toEqual([[true], false])
})

const unreadable = { status: 200, body: { applied: 'many' } }

test.each([
  [{ status: 413 }, { status: 413 }],
  [{ status: 429 }, { code: 'rate_limited' }],
  [{ status: 503 }, { code: 'server' }],
  [{ answer: 'lost' }, { code: 'network' }],
  [unreadable, { name: 'ZodError' }],
  // Not the service's own word, but that of a proxy on the way.
  [{ status: 400, body: '<h1>Bad Request</h1>' }, { code: 'validation' }],
] as const)('after %j a batch stays queued and goes up later', async (fault, error) => {
  const group = await data.write('accountGroups')
  const connector = newConnector()
  service.control.fault({ path: API_PATHS.crud, ...fault })
  await expect(connector.uploadData(powerSync)).rejects.toMatchObject(error)
  expect(connector.uploadFailure).toMatchObject({ error })
  expect(await data.queue()).toHaveLength(1)
  expect(contractBroken.get()).toBe(fault === unreadable)

  await connector.uploadData(powerSync)
  expect(connector.uploadFailure).toBeNull()
  expect(await data.queue()).toEqual([])
  expect(stored('account_groups', group)).toBeDefined()
  expect([contractBroken.get(), await journal()]).toEqual([false, []])
})

test('a write that the service never takes costs only what was written with it', async () => {
  const pair = [sampleRow('accountGroups', data.ownerId), sampleRow('accountGroups', data.ownerId)]
  const taken = [await data.write('accountGroups'), await data.write('accountGroups')]
  await db.transaction().execute(async (tx) => {
    for (const row of pair) await tx.insertInto<SampleTable>('accountGroups').values(row).execute()
  })
  taken.push(await data.write('accountGroups'))
  indigestible = pair[1]?.id ?? null
  await newConnector().uploadData(powerSync)
  expect(await data.queue()).toEqual([])
  expect(await journal()).toMatchObject(pair.map(({ id }) => ({ rowId: id, code: 'validation' })))
  expect(taken.map((id) => stored('account_groups', id)?.name)).toEqual(['Group', 'Group', 'Group'])
})

test('an older service, which does not know the epochs, gets the batch without them', async () => {
  await data.write('accountGroups')
  const body = { message: ['ops.0.personal_epoch is unknown'] }
  service.control.fault({ path: API_PATHS.crud, status: 400, body })
  await newConnector().uploadData(powerSync)
  expect(posted.map(({ ops }) => ops[0]?.personal_epoch)).toEqual([0, undefined])
  expect(await journal()).toEqual([])
})

test('nothing goes to the account of someone who signs in while an upload waits', async () => {
  await data.write('accountGroups')
  const connector = newConnector(async () => {
    const other = { email: 'next@example.com', password: 'longenough' }
    service.control.createAccount(other)
    await login(other)
    return true
  })
  await expect(connector.uploadData(powerSync)).rejects.toMatchObject({ code: 'session_changed' })
  expect(posted).toEqual([])
  expect(await data.queue()).toHaveLength(1)
})

test('batches that are too large shrink until the queue has drained', async () => {
  const writeGroups = (count: number) =>
    db.transaction().execute(async (tx) => {
      for (let written = 0; written < count; written++) {
        const row = sampleRow('accountGroups', data.ownerId)
        await tx.insertInto<SampleTable>('accountGroups').values(row).execute()
      }
    })
  const connector = newConnector()
  await writeGroups(130)
  service.control.fault({ path: API_PATHS.crud, status: 413, times: 3 })
  for (let call = 0; call < 3; call++) {
    await expect(connector.uploadData(powerSync)).rejects.toThrow()
  }
  while ((await data.queue()).length > 0) await connector.uploadData(powerSync)
  await writeGroups(30)
  await connector.uploadData(powerSync)
  const sizes = posted.map(({ ops }) => ops.length)
  expect(sizes).toEqual([130, 100, 25, 25, 25, 25, 25, 25, 5, 30])
})

test('a move into a space arrives whole', async () => {
  const spaceId = crypto.randomUUID()
  await createSpace({ id: spaceId, name: 'Home', currency: 'EUR', displayName: 'Ann' })
  await data.add('spaces', { id: spaceId })
  await data.add('spaceMembers', { spaceId })
  const own = await data.write('accounts', { groupId: await data.write('accountGroups') })
  const groupId = await data.write('accountGroups', { spaceId })
  const accountId = await data.write('accounts', { groupId, spaceId })
  const old = await data.write('transactions', { accountId: own })
  const connector = newConnector()
  await connector.uploadData(powerSync)

  const input = { type: 'expense', amount: 5, currency: 'EUR', fxRate: '1', accountId } as const
  const target = { kind: 'space', spaceId } as const
  const moved = await moveTransactionScope(old, target, { ...input, date: new Date() })
  await connector.uploadData(powerSync)
  expect(stored('transactions', moved.id)).toMatchObject({ space_id: spaceId, amount: 5 })
  expect(stored('transactions', old)?.deleted_at).not.toBeNull()
  expect([await readMoveLinks(), await journal()]).toEqual([new Map(), []])
})

test('what the app wrote into a space that the user has left is no loss to tell of', async () => {
  const spaceId = await data.addSpace()
  const scope = { kind: 'space', spaceId } as const
  await seedSpaceIfEmpty(spaceId)
  const ours = await data.add('accounts', { spaceId })
  const due = { accountId: ours.id, nextDate: '2026-02-01', autoPost: true }
  await data.add('recurringTransactions', { ...due, spaceId })
  const mine = await data.add('accounts')
  const share = { ...due, accountId: mine.id, targetAccountId: ours.id }
  await data.add('recurringTransactions', { ...share, type: 'contribution' })
  expect(await runRecurringCatchUp(new Date(2026, 1, 2))).toMatchObject({ posted: 2 })

  const entry = { type: 'expense', amount: 5, currency: 'EUR', fxRate: '1' } as const
  const input = { ...entry, accountId: ours.id, date: new Date() }
  const entered = await createTransaction(input, { scope })
  const { id: reminder } = await data.add('recurringTransactions', {
    accountId: ours.id,
    spaceId,
    nextDate: '2026-02-01',
  })
  await skipRecurringOccurrence(reminder, '2026-02-01')
  await newConnector().uploadData(powerSync)
  expect(posted[0]?.ops.length).toBeGreaterThan(20)
  expect(await journal()).toMatchObject([{ rowId: entered.id }])
  expect(noteMissing.mock.calls).toMatchObject([[[{ id: reminder }]]])
})

test('writes of rows that a migration has replaced are never sent', async () => {
  const period = await data.write('budgetPeriods')
  await db.transaction().execute((tx) => {
    return writeSuperseded(tx, [{ table: 'budget_periods', id: period }])
  })
  const connector = newConnector()
  await connector.uploadData(powerSync)
  expect(posted).toEqual([])
  expect(await readSuperseded()).not.toBeNull()
  await connector.uploadData(powerSync)
  expect(await readSuperseded()).toBeNull()
})

test('writes from before the stamps are sent as an older app would', async () => {
  await data.write('accountGroups')
  await powerSync.execute(`UPDATE ps_crud SET data = json_remove(data, '$.metadata')`)
  await newConnector().uploadData(powerSync)
  expect(posted).toMatchObject([{ ops: [{ personal_epoch: 0 }], capabilities: 'spaces' }])
})

test('edits that come too late are noted for the user, unless the app made them', async () => {
  const groupId = await data.write('accountGroups')
  const accountId = await data.write('accounts', { groupId })
  const entry = { accountId, updatedAt: new Date() }
  const id = await data.write('transactions', entry)
  const kept = await data.write('transactions', entry)
  const connector = newConnector()
  await connector.uploadData(powerSync)

  const change = (entryId: string, columns: RecordPatch<'transactions'>) =>
    db
      .updateTable('transactions')
      .set(columns)
      .where('id', '=', entryId)
      .returningAll()
      .executeTakeFirstOrThrow()
  const row = await change(id, { note: 'mine', updatedAt: new Date(1000) })
  // As what a repeat had posted is taken back.
  const takenBack = await change(kept, { deletedAt: new Date(), updatedAt: new Date(1) })
  const lost = await data.add('transactions', { spaceId: 'closed' })
  await db.updateTable('transactions').set({ note: '' }).where('id', '=', lost.id).execute()
  await connector.uploadData(powerSync)

  const theirs = { updatedAt: new Date(), deletedAt: null, note: 'theirs' }
  resolveArrivedRows([row, takenBack].map((mine) => ({ ...mine, ...theirs })))
  expect([...overwriteView().ids]).toEqual([id])
  expect(noteMissing).toHaveBeenLastCalledWith([
    { table: 'transactions', id: lost.id, data: { note: '' } },
  ])
})

test('a service that fails to confirm an upload is asked again', async () => {
  await powerSync.connect(newConnector(), { retryDelayMs: 50 })
  await powerSync.waitForFirstSync()
  const marks: boolean[] = []
  const unsubscribe = checkpointFailed.subscribe(() => marks.push(checkpointFailed.get()))
  service.control.fault({ path: CHECKPOINT_PATH, status: 500 })
  await data.write('accountGroups')
  await vi.waitFor(() => expect(marks).toEqual([true, false]))
  await powerSync.disconnect()
  unsubscribe()
})

test('downloads count as held up only while there is a stream', async () => {
  await powerSync.connect(newConnector())
  await powerSync.waitForFirstSync()
  service.control.fault({ path: CHECKPOINT_PATH, status: 500 })
  await data.write('accountGroups')
  await vi.waitFor(() => expect(checkpointFailed.get()).toBe(true))
  await powerSync.disconnect()
  expect(checkpointFailed.get()).toBe(false)
})

test('without a session there are no credentials', async () => {
  await clearSession()
  expect(await newConnector().fetchCredentials()).toBeNull()
})
