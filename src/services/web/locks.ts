/*
 * The tabs of one browser share a database and a sign-in cookie; these locks keep them out of each
 * other's way. A phone has no lock facility and nobody to wait for, so the work runs directly.
 */

/** Held shared by every tab that uses the local database, exclusively to delete it. */
const DB_LOCK_NAME = 'kavro-db'
/** Held by the tab that is getting a new sign-in cookie, be it for a refresh or a sign-in. */
const REFRESH_LOCK_NAME = 'kavro-refresh'
/** Held around a recurring catch-up, so that two tabs never post the same occurrence. */
const RECURRING_LOCK_NAME = 'kavro-recurring'

/** How long a wipe waits for the other tabs to let go of the database. */
const DB_EXCLUSIVE_TIMEOUT_MS = 10_000

export type LockFacility = Pick<LockManager, 'request'>

class DbLockTimeoutError extends Error {
  override readonly name = 'DbLockTimeoutError'

  constructor() {
    super('[web-locks] другие вкладки не закрыли базу в срок')
  }
}

const browserLocks = (): LockFacility | undefined => globalThis.navigator?.locks

export const withRefreshLock = <T>(work: () => Promise<T>, locks = browserLocks()): Promise<T> =>
  withLock(REFRESH_LOCK_NAME, work, locks)

export const withRecurringLock = <T>(work: () => Promise<T>, locks = browserLocks()): Promise<T> =>
  withLock(RECURRING_LOCK_NAME, work, locks)

async function withLock<T>(
  name: string,
  work: () => Promise<T>,
  locks: LockFacility | undefined,
): Promise<T> {
  return locks ? locks.request(name, work) : work()
}

/** One tab's hold on the local database. */
export type DbLock = {
  held(): boolean
  /** Ends this tab's shared hold. */
  release(): void
  /** Waits until this tab may use the database. */
  holdShared(): Promise<void>
  /** Runs `work` while no tab uses the database; this tab's own hold ends first, for good. */
  exclusive<T>(work: () => Promise<T>): Promise<T>
}

type DbLockOptions = {
  /** Asks the other tabs to close the database. */
  announce: () => void
  timeoutMs?: number
}

export function createDbLock(
  locks: LockFacility | null | undefined,
  { announce, timeoutMs = DB_EXCLUSIVE_TIMEOUT_MS }: DbLockOptions,
): DbLock {
  let releaseShared: (() => void) | null = null

  function release() {
    releaseShared?.()
    releaseShared = null
  }

  return {
    held: () => releaseShared !== null,
    release,

    async holdShared() {
      if (!locks || releaseShared) return
      await new Promise<void>((granted, refused) => {
        const holdUntilReleased = () =>
          new Promise<void>((resolve) => {
            releaseShared = resolve
            granted()
          })
        locks.request(DB_LOCK_NAME, { mode: 'shared' }, holdUntilReleased).catch(refused)
      })
    },

    async exclusive(work) {
      release()
      if (!locks) return work()

      const atOnce = await locks.request(DB_LOCK_NAME, { ifAvailable: true }, async (lock) =>
        lock ? { result: await work() } : null,
      )
      if (atOnce) return atOnce.result

      announce()
      const deadline = new AbortController()
      const timer = setTimeout(() => deadline.abort(), timeoutMs)
      try {
        return await locks.request(DB_LOCK_NAME, { signal: deadline.signal }, () => {
          clearTimeout(timer)
          return work()
        })
      } catch (error) {
        // Only the timer aborts, and it no longer runs once the lock is ours.
        throw deadline.signal.aborted ? new DbLockTimeoutError() : error
      } finally {
        clearTimeout(timer)
      }
    },
  }
}
