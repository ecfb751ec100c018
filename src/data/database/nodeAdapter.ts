import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { DBAdapter, LockContext, type RawQueryResult } from '@powersync/common'
import Database from 'better-sqlite3'
import { createPromiseChain } from '@/platform/promiseChain'

/**
 * A database file opened in this very thread. The SDK's own adapter starts a worker for every
 * connection, which takes a quarter of a second: too long for tests that open a file each.
 */
export class NodeAdapter extends DBAdapter {
  private connections: { writer: Connection; reader: Connection } | null = null
  private readonly writing = createPromiseChain()
  private readonly reading = createPromiseChain()

  constructor(readonly name: string) {
    super()
  }

  /** The SDK calls this before anything else, and reports a failure as one of opening. */
  async initialize(): Promise<void> {
    const writer = new Connection(this.name, false)
    writer.query('PRAGMA journal_mode = WAL')
    writer.query('PRAGMA synchronous = NORMAL')
    writer.query(`SELECT powersync_update_hooks('install')`)
    this.connections = { writer, reader: new Connection(this.name, true) }
  }

  private get opened() {
    if (!this.connections) throw new Error(`${this.name} is not open`)
    return this.connections
  }

  readLock<T>(read: (connection: LockContext) => Promise<T>): Promise<T> {
    return this.reading(() => read(this.opened.reader))
  }

  writeLock<T>(write: (connection: LockContext) => Promise<T>): Promise<T> {
    return this.writing(async () => {
      const { writer } = this.opened
      try {
        return await write(writer)
      } finally {
        this.tellUpdates(writer)
      }
    })
  }

  private tellUpdates(writer: Connection): void {
    const [row] = writer.query(`SELECT powersync_update_hooks('get')`).rawRows
    const tables: string[] = JSON.parse(String(row?.[0]))
    if (tables.length > 0) this.iterateListeners((listener) => listener.tablesUpdated?.({ tables }))
  }

  async refreshSchema(): Promise<void> {
    for (const connection of Object.values(this.opened)) {
      connection.query(`PRAGMA table_info('sqlite_master')`)
    }
  }

  async close(): Promise<void> {
    await this.writing(() => this.opened.writer.close())
    await this.reading(() => this.opened.reader.close())
    this.connections = null
  }
}

class Connection extends LockContext {
  private readonly database: Database

  constructor(path: string, readonly: boolean) {
    super()
    this.database = new Database(path, { readonly })
    this.database.loadExtension(coreExtension(), 'sqlite3_powersync_init')
  }

  query(sql: string, parameters: unknown[] = []): RawQueryResult {
    const statement = this.database.prepare(sql)
    if (statement.reader) {
      const columnNames = statement.columns().map(({ name }) => name)
      return { columnNames, rawRows: statement.raw().all(parameters) }
    }
    const { changes, lastInsertRowid } = statement.run(parameters)
    return {
      columnNames: [],
      rawRows: [],
      rowsAffected: changes,
      insertId: Number(lastInsertRowid),
    }
  }

  async executeRaw(sql: string, parameters?: unknown[]): Promise<RawQueryResult> {
    return this.query(sql, parameters)
  }

  close(): void {
    this.database.close()
  }
}

/** The SDK's SQLite extension for this machine. */
function coreExtension(): string {
  const architecture = process.arch === 'arm64' ? 'aarch64' : process.arch
  const file =
    process.platform === 'darwin'
      ? `libpowersync_${architecture}.macos.dylib`
      : `libpowersync_${architecture}.linux.so`
  const sdk = dirname(createRequire(import.meta.url).resolve('@powersync/node/package.json'))
  return join(sdk, 'lib', file)
}
