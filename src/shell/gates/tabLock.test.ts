import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createTabLock } from './tabLock'

/** A browser's one exclusive lock, and tabs that let go of it only when they close. */
function fakeBrowser() {
  type Request = { tab: object; grant: () => void }
  let line: Request[] = []

  function openTab() {
    const tab = {}
    async function request(
      _: string,
      { ifAvailable }: LockOptions,
      use: LockGrantedCallback<unknown>,
    ) {
      if (ifAvailable && line.length > 0) return use(null)
      await new Promise<void>((grant) => {
        line.push({ tab, grant })
        if (line[0]?.tab === tab) grant()
      })
      await use({ name: 'kavro-tab', mode: 'exclusive' })
      leave()
    }
    function leave() {
      line = line.filter((entry) => entry.tab !== tab)
      line[0]?.grant()
    }
    return { ...createTabLock({ request } as Pick<LockManager, 'request'>), close: leave }
  }
  return { openTab }
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] })
})
afterEach(() => {
  vi.useRealTimers()
})

it('leaves a tab that reloads its place, and takes that of one that has closed', async () => {
  const { openTab } = fakeBrowser()
  const first = openTab()
  await first.acquire()
  const second = openTab()
  const refused = expect(second.acquire()).rejects.toThrow('другой вкладке')
  await vi.advanceTimersByTimeAsync(1000)
  await refused

  // The page before it may hold the lock for a moment longer.
  const reloaded = openTab()
  const back = reloaded.acquire()
  await vi.advanceTimersByTimeAsync(100)
  first.close()
  await Promise.all([back, vi.advanceTimersByTimeAsync(1000)])
  const started = vi.fn()
  second.turn().then(started)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(started).not.toHaveBeenCalled()

  reloaded.close()
  await vi.advanceTimersByTimeAsync(1000)
  expect(started).toHaveBeenCalled()
})
