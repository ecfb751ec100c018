import { randomUUID } from 'node:crypto'
import { mkdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { databaseClient as client } from '@/data/database/client.node'
import type { DatabaseClient } from '@/data/database/holder'

const folder = join(tmpdir(), `kavro-phone-${randomUUID()}`)

export const removeDevice = () => rmSync(folder, { recursive: true, force: true })

/** Node's SQLite in place of the phones' engine, with a new device in each run. */
export const databaseClient: DatabaseClient = {
  open(fileName) {
    // Most tests never open it, and leave nothing behind.
    mkdirSync(folder, { recursive: true })
    return client.open(join(folder, fileName))
  },
  deleteFile: (fileName) => client.deleteFile(join(folder, fileName)),
}
