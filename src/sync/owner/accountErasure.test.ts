import { expect, test, vi } from 'vitest'
import { createAccountErasure } from './accountErasure'

function openErasure() {
  let signal = () => {}
  let finish: { resolve(): void; reject(error: Error): void } = { resolve() {}, reject() {} }
  const parts = {
    subscribeSignal: vi.fn((listener: () => void) => {
      signal = listener
    }),
    loadNotice: vi.fn(async () => false),
    dismissNotice: vi.fn(async () => {}),
    erase: vi.fn(() => new Promise<void>((resolve, reject) => (finish = { resolve, reject }))),
    warn: vi.fn(),
  }
  return {
    parts,
    ...createAccountErasure(parts),
    signal: () => signal(),
    succeed: () => finish.resolve(),
    fail: () => finish.reject(new Error('disk')),
  }
}

test('the user’s confirmation waits for the erasure that the signal began', async () => {
  const erasure = openErasure()
  await erasure.prepare()
  await erasure.prepare()
  expect(erasure.parts.subscribeSignal).toHaveBeenCalledOnce()
  erasure.signal()
  const confirmed = erasure.acknowledge()
  expect(erasure.parts.dismissNotice).not.toHaveBeenCalled()
  erasure.succeed()
  await confirmed
  expect(erasure.parts.erase).toHaveBeenCalledOnce()
  expect(erasure.parts.dismissNotice).toHaveBeenCalledOnce()
})

test('a failed erasure keeps the notice, and can be tried again', async () => {
  const erasure = openErasure()
  await erasure.prepare()
  erasure.signal()
  const confirmed = erasure.acknowledge()
  erasure.fail()
  await expect(confirmed).rejects.toThrow('disk')
  expect(erasure.parts.warn).toHaveBeenCalledOnce()
  expect(erasure.parts.dismissNotice).not.toHaveBeenCalled()

  const again = erasure.acknowledge()
  erasure.succeed()
  await again
  expect(erasure.parts.dismissNotice).toHaveBeenCalledOnce()
})

test('a start that finds the notice erases before it goes on', async () => {
  const erasure = openErasure()
  erasure.parts.loadNotice.mockResolvedValue(true)
  const prepared = erasure.prepare()
  await vi.waitFor(() => expect(erasure.parts.erase).toHaveBeenCalledOnce())
  erasure.succeed()
  await prepared
})
