import { sql } from 'kysely'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { configureAuth } from '@/services/request/runtime'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db, powerSync } from '.'

const fetchImpl = vi.fn<(url: string, init?: RequestInit) => Promise<Response>>()

let data: TestData
beforeEach(async () => {
  configureAuth({
    store: { read: async () => null, write: async () => {}, clear: async () => {} },
    fetchImpl,
    baseUrl: '',
  })
  data = await openTestData()
})
afterEach(() => data.close())

test('a write that the database has taken back by itself holds up no other', async () => {
  const failing = db.transaction().execute(async (transaction) => {
    await sql`rollback`.execute(transaction)
    throw new Error('database or disk is full')
  })
  await expect(failing).rejects.toThrow('database or disk is full')
  await db.updateTable('userSettings').set({ locale: 'ru' }).execute()
  expect(await db.selectFrom('userSettings').select('locale').execute()).toEqual([{ locale: 'ru' }])
})

test('after all uploads, the sync client asks for its own checkpoint through the app', async () => {
  const asked = new Promise<[string, RequestInit | undefined]>((resolve) => {
    fetchImpl.mockImplementation(async (url, init) => {
      resolve([url, init])
      return Response.json({ data: { write_checkpoint: '1' } })
    })
  })
  await db.updateTable('userSettings').set({ locale: 'ru' }).execute()
  await db.updateTable('userSettings').set({ locale: 'en' }).execute()
  await powerSync.connect({
    // Nobody listens there: the sync stream itself gets nowhere.
    fetchCredentials: async () => ({ endpoint: 'http://127.0.0.1:9', token: 'sync-token' }),
    uploadData: async (database) => (await database.getCrudBatch(1))?.complete(),
  })
  const [url, init] = await asked
  await powerSync.disconnect()
  expect(url).toMatch(/^http:\/\/127\.0\.0\.1:9\/write-checkpoint2\.json\?client_id=/)
  expect(init).toMatchObject({ method: 'GET', headers: { Authorization: 'Token sync-token' } })
})
