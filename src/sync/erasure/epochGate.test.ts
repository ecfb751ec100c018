import { expect, test, vi } from 'vitest'
import { createEpochGate } from './epochGate'

test('a failed confirmation is tried again after 5 seconds, then ever later', async () => {
  let time = 0
  let isPending = true
  const confirm = vi.fn(async () => false)
  const mayUpload = createEpochGate({
    pending: async () => isPending,
    confirm,
    now: () => time,
  })

  const waits: number[] = []
  for (let asked = time; waits.length < 8; time += 5000) {
    expect(await mayUpload()).toBe(false)
    if (confirm.mock.calls.length === waits.length + 1) {
      waits.push(time - asked)
      asked = time
    }
  }
  expect(waits).toEqual([0, 5, 10, 20, 40, 80, 160, 300].map((seconds) => seconds * 1000))

  isPending = false
  expect(await mayUpload()).toBe(true)
  isPending = true
  confirm.mockResolvedValue(true)
  expect(await mayUpload()).toBe(true)
})
