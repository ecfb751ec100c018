import type { PowerSyncDBListener } from '@powersync/common'
import { createListeners } from '@/platform/listeners'
import { createStore, type ReadonlyStore } from '@/platform/store'
import type { DbLock } from '@/services'
import { fileOutOfReach } from './fileReach'
import type { KavroPowerSyncDatabase } from './sdkWorkarounds'

/** How a platform makes a database from a file, and removes one. */
export type DatabaseClient = {
  /** Finds out where the files lie, where that isn't the same on all devices; `open` relies on it. */
  locate?(): Promise<void>
  /** Gets the database's own program anew, where that comes from a server and may be damaged. */
  renewProgram?(): Promise<unknown>
  /** Begins to open the file. */
  open(fileName: string): KavroPowerSyncDatabase
  /** A file that is not there counts as deleted. */
  deleteFile(fileName: string): Promise<void>
}

export type DatabaseHolder = {
  /** Opens the database once, after finishing a wipe that is still owed. */
  ensureReady(): Promise<void>
  /** Runs work once what is being written has been, and keeps further writes until it is over. */
  betweenWrites(work: () => Promise<void>): Promise<void>
  /** Wipes the files and opens a new, empty database. */
  recreate(): Promise<void>
  /** Deletes the files of a database that is not open. */
  deleteFiles(): Promise<void>
  /** Whether a wipe has been tried in vain and is still owed. */
  readonly wipeFailed: ReadonlyStore<boolean>
  /** Always the current instance, whichever that is. */
  readonly proxy: KavroPowerSyncDatabase
  current(): KavroPowerSyncDatabase
  /** Tells when another instance has become the current one. */
  subscribe(listener: () => void): () => void
  /** Closes the database; the next use opens the given file. Tests have a file each. */
  moveTo(fileName: string): Promise<void>
}

type HolderParts = {
  client: DatabaseClient
  fileName: string
  /** Keeps the browser's tabs from deleting the files under each other; a phone needs none. */
  lock: DbLock
  /** Runs on every opened instance. */
  prepare(database: KavroPowerSyncDatabase): Promise<void>
  /** Fails if a wipe has left something behind. */
  verifyEmpty(database: KavroPowerSyncDatabase): Promise<void>
}

/** A database file and those that SQLite keeps beside it: a browser has a journal, a phone a log. */
export const databaseFiles = (fileName: string): string[] => [
  fileName,
  `${fileName}-wal`,
  `${fileName}-shm`,
  `${fileName}-journal`,
]

type StatusListener = Partial<PowerSyncDBListener>

/**
 * Keeps the process's one database. The sync client can neither reopen an instance that failed nor
 * go on with another file, so instances are replaced, and status listeners move along.
 */
export function createDatabaseHolder(parts: HolderParts): DatabaseHolder {
  const replaced = createListeners()
  /** Each status listener with the end of its registration on the current instance. */
  const statusListeners = new Map<StatusListener, () => void>()

  let { fileName } = parts
  let instance: KavroPowerSyncDatabase | null = null
  /** The opening that runs or has succeeded. */
  let opening: Promise<void> | null = null
  let wipe: Promise<void> | null = null
  /** While a wipe is owed, the current instance is closed. */
  let wipeOwed = false
  let broken = false
  const wipeFailed = createStore(false)

  /** The client touches the file as soon as an instance exists, so there is none before its use. */
  function current(): KavroPowerSyncDatabase {
    instance ??= makeInstance()
    return instance
  }

  function makeInstance(): KavroPowerSyncDatabase {
    const made = parts.client.open(fileName)
    for (const [listener, end] of statusListeners) {
      end()
      statusListeners.set(listener, made.registerListener(listener))
    }
    return made
  }

  function replaceInstance(): void {
    instance = makeInstance()
    broken = false
  }

  function tellReplaced(): void {
    const { currentStatus } = current()
    for (const listener of [...statusListeners.keys()]) listener.statusChanged?.(currentStatus)
    replaced.tell()
  }

  function ensureReady(): Promise<void> {
    if (opening) return opening
    const run: Promise<void> = (wipeOwed ? finishWipe() : open()).catch((error) => {
      if (opening === run) opening = null
      throw error
    })
    opening = run
    return run
  }

  async function open(): Promise<void> {
    if (broken) {
      await closeQuietly(current())
      await parts.client.renewProgram?.()
      replaceInstance()
      tellReplaced()
    }
    try {
      await Promise.all([parts.lock.holdShared(), parts.client.locate?.()])
      await current().waitForReady()
    } catch (error) {
      broken = instance !== null
      throw error
    }
    await parts.prepare(current())
  }

  async function betweenWrites(work: () => Promise<void>): Promise<void> {
    await wipe?.catch(() => {})
    const isOpen = await opening?.then(
      () => true,
      () => false,
    )
    // One that can't be opened isn't written to, and has no lock to wait for.
    await (isOpen && !fileOutOfReach.get() ? current().writeLock(work) : work())
  }

  function recreate(): Promise<void> {
    wipe ??= startWipe().finally(() => {
      wipe = null
    })
    return wipe
  }

  async function startWipe(): Promise<void> {
    if (!wipeOwed) {
      await opening?.catch(() => {})
      if (broken) await closeQuietly(current())
      else await current().close({ disconnect: true })
      wipeOwed = true
      broken = false
      opening = null
    }
    await ensureReady()
  }

  async function finishWipe(): Promise<void> {
    try {
      await parts.lock.exclusive(deleteFiles)
      await openEmpty()
      wipeFailed.set(false)
    } catch (error) {
      wipeFailed.set(true)
      throw error
    }
  }

  async function openEmpty(): Promise<void> {
    await parts.lock.holdShared()
    replaceInstance()
    try {
      await current().waitForReady()
      await parts.prepare(current())
      await parts.verifyEmpty(current())
      wipeOwed = false
    } catch (error) {
      await closeQuietly(current())
      throw error
    } finally {
      tellReplaced()
    }
  }

  async function deleteFiles(): Promise<void> {
    const deletions = databaseFiles(fileName).map(parts.client.deleteFile)
    for (const result of await Promise.allSettled(deletions)) {
      if (result.status === 'rejected') throw result.reason
    }
  }

  function registerListener(listener: StatusListener): () => void {
    statusListeners.get(listener)?.()
    statusListeners.set(listener, instance?.registerListener(listener) ?? (() => {}))
    return () => {
      statusListeners.get(listener)?.()
      statusListeners.delete(listener)
    }
  }

  async function moveTo(otherFile: string): Promise<void> {
    await opening?.catch(() => {})
    if (instance) await closeQuietly(instance)
    fileName = otherFile
    instance = null
    opening = null
    wipeOwed = false
    broken = false
  }

  const standIn: KavroPowerSyncDatabase = Object.create(null)
  const proxy = new Proxy(standIn, {
    get(_, name) {
      if (name === 'registerListener') return registerListener
      const database = current()
      const value: unknown = Reflect.get(database, name, database)
      return typeof value === 'function' ? value.bind(database) : value
    },
    has: (_, name) => Reflect.has(current(), name),
  })

  return {
    ensureReady,
    betweenWrites,
    recreate,
    deleteFiles,
    wipeFailed,
    proxy,
    current,
    subscribe: replaced.add,
    moveTo,
  }
}

async function closeQuietly(database: KavroPowerSyncDatabase): Promise<void> {
  try {
    await database.close({ disconnect: true })
  } catch (error) {
    console.warn('[db] закрытие сломанного экземпляра базы не прошло, он заменяется', error)
  }
}
