import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createDbLock, type LockFacility, withRecurringLock } from './locks'

type Callback = (lock: Lock | null) => unknown
type Request = { exclusive: boolean; grant: () => void }

/** The browser's locks for a single name: exclusive or shared, queued, abortable. */
function fakeLocks(): LockFacility {
  let held: Request[] = []
  let queue: Request[] = []
  const free = (exclusive: boolean) =>
    exclusive ? held.length === 0 : held.every((holder) => !holder.exclusive)

  function grantNext() {
    for (let next = queue[0]; next && free(next.exclusive); next = queue[0]) {
      queue.shift()
      held.push(next)
      next.grant()
    }
  }

  async function request(name: string, first: LockOptions | Callback, second?: Callback) {
    const options = typeof first === 'function' ? {} : first
    const callback = typeof first === 'function' ? first : second
    const exclusive = options.mode !== 'shared'
    if (options.ifAvailable && (queue.length > 0 || !free(exclusive))) return callback?.(null)

    const entry: Request = { exclusive, grant: () => {} }
    await new Promise<void>((resolve, reject) => {
      entry.grant = resolve
      options.signal?.addEventListener('abort', () => {
        if (!queue.includes(entry)) return
        queue = queue.filter((other) => other !== entry)
        reject(options.signal?.reason)
        grantNext()
      })
      queue.push(entry)
      grantNext()
    })
    try {
      return await callback?.({ name, mode: exclusive ? 'exclusive' : 'shared' })
    } finally {
      held = held.filter((other) => other !== entry)
      grantNext()
    }
  }
  return { request } as LockFacility
}

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

it('wipes while no tab uses the database, its own hold included', async () => {
  const locks = fakeLocks()
  const lock = createDbLock(locks, { announce: () => {} })
  await lock.holdShared()
  await lock.holdShared()
  expect(lock.held()).toBe(true)
  expect(await lock.exclusive(async () => 'wiped')).toBe('wiped')
  expect(lock.held()).toBe(false)
})

it('asks the other tabs to let go, and waits for them', async () => {
  const locks = fakeLocks()
  const other = createDbLock(locks, { announce: () => {} })
  await other.holdShared()
  const lock = createDbLock(locks, { announce: () => setTimeout(other.release, 9000) })
  const wiping = lock.exclusive(async () => 'wiped')
  await vi.advanceTimersByTimeAsync(9000)
  expect(await wiping).toBe('wiped')
})

it('gives up on a tab that never lets go, after asking once', async () => {
  const locks = fakeLocks()
  await createDbLock(locks, { announce: () => {} }).holdShared()
  const announce = vi.fn()
  const work = vi.fn()
  const wiping = expect(createDbLock(locks, { announce }).exclusive(work)).rejects.toMatchObject({
    name: 'DbLockTimeoutError',
  })
  await vi.advanceTimersByTimeAsync(10_000)
  await wiping
  expect(announce).toHaveBeenCalledOnce()
  expect(work).not.toHaveBeenCalled()
})

it("passes the work's own failure on, with and without locks", async () => {
  const fail = () => Promise.reject(new Error('disk'))
  for (const locks of [fakeLocks(), undefined]) {
    await expect(createDbLock(locks, { announce: () => {} }).exclusive(fail)).rejects.toThrow(
      'disk',
    )
    await expect(withRecurringLock(fail, locks)).rejects.toThrow('disk')
  }
})
