import { DBAdapter, type DBLockOptions, type LockContext } from '@powersync/common'
import { waitAtMost } from '@/platform/patience'
import { singleFlight } from '@/platform/singleFlight'
import { FileConnection, FileLostError, FileUse, type OpenFile, READ_FILE } from './fileConnection'
import { fileOutOfReach, fileReopened } from './fileReach'

type Parts = {
  name: string
  open(): Promise<OpenFile>
  /** Readies a file that has been in use before. */
  resume(adapter: DBAdapter): Promise<void>
}

type Work<T> = (context: LockContext) => Promise<T>

/** How long what is being written may take to end, once the file can't be read any more. */
const LAST_WRITES_MS = 5000

/**
 * A database whose file opens anew after the browser has closed it. All who use it keep what they
 * have: live queries, the connection to the service, and the form on the screen.
 */
export class LastingAdapter extends DBAdapter {
  private newest: Promise<FileConnection>
  private closed = false

  constructor(private readonly parts: Parts) {
    super()
    this.newest = this.connect()
    // Whoever uses it first hears of that.
    this.newest.catch(() => {})
  }

  get name(): string {
    return this.parts.name
  }

  /** Settles once the file has been opened, or couldn't be. */
  async opened(): Promise<void> {
    await this.newest
  }

  readLock<T>(work: Work<T>, options?: DBLockOptions): Promise<T> {
    return this.run('readLock', work, options)
  }

  writeLock<T>(work: Work<T>, options?: DBLockOptions): Promise<T> {
    return this.run('writeLock', work, options)
  }

  async refreshSchema(): Promise<void> {
    const { adapter } = await this.usable()
    await adapter.refreshSchema()
  }

  async close(): Promise<void> {
    // One that is out of reach is closed already.
    const connection = await this.usable().catch(() => null)
    this.closed = true
    try {
      await connection?.answer(async () => connection.adapter.close())
    } finally {
      connection?.lose()
    }
  }

  /**
   * Opens the file anew if it can't be read, and tells whether that was so. A busy database takes its
   * time to answer, and is left alone.
   */
  async reopenIfLost(suspect?: FileConnection): Promise<boolean> {
    const connection = suspect ?? (await this.newest)
    if (this.closed) return false
    if (!connection.lost) {
      try {
        await connection.answer(() => connection.adapter.get(READ_FILE))
        return false
      } catch {
        await endAfterWrites(connection)
      }
    }
    await this.usable()
    return true
  }

  private async run<T>(
    lock: 'readLock' | 'writeLock',
    work: Work<T>,
    options?: DBLockOptions,
  ): Promise<T> {
    const connection = await this.usable()
    let use: FileUse | undefined
    let outcome: Promise<T> | undefined
    const useFile = (context: LockContext) => {
      use = new FileUse(context, connection, lock, (mark) => this.isMarked(mark))
      outcome = work(use)
      return outcome
    }
    try {
      return await connection.answer(() => connection.adapter[lock](useFile, options))
    } catch (error) {
      // Whoever was refused the lock learned nothing of the file, and its holder may wait for them.
      if (!use && !connection.lost) throw error
      const wasLost = await this.reopenIfLost(connection)
      if (!wasLost) throw error
      // All may have been done, with only the lock left to return.
      if (use?.begun && outcome) return outcome
    }
    return this.run(lock, work, options)
  }

  private async isMarked(mark: number): Promise<boolean> {
    const { adapter } = await this.usable()
    const [row] = await adapter.getAll<{ user_version: number }>('PRAGMA user_version')
    return row?.user_version === mark
  }

  private async usable(): Promise<FileConnection> {
    const connection = await this.newest
    return connection.lost && !this.closed ? this.reopen() : connection
  }

  private readonly reopen = singleFlight(async () => {
    console.warn('[db] браузер закрыл файл базы, открываем заново')
    for (let tries = 1; ; tries++) {
      try {
        return await this.openAnew()
      } catch (error) {
        // It may be closed once more on the way, which isn't always told as such.
        if (tries === 1 || error instanceof FileLostError) continue
        console.error('[db] базу не удалось открыть заново', error)
        fileOutOfReach.set(true)
        throw error
      }
    }
  })

  private async openAnew(): Promise<FileConnection> {
    const connection = await this.connect()
    const tables = await this.resume(connection)
    this.newest = Promise.resolve(connection)
    fileOutOfReach.set(false)
    fileReopened.tell()
    // What could not be read or told meanwhile is read now.
    this.iterateListeners((listener) => listener.tablesUpdated?.({ tables }))
    return connection
  }

  /** Readies a file for further use, and names its tables. */
  private async resume(connection: FileConnection): Promise<string[]> {
    const { adapter } = connection
    try {
      return await connection.answer(async () => {
        const tables = await adapter.getAll<{ name: string }>(
          `SELECT name FROM sqlite_master WHERE type = 'table'`,
        )
        // The user has deleted the site's data, so there is nothing to go on with.
        if (tables.length === 0) throw new Error('[db] файл базы исчез')
        await this.parts.resume(adapter)
        return tables.map(({ name }) => name)
      })
    } catch (error) {
      connection.lose()
      throw error
    }
  }

  private async connect(): Promise<FileConnection> {
    const file = await this.parts.open()
    const connection = new FileConnection(file)
    file.closed?.then(() => {
      connection.lose()
      this.reopenIfLost().catch(() => {})
    })
    file.adapter.registerListener({
      tablesUpdated: (update) =>
        this.iterateListeners((listener) => listener.tablesUpdated?.(update)),
    })
    return connection
  }
}

/** No second one may write to the file while the first still does. */
async function endAfterWrites(connection: FileConnection): Promise<void> {
  const lastWrites = connection.answer(() =>
    connection.adapter.writeLock(async () => connection.lose()),
  )
  await waitAtMost(LAST_WRITES_MS, lastWrites).catch(() => {})
  connection.lose()
}
