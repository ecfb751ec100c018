import { rm } from 'node:fs/promises'
import { PowerSyncDatabase } from '@powersync/node'
import { APP_SCHEMA } from '../schema/syncSchema'
import type { DatabaseClient } from './holder'
import { NodeAdapter } from './nodeAdapter'
import { tamed } from './sdkWorkarounds'

/** The database in Node, for tests and measurements: the file name is its whole path. */
export const databaseClient: DatabaseClient = {
  open: (fileName) =>
    tamed(new PowerSyncDatabase({ schema: APP_SCHEMA, opened: new NodeAdapter(fileName) })),

  deleteFile: (fileName) => rm(fileName, { force: true }),
}
