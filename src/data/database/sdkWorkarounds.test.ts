import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { configureAuth } from '@/services/request/runtime'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db, powerSync } from '.'
import { getThroughAppFetch } from './sdkWorkarounds'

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
    // Did the client take this checkpoint for the second write, too, it would ask for none.
    uploadData: async (database) => (await database.getCrudBatch(1))?.complete('1'),
  })
  const [url, init] = await asked
  await powerSync.disconnect()
  expect(url).toMatch(/^http:\/\/127\.0\.0\.1:9\/write-checkpoint2\.json\?client_id=/)
  expect(init).toMatchObject({ method: 'GET', headers: { Authorization: 'Token sync-token' } })
})

test.each([
  [401, 1],
  [503, 0],
])(
  'an answer %i fails, and makes the client forget its credentials %i times',
  async (status, times) => {
    fetchImpl.mockResolvedValue(new Response('', { status }))
    const remote = {
      get: vi.fn(),
      buildRequest: async (path: string) => ({ url: `https://sync${path}`, headers: {} }),
      invalidateCredentials: vi.fn(),
    }
    await expect(getThroughAppFetch(remote, '/x')).rejects.toThrow(
      `powersync GET https://sync/x: HTTP ${status}`,
    )
    expect(remote.invalidateCredentials).toHaveBeenCalledTimes(times)
  },
)
