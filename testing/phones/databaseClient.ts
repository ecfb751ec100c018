import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { databaseClient as client } from '@/data/database/client.node'
import type { DatabaseClient } from '@/data/database/holder'

const folder = mkdtempSync(join(tmpdir(), 'kavro-phone-'))

export const removeDevice = () => rmSync(folder, { recursive: true, force: true })

/** Node's SQLite in place of the phones' engine, with a new device in each run. */
export const databaseClient: DatabaseClient = {
  open: (fileName) => client.open(join(folder, fileName)),
  deleteFile: (fileName) => client.deleteFile(join(folder, fileName)),
}
