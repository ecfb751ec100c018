import { rm } from 'node:fs/promises'
import { PowerSyncDatabase } from '@powersync/node'
import { APP_SCHEMA } from '../schema/syncSchema'
import type { DatabaseClient } from './holder'
import { NodeAdapter } from './nodeAdapter'
import { tamed } from './sdkWorkarounds'

/** SQLite runs in this very thread, or with DATABASE_THREADS=1 in others, as it does for users. */
const source = (fileName: string) =>
  process.env.DATABASE_THREADS === '1'
    ? { database: { dbFilename: fileName } }
    : { opened: new NodeAdapter(fileName) }

/** The database in Node, for tests and measurements: the file name is its whole path. */
export const databaseClient: DatabaseClient = {
  open: (fileName) => tamed(new PowerSyncDatabase({ schema: APP_SCHEMA, ...source(fileName) })),

  deleteFile: (fileName) => rm(fileName, { force: true }),
}
