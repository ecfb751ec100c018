import { rm } from 'node:fs/promises'
import { PowerSyncDatabase } from '@powersync/node'
import { APP_SCHEMA } from '../schema/syncSchema'
import type { DatabaseClient } from './holder'
import { tamed } from './sdkWorkarounds'

/** The database in Node, for tests and measurements: the file name is its whole path. */
export const databaseClient: DatabaseClient = {
  open: (fileName) =>
    tamed(
      new PowerSyncDatabase({
        schema: APP_SCHEMA,
        database: { dbFilename: fileName, readWorkerCount: 1 },
      }),
    ),

  deleteFile: (fileName) => rm(fileName, { force: true }),
}
