import { isAppActive, subscribeAppForeground } from '@/platform/foreground'
import { sleep, waitAtMost } from '@/platform/patience'
import { leaveDataToNewerBuild } from '../dock/staleBuild'

/*
 * Two tabs on one database would corrupt each other's data, so one works and the others stand in
 * line. A tab that nobody sees gives way to one in sight, as soon as that asks (giveWay.ts).
 */

const TAB_LOCK_NAME = 'kavro-tab'

const HELD_ELSEWHERE = '[tab-lock] приложение открыто в другой вкладке'

export class OtherTabError extends Error {
  override readonly name: string = 'OtherTabError'

  constructor() {
    super(HELD_ELSEWHERE)
  }
}

/** The other tab runs a build that works on the data alone, while this one could share it. */
export class OldTabError extends OtherTabError {
  override readonly name = 'OldTabError'
}

export class BrowserUnsupportedError extends Error {
  override readonly name = 'BrowserUnsupportedError'

  constructor() {
    super('[tab-lock] в браузере нет менеджера блокировок')
  }
}

/** How long the splash screen stays for a tab that is just closing or giving way. */
const PATIENCE_MS = 1000

/** A tab that reloads lets go of the lock, and has until then to take it again. */
const RELOAD_MS = 1000

/** The tab that works may have been in sight, or busy, when it was asked first. */
const ASK_AGAIN_MS = 2000

/** What tabs say to each other: one asks, and one that is about to give way tells it. */
export type TabWord = 'may I' | 'after you'

export const openTabChannel = (): BroadcastChannel => new BroadcastChannel(TAB_LOCK_NAME)

type Locks = Pick<LockManager, 'request'>

/** This tab's claim to be the one that works; once granted, it lasts until the tab closes. */
export function createTabLock(locks: Locks | undefined, mode: LockMode = 'exclusive') {
  let held = false
  let standing: Promise<void> | null = null

  /**
   * Whether the lock is this tab's now; one that is granted but no longer `wanted` goes on. A request
   * can be given up by its signal.
   */
  const take = (manager: Locks, options: LockOptions, wanted = () => true) =>
    new Promise<boolean>((resolve, reject) => {
      const keep = (lock: Lock | null) => {
        held = lock !== null && wanted()
        resolve(held)
        return held ? new Promise(() => {}) : null
      }
      manager.request(TAB_LOCK_NAME, { mode, ...options }, keep).catch((error) => {
        if (options.signal?.aborted) resolve(false)
        else reject(error)
      })
    })

  async function standInLine(): Promise<void> {
    if (!locks) throw new BrowserUnsupportedError()
    globalThis.window?.addEventListener('pageshow', beginAnewOnReturn)
    // What becomes free right after the start was held by this tab's former page.
    let isNew = true
    setTimeout(() => {
      isNew = false
    }, PATIENCE_MS)
    while (!(await take(locks, { ifAvailable: true }))) {
      if (isNew || isAppActive()) {
        // Not only at its turn: during the reload, the tab that gave way would take the data back.
        await leaveDataToNewerBuild()
        const asking = askForTurn()
        const { signal } = asking
        const isWanted = () => isNew || (asking.isGranted() && isAppActive())
        const isMine = await take(locks, { signal }, isWanted)
        asking.stop()
        if (isMine) return
        await sleep(RELOAD_MS)
      }
      await inSight()
    }
  }

  /** Settles once this tab is the one that works, however long that takes. */
  function turn(): Promise<void> {
    standing ??= standInLine().catch((error) => {
      standing = null
      throw error
    })
    return standing
  }

  return {
    turn,

    /** Fails when another tab goes on working; this one then stays in line. */
    async acquire(): Promise<void> {
      await waitAtMost(PATIENCE_MS, turn())
      if (!held) throw mode === 'shared' ? new OldTabError() : new OtherTabError()
    },
  }
}

export const tabLock = createTabLock(globalThis.navigator?.locks)

/**
 * Safari and GNOME's browser may keep a page that was left, to show it again on "Back". By then its
 * locks are gone, and so is its place in the line.
 */
function beginAnewOnReturn({ persisted }: PageTransitionEvent): void {
  if (persisted) globalThis.location.reload()
}

/** Waits until somebody looks at this tab. */
const inSight = () =>
  new Promise<void>((resolve) => {
    if (isAppActive()) return resolve()
    const stopWaiting = subscribeAppForeground(() => {
      stopWaiting()
      resolve()
    })
  })

/**
 * Asks the tab that works to give way, now and then, as long as this one is in sight. After that its
 * place in the line is given up by `signal`: phones put such tabs to sleep, and one that was given
 * the lock then would keep it from all others.
 */
function askForTurn() {
  const line = new AbortController()
  const channel = openTabChannel()
  let granted = false
  channel.onmessage = ({ data }: MessageEvent<TabWord>) => {
    if (data === 'after you') granted = true
  }
  const ask = () => channel.postMessage('may I' satisfies TabWord)
  if (isAppActive()) ask()
  const timer = setInterval(() => (isAppActive() ? ask() : line.abort()), ASK_AGAIN_MS)
  const stopFollowing = subscribeAppForeground(ask)
  return {
    signal: line.signal,
    isGranted: () => granted,
    stop() {
      clearInterval(timer)
      stopFollowing()
      channel.close()
    },
  }
}
