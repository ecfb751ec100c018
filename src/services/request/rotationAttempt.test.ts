import { beforeEach, expect, it, vi } from 'vitest'
import { isRotationAttemptId } from '@/core'
import type { RotationAttemptStore } from './tokenStore'

async function start(rotationAttempt?: RotationAttemptStore) {
  vi.resetModules()
  const { configureAuth } = await import('./runtime')
  const { createMemoryTokenStore } = await import('./tokenStore')
  configureAuth({
    store: createMemoryTokenStore(),
    fetchImpl: fetch,
    baseUrl: '',
    ...(rotationAttempt && { rotationAttempt }),
  })
  return import('./rotationAttempt')
}

beforeEach(() => {
  vi.restoreAllMocks()
})

it('keeps its id for one refresh token, also after a restart, until it ends', async () => {
  const { createMemoryRotationAttemptStore } = await start()
  const slot = createMemoryRotationAttemptStore()
  const first = await start(slot)
  const binding = first.rotationAttemptBinding('a-long-refresh-token.with-a-dot')
  const id = await first.beginRotationAttempt(binding)
  expect(isRotationAttemptId(id)).toBe(true)
  expect(await first.beginRotationAttempt(binding)).toBe(id)

  const restarted = await start(slot)
  expect(await restarted.beginRotationAttempt(binding)).toBe(id)
  expect(await restarted.beginRotationAttempt('another')).not.toBe(id)
  await restarted.endRotationAttempt()
  expect(await slot.read()).toBeNull()
  expect(await restarted.beginRotationAttempt(binding)).not.toBe(id)
})

it('keeps its id in memory when the store fails, and logs no part of a token', async () => {
  const logged = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const refuse = () => Promise.reject(new Error('bad item: token-end'))
  const attempts = await start({ read: refuse, write: refuse, clear: refuse })
  const id = await attempts.beginRotationAttempt('token-end')
  expect(await attempts.beginRotationAttempt('token-end')).toBe(id)
  await attempts.endRotationAttempt()
  expect(await attempts.beginRotationAttempt('token-end')).not.toBe(id)
  expect(logged).toHaveBeenCalled()
  expect(logged.mock.calls.flat().join()).not.toContain('token-end')
})

it('writes bytes in the URL-safe alphabet without padding', async () => {
  const { encodeBase64Url } = await start()
  for (const bytes of [[], [251], [251, 255], [251, 255, 254], [0, 16, 131, 16]]) {
    const expected = Buffer.from(bytes).toString('base64url')
    expect(encodeBase64Url(Uint8Array.from(bytes))).toBe(expected)
  }
})
