import { PowerSyncDatabase, WASQLiteVFS } from '@powersync/web'
import { APP_SCHEMA } from '../schema/syncSchema'
import type { DatabaseClient } from './holder'
import { tamed } from './sdkWorkarounds'

/** Served by Kavro's own site, copied there from the SDK. */
const WORKER = '/@powersync/worker.js'

/** The database in a browser: a file in the site's private file system. */
export const databaseClient: DatabaseClient = {
  open: (fileName) =>
    tamed(
      new PowerSyncDatabase({
        schema: APP_SCHEMA,
        database: {
          dbFilename: fileName,
          vfs: WASQLiteVFS.OPFSCoopSyncVFS,
          worker: WORKER,
          // One tab works on the data; the others say so.
          enableMultiTabs: false,
        },
        sync: { worker: WORKER },
      }),
    ),

  async deleteFile(fileName) {
    const folder = await navigator.storage.getDirectory()
    try {
      await folder.removeEntry(fileName)
    } catch (error) {
      if (!(error instanceof DOMException && error.name === 'NotFoundError')) throw error
    }
  },
}
