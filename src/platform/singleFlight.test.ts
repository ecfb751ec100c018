import { expect, it, vi } from 'vitest'
import { createPromiseChain } from './promiseChain'
import { repeatingFlight, singleFlight } from './singleFlight'

it('joins callers to one run and starts afresh after it, also after a failure', async () => {
  const work = vi.fn(async () => work.mock.calls.length)
  const run = singleFlight(work)
  expect(await Promise.all([run(), run()])).toEqual([1, 1])
  expect(await run()).toBe(2)

  const failing = vi.fn((): Promise<never> => {
    throw new Error('at once')
  })
  const fail = singleFlight(failing)
  await expect(fail()).rejects.toThrow('at once')
  await expect(fail()).rejects.toThrow('at once')
  expect(failing).toHaveBeenCalledTimes(2)
})

it('runs exactly once more for any number of calls during a run', async () => {
  const work = vi.fn(async () => work.mock.calls.length)
  const run = repeatingFlight(work)
  expect(await Promise.all([run(), run(), run()])).toEqual([2, 2, 2])
  expect(await run()).toBe(3)
})

it('keeps the order of a chain across a failed step', async () => {
  const chain = createPromiseChain()
  const seen: string[] = []
  const first = chain(async () => {
    await new Promise((resolve) => setTimeout(resolve, 5))
    seen.push('first')
    throw new Error('refused')
  })
  const second = chain(() => seen.push('second'))
  await expect(first).rejects.toThrow('refused')
  await second
  expect(seen).toEqual(['first', 'second'])
})
