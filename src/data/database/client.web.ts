import { PowerSyncDatabase, WASQLiteVFS } from '@powersync/web'
import { APP_SCHEMA } from '../schema/syncSchema'
import type { DatabaseClient } from './holder'
import { tamed } from './sdkWorkarounds'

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

/** The database in a browser: a file in the site's private file system. */
export const databaseClient: DatabaseClient = {
  open(fileName) {
    const worker = new Worker(WORKER, { type: 'module' })
    const database = new PowerSyncDatabase({
      schema: APP_SCHEMA,
      database: {
        dbFilename: fileName,
        // Inserts 2,000 rows one by one in 18 s on a busy machine, and reads 200 times in 1.3 s.
        // IDBBatchAtomicVFS takes 50 and 2.2 s, AccessHandlePoolVFS 15 and 1.3 s but serves one tab,
        // OPFSWriteAheadVFS 11 and 0.8 s but needs Chromium.
        vfs: WASQLiteVFS.OPFSCoopSyncVFS,
        worker: () => worker,
        // One tab works on the data; the others say so.
        enableMultiTabs: false,
      },
      sync: { worker: WORKER },
    })
    const ready = Promise.race([database.waitForReady(), missing(worker)])
    database.waitForReady = () => ready
    return tamed(database)
  },

  async deleteFile(fileName) {
    const folder = await navigator.storage.getDirectory()
    try {
      await folder.removeEntry(fileName)
    } catch (error) {
      if (!(error instanceof DOMException && error.name === 'NotFoundError')) throw error
    }
  },
}
