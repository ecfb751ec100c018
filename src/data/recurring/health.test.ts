import { expect, it, vi } from 'vitest'
import type { RecurringBlock } from './blocks'
import {
  blockedIndex,
  markRecurringRunInterrupted,
  publishRecurringHealth,
  recurringHealth,
} from './health'

const block = (fields: Partial<RecurringBlock> = {}): RecurringBlock => ({
  templateId: 'rent',
  reason: 'no-rate',
  stuckAt: '2026-04-01',
  at: 1,
  message: 'first',
  ...fields,
})

it('tells of a change that the user would notice', () => {
  const heard = vi.fn()
  const unsubscribe = recurringHealth.subscribe(heard)
  const salary = block({ templateId: 'salary', reason: 'backlog' })
  publishRecurringHealth({ completed: true, blocked: [block(), salary] })
  const later = block({ at: 2, message: 'second' })
  publishRecurringHealth({ completed: true, blocked: [salary, later] })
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
