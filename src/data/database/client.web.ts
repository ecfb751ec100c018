import {
  createConsoleLogger,
  PowerSyncDatabase,
  WASQLiteOpenFactory,
  WASQLiteVFS,
} from '@powersync/web'
import { subscribeAppForeground } from '@/platform/foreground'
import { sleep } from '@/platform/patience'
import { APP_SCHEMA } from '../schema/syncSchema'
import { type BrowserPlace, findBrowserPlace } from './browserPlace'
import { FileLostError, type OpenFile } from './fileConnection'
import type { DatabaseClient } from './holder'
import { deleteFromIndexedDb, reachIndexedDb } from './indexedDb'
import { LastingAdapter } from './lastingAdapter'
import { prepareOpenedDatabase } from './preparation'
import { tamed } from './sdkWorkarounds'
import { watchSiteData } from './siteData'

/** Served by Kavro's own site, copied there from the SDK. */
const WORKER = '/@powersync/worker.js'

/** Fails when the worker's file can't be fetched, for which the SDK would wait without end. */
const missing = (worker: Worker) =>
  new Promise<never>((_, reject) => {
    worker.addEventListener('error', (event) => {
      // What goes wrong inside the worker reaches the SDK by itself.
      if (!(event instanceof ErrorEvent)) reject(new Error('[db] файл воркера базы не загрузился'))
    })
  })

/**
 * Fetches the program's files past the browser's cache, which may hold pages in their place: servers
 * send those while a build is on its way to them. The page names the files (scripts/preloads.ts).
 */
function renewProgram(): Promise<unknown> {
  const files = document.querySelectorAll<HTMLLinkElement>('link[href^="/@powersync/"]')
  const renew = async ({ href }: HTMLLinkElement) => {
    // In another mode, the browser would answer with what the page has asked for ahead.
    const answer = await fetch(href, { cache: 'reload', mode: 'same-origin' })
    // It keeps only what was read to its end.
    await answer.arrayBuffer()
  }
  return Promise.allSettled([...files].map(renew))
}

/**
 * Safari and GNOME's browser may keep a page that was left, and its worker would keep the database
 * from the next one. Should the page come back, it begins anew.
 */
function endWithPage(worker: Worker): void {
  globalThis.addEventListener('pagehide', ({ persisted }) => {
    if (persisted) worker.terminate()
  })
}

const FILE_SYSTEMS: Record<BrowserPlace, WASQLiteVFS> = {
  // Inserts 2,000 rows one by one in 18 s on a busy machine, and reads 200 times in 1.3 s.
  // AccessHandlePoolVFS takes 15 and 1.3 s but serves one tab, OPFSWriteAheadVFS 11 and 0.8 s but
  // needs Chromium.
  file: WASQLiteVFS.OPFSCoopSyncVFS,
  // Takes 50 and 2.2 s.
  'indexed-db': WASQLiteVFS.IDBBatchAtomicVFS,
}

/** Browsers end the workers of a page that was left within some two seconds. */
const WORKER_END_MS = 5000
const NEXT_TRY_MS = 50

/** A page that was just left has let go of its lock, while its worker may still hold the file. */
async function removeOnceFree(fileName: string): Promise<void> {
  const folder = await navigator.storage.getDirectory()
  const begun = performance.now()
  for (;;) {
    try {
      return await folder.removeEntry(fileName)
    } catch (error) {
      const reason = error instanceof DOMException ? error.name : ''
      if (reason === 'NotFoundError') return
      const isHeld = reason === 'NoModificationAllowedError'
      if (!isHeld || performance.now() - begun > WORKER_END_MS) throw error
    }
    await sleep(NEXT_TRY_MS)
  }
}

let place: BrowserPlace = 'file'

async function locate(): Promise<void> {
  place = await findBrowserPlace()
  watchSiteData()
}

/** Fails once the browser has closed what the file lies in: nobody would answer after that. */
async function failWith(closed: Promise<unknown>): Promise<never> {
  await closed
  throw new FileLostError()
}

async function openFile(fileName: string): Promise<OpenFile> {
  const indexedDb = place === 'indexed-db' ? await reachIndexedDb() : null
  const worker = new (indexedDb ?? globalThis).Worker(WORKER, { type: 'module' })
  endWithPage(worker)
  const end = () => {
    worker.terminate()
    indexedDb?.end()
  }
  const factory = new WASQLiteOpenFactory({
    logger: createConsoleLogger(),
    open: {
      dbFilename: fileName,
      vfs: FILE_SYSTEMS[place],
      worker: () => worker,
      // One tab works on the data; the others say so.
      enableMultiTabs: false,
    },
  })
  const adapter = factory.openDB()
  const closed = indexedDb?.closed ?? null
  // Holds for the connection, and is answered once the file is open.
  const opened = adapter.execute('PRAGMA recursive_triggers = TRUE')
  try {
    await Promise.race([opened, missing(worker), ...(closed ? [failWith(closed)] : [])])
  } catch (error) {
    end()
    throw error
  }
  return { adapter, closed, end }
}

let inUse: LastingAdapter | null = null

// An iPhone may have closed the file while nobody looked.
subscribeAppForeground(() => {
  inUse?.reopenIfLost().catch(() => {})
})

/** The database in a browser, wherever that has room for it. */
export const databaseClient: DatabaseClient = {
  locate,
  renewProgram,

  open(fileName) {
    const file = new LastingAdapter({
      name: fileName,
      open: () => openFile(fileName),
      resume: prepareOpenedDatabase,
    })
    inUse = file
    const database = new PowerSyncDatabase({
      schema: APP_SCHEMA,
      opened: file,
      // Or the SDK would look for a sync that several tabs share.
      database: { dbFilename: fileName, enableMultiTabs: false },
    })
    // The SDK would put words of its own in place of why the file didn't open.
    const ready = Promise.all([file.opened(), database.waitForReady()]).then(() => {})
    database.waitForReady = () => ready
    return tamed(database)
  },

  async deleteFile(fileName) {
    await locate()
    return place === 'indexed-db' ? deleteFromIndexedDb(fileName) : removeOnceFree(fileName)
  },
}
