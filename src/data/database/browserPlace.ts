import { createPlatformKv } from '@/platform/kv'
import { sleep } from '@/platform/patience'
import { answerOf } from './indexedDb'

/** Where a browser keeps the database: in a file that only this site sees, or in IndexedDB. */
export type BrowserPlace = 'file' | 'indexed-db'

/** The browser lets this site keep nothing. */
export class NoPlaceError extends Error {
  override readonly name = 'NoPlaceError'

  constructor() {
    super('[db] браузер не даёт сайту места для базы')
  }
}

const PLACE = 'kavro.database-place'

/** Finds the place, once and for all: from another one, the user's data would seem gone. */
export async function findBrowserPlace(): Promise<BrowserPlace> {
  const kv = createPlatformKv()
  const known = await kv.get(PLACE)
  if (known === 'file' || known === 'indexed-db') return known

  const place = (await hasPrivateFiles()) ? 'file' : 'indexed-db'
  if (place === 'indexed-db' && !(await hasIndexedDb())) throw new NoPlaceError()
  await kv.set(PLACE, place)
  return place
}

/** Whether the browser still knows the place; it forgets it with all that it keeps for this site. */
export const isPlaceNoted = async (): Promise<boolean> =>
  (await createPlatformKv().get(PLACE)) !== null

/** The answers of private windows: Firefox gives the first, Safari the second. */
const REFUSALS = ['SecurityError', 'UnknownError']

/** The same answer may come from a disk that is busy for a moment. */
const ATTEMPTS = 3
const PAUSE_MS = 100

/** Whether the site has a file system of its own; fails when that can't be told just now. */
async function hasPrivateFiles(): Promise<boolean> {
  const storage: Partial<StorageManager> | undefined = navigator.storage
  if (!storage?.getDirectory) return false
  for (let attempt = 1; ; attempt++) {
    try {
      await storage.getDirectory()
      return true
    } catch (error) {
      const refused = error instanceof DOMException && REFUSALS.includes(error.name)
      if (!refused || (await hasRunHere())) throw error
      if (attempt === ATTEMPTS) return false
      await sleep(PAUSE_MS)
    }
  }
}

/**
 * Whether Kavro has opened here before it noted its place, which then was a file: the app's own
 * files are kept from the first time on that it opens (public/sw.js).
 */
async function hasRunHere(): Promise<boolean> {
  try {
    return (await caches.keys()).some((name) => name.startsWith('kavro-build-'))
  } catch {
    return false
  }
}

async function hasIndexedDb(): Promise<boolean> {
  const name = 'kavro-probe'
  try {
    const probe = await answerOf(indexedDB.open(name))
    probe.close()
    await answerOf(indexedDB.deleteDatabase(name))
    return true
  } catch {
    return false
  }
}
