import { expect, it, vi } from 'vitest'
import type { RecurringBlock } from './blocks'
import type { CatchUpResult } from './catchUp'
import {
  blockedIndex,
  markRecurringRunInterrupted,
  publishRecurringHealth,
  recurringHealth,
} from './health'
import { createRecurringRunner } from './runner'

const GIVEN = new Date('2026-04-10T08:00:00Z')
const LATER = new Date('2026-04-10T09:00:00Z')

const result = (fields: Partial<CatchUpResult> = {}): CatchUpResult => ({
  posted: 0,
  advanced: 0,
  completed: true,
  blocked: [],
  ...fields,
})

const block = (fields: Partial<RecurringBlock> = {}): RecurringBlock => ({
  templateId: 'rent',
  reason: 'no-rate',
  stuckAt: '2026-04-01',
  at: 1,
  message: 'first',
  ...fields,
})

function runnerOf(run: (today: Date) => Promise<CatchUpResult>) {
  const deps = {
    run: vi.fn(run),
    publish: vi.fn(),
    markInterrupted: vi.fn(),
    withLock: <T>(work: () => Promise<T>) => work(),
    now: () => LATER,
  }
  return { ...deps, runOnce: createRecurringRunner(deps) }
}

it('runs once more for all calls during a pass, and gives them that pass', async () => {
  const { run, runOnce } = runnerOf(async () => result({ posted: run.mock.calls.length }))
  const results = await Promise.all([runOnce(GIVEN), runOnce(GIVEN), runOnce(), runOnce()])
  expect(results.map(({ posted }) => posted)).toEqual([2, 2, 2, 2])
  expect(run.mock.calls).toEqual([[GIVEN], [LATER]])
})

it('ends with a failed pass, also when another was asked for', async () => {
  const { run, publish, markInterrupted, runOnce } = runnerOf(async () => result())
  run.mockRejectedValueOnce(new Error('no database'))
  const calls = await Promise.allSettled([runOnce(), runOnce()])
  expect(calls.map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(run).toHaveBeenCalledTimes(1)
  expect(markInterrupted).toHaveBeenCalledTimes(1)
  expect(await runOnce()).toEqual(result())
  expect(publish.mock.calls).toEqual([[result()]])
})

it('tells of a change that the user would notice', () => {
  const heard = vi.fn()
  const unsubscribe = recurringHealth.subscribe(heard)
  const salary = block({ templateId: 'salary', reason: 'backlog' })
  publishRecurringHealth(result({ blocked: [block(), salary] }))
  publishRecurringHealth(result({ blocked: [salary, block({ at: 2, message: 'second' })] }))
  expect(heard).toHaveBeenCalledTimes(1)

  markRecurringRunInterrupted()
  expect(heard).toHaveBeenCalledTimes(2)
  expect(recurringHealth.get()).toEqual({ blocked: [block(), salary], completed: false })
  expect([...blockedIndex(recurringHealth.get())]).toEqual([
    ['rent', 'no-rate'],
    ['salary', 'backlog'],
  ])
  unsubscribe()
})
