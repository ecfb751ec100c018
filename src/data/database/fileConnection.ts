import { type DBAdapter, LockContext, type RawQueryResult } from '@powersync/common'

/** The database's file, open. */
export type OpenFile = {
  adapter: DBAdapter
  /**
   * Settles when the browser has closed a file that answers nobody after that; null where whoever asks
   * hears of it. What such a file has carried out may remain without an answer.
   */
  closed: Promise<unknown> | null
  /** Lets go of the file at once, whatever is under way. */
  end(): void
}

export class FileLostError extends Error {
  override readonly name = 'FileLostError'

  constructor() {
    super('[db] файл базы закрыт браузером')
  }
}

/** An open file, and all who wait for its answers. */
export class FileConnection {
  readonly adapter: DBAdapter
  private readonly waiting = new Set<(reason: Error) => void>()
  private ended = false

  constructor(private readonly file: OpenFile) {
    this.adapter = file.adapter
  }

  get lost(): boolean {
    return this.ended
  }

  get losesAnswers(): boolean {
    return this.file.closed !== null
  }

  /** The answer to a question, or a failure once there won't be any. */
  answer<T>(question: () => Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      if (this.ended) return reject(new FileLostError())
      this.waiting.add(reject)
      question()
        .then(resolve, reject)
        .finally(() => this.waiting.delete(reject))
    })
  }

  lose(): void {
    if (this.ended) return
    this.ended = true
    this.file.end()
    for (const reject of this.waiting) reject(new FileLostError())
  }
}

/** Can't be answered from memory, as much else can. */
export const READ_FILE = 'SELECT count(*) AS entries FROM sqlite_master'

// The words of the SDK.
const COMMIT = 'COMMIT'
const CHANGES_NOTHING = ['BEGIN IMMEDIATE', 'ROLLBACK']

const NO_ROWS: RawQueryResult = { columnNames: [], rawRows: [] }

/** What somebody does with the file under a lock, and may lose it over. */
export class FileUse extends LockContext {
  /** Whether it has come so far that it can't be done over as if nothing had been. */
  begun = false

  constructor(
    private readonly context: LockContext,
    private readonly connection: FileConnection,
    private readonly lock: 'readLock' | 'writeLock',
    private readonly isMarked: (mark: number) => Promise<boolean>,
  ) {
    super()
  }

  executeRaw(sql: string, parameters?: unknown[]): Promise<RawQueryResult> {
    if (sql === COMMIT && this.connection.losesAnswers) return this.commit()
    return this.ask(sql, () => this.context.executeRaw(sql, parameters))
  }

  override executeBatch(sql: string, parameters?: unknown[][]) {
    return this.ask(sql, () => this.context.executeBatch(sql, parameters))
  }

  private async ask<T>(sql: string, question: () => Promise<T>): Promise<T> {
    if (this.lock === 'writeLock' && !CHANGES_NOTHING.includes(sql)) this.begun = true
    const answer = await this.connection.answer(question)
    this.begun = true
    return answer
  }

  /** Marks the file, to tell from it whether a commit without an answer was carried out. */
  private async commit(): Promise<RawQueryResult> {
    const mark = Math.floor(Math.random() * 2 ** 31)
    const marking = `PRAGMA user_version = ${mark}`
    await this.ask(marking, () => this.context.executeRaw(marking))
    try {
      return await this.ask(COMMIT, () => this.context.executeRaw(COMMIT))
    } catch (error) {
      if ((await this.isReadable()) || !(await this.isMarked(mark))) throw error
      return NO_ROWS
    }
  }

  private async isReadable(): Promise<boolean> {
    try {
      await this.ask(READ_FILE, () => this.context.executeRaw(READ_FILE))
      return true
    } catch {
      this.connection.lose()
      return false
    }
  }
}
