import { beforeEach, expect, it, vi } from 'vitest'
import { answer, type Call } from '../testing/fakeService'

const tokenOf = ({ body }: Call) => (body as { refreshToken: string }).refreshToken

/** Loads the module anew with this stored list, as a start does. */
async function start(stored: string | null, respond: (call: Call) => Response | Promise<Response>) {
  vi.resetModules()
  const { createMemoryRotationAttemptStore: createSlot } = await import(
    '../request/rotationAttempt'
  )
  const fake = await import('../testing/fakeService')
  const slot = createSlot()
  if (stored !== null) await slot.write(stored)
  const service = fake.installFakeService(respond, { pendingLogout: slot })
  return { slot, service, owed: await import('./pendingLogout') }
}

beforeEach(() => {
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

it('keeps the newest five tokens, each once, and replaces what it cannot read', async () => {
  const { slot, owed } = await start('{"not":"a list"}', () => answer(500))
  for (const token of ['a', 'b', 'c', 'b', 'd', 'e', 'f']) await owed.rememberPendingLogout(token)
  expect(await slot.read()).toBe('["c","b","d","e","f"]')
})

it('settles a token only by 204, and keeps one that comes in meanwhile', async () => {
  const { slot, owed } = await start('["a","b","c"]', async (call) => {
    if (tokenOf(call) === 'a') await owed.rememberPendingLogout('new')
    return answer(tokenOf(call) === 'b' ? 200 : 204)
  })
  await Promise.all([owed.retryPendingLogouts(), owed.retryPendingLogouts()])
  expect(await slot.read()).toBe('["b","new"]')
})

it('tries again after 30 s, then every 60 s, and at once when asked', async () => {
  const { slot, service, owed } = await start(null, () => answer(503))
  await owed.rememberPendingLogout('a')
  const triesAfter = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms)
    return service.calls.length
  }
  expect(await triesAfter(29_999)).toBe(0)
  expect(await triesAfter(1)).toBe(1)
  expect(await triesAfter(59_999)).toBe(1)
  expect(await triesAfter(1)).toBe(2)
  await owed.retryPendingLogoutsNow()
  expect(await triesAfter(30_000)).toBe(4)
  service.respond = () => answer(204)
  expect(await triesAfter(60_000)).toBe(5)
  expect(await slot.read()).toBeNull()
  expect(vi.getTimerCount()).toBe(0)
})
