import { sleep as wait } from '@/platform/patience'

/*
 * Two tabs on one database would corrupt each other's data, so one works and the others say so.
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

type TabLockOptions = {
  mode?: LockMode
  /** A page that is just closing or reloading may hold the lock for a moment longer. */
  attempts?: number
  delayMs?: number
  sleep?: (ms: number) => Promise<void>
}

/** This tab's claim to be the one that works; once granted, it lasts until the tab closes. */
export function createTabLock(
  locks: Pick<LockManager, 'request'> | undefined,
  { mode = 'exclusive', attempts = 3, delayMs = 200, sleep = wait }: TabLockOptions = {},
) {
  let held = false
  let acquiring: Promise<void> | null = null

  const tryOnce = (manager: Pick<LockManager, 'request'>) =>
    new Promise<boolean>((resolve, reject) => {
      const keep = (lock: Lock | null) => {
        resolve(lock !== null)
        return lock ? new Promise(() => {}) : null
      }
      manager.request(TAB_LOCK_NAME, { mode, ifAvailable: true }, keep).catch(reject)
    })

  async function run(): Promise<void> {
    if (!locks) throw new BrowserUnsupportedError()
    for (let attempt = 1; attempt <= attempts; attempt++) {
      if (attempt > 1) await sleep(delayMs)
      held = await tryOnce(locks)
      if (held) return
    }
    throw mode === 'shared' ? new OldTabError() : new OtherTabError()
  }

  return {
    held: () => held,

    async acquire(): Promise<void> {
      if (held) return
      acquiring ??= run().finally(() => {
        acquiring = null
      })
      return acquiring
    },
  }
}
