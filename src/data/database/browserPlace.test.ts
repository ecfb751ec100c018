import { afterEach, expect, test, vi } from 'vitest'
import { createPlatformKv } from '@/platform/kv'
import { findBrowserPlace, NoPlaceError } from './browserPlace'

const NOTE = 'kavro.database-place'

type Browser = {
  /** The answers to each question for the private file system; "yes" from then on. */
  files?: readonly string[]
  hasIndexedDb?: boolean
  /** The app's own files, kept by an earlier build. */
  kept?: readonly string[]
}

function stubBrowser({ files, hasIndexedDb = true, kept = [] }: Browser): void {
  const getDirectory = vi.fn()
  for (const name of files ?? []) getDirectory.mockRejectedValueOnce(new DOMException('', name))
  vi.stubGlobal('navigator', { storage: files ? { getDirectory } : {} })
  vi.stubGlobal('caches', { keys: async () => kept })

  const request = () => {
    const asked = { result: { close() {} }, error: new DOMException('', 'InvalidStateError') }
    queueMicrotask(() => Reflect.get(asked, hasIndexedDb ? 'onsuccess' : 'onerror')())
    return asked
  }
  vi.stubGlobal('indexedDB', { open: request, deleteDatabase: request })
}

afterEach(async () => {
  vi.unstubAllGlobals()
  await createPlatformKv().remove(NOTE)
})

const refusedBy = (name: string) => Array<string>(9).fill(name)

test.for<{ browser: string; place: string } & Browser>([
  { browser: 'any other', files: [], place: 'file' },
  { browser: 'one whose disk is busy for a moment', files: ['UnknownError'], place: 'file' },
  { browser: 'one without such a file system', place: 'indexed-db' },
  { browser: 'a private Firefox', files: refusedBy('SecurityError'), place: 'indexed-db' },
  { browser: 'a private Safari', files: refusedBy('UnknownError'), place: 'indexed-db' },
])('$browser keeps the database in: $place, for good', async ({ place, ...browser }) => {
  stubBrowser(browser)
  expect(await findBrowserPlace()).toBe(place)
  // Now it would answer otherwise.
  stubBrowser({ files: place === 'file' ? refusedBy('SecurityError') : [] })
  expect(await findBrowserPlace()).toBe(place)
})

test.for<{ why: string; error: string } & Browser>([
  { why: 'a passing fault', files: ['InvalidStateError'], error: 'InvalidStateError' },
  {
    why: 'a fault where an earlier build has kept data in a file',
    files: refusedBy('UnknownError'),
    kept: ['kavro-build-1'],
    error: 'UnknownError',
  },
  { why: 'no place at all', hasIndexedDb: false, error: NoPlaceError.name },
])('$why settles nothing', async ({ error, ...browser }) => {
  stubBrowser(browser)
  await expect(findBrowserPlace()).rejects.toMatchObject({ name: error })
  stubBrowser({ files: [] })
  expect(await findBrowserPlace()).toBe('file')
})
