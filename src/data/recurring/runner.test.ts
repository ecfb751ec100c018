import { expect, it, vi } from 'vitest'
import { runRecurringCatchUp } from './catchUp'
import { recurringHealth } from './health'
import { runRecurringCatchUpOnce } from './runner'

vi.mock('./catchUp')

it('tells how each pass went, and ends with a failed one though another was asked for', async () => {
  const result = { posted: 1, advanced: 1, completed: true, blocked: [] }
  vi.mocked(runRecurringCatchUp).mockRejectedValueOnce(new Error('no database'))
  vi.mocked(runRecurringCatchUp).mockResolvedValue(result)
  const calls = await Promise.allSettled([runRecurringCatchUpOnce(), runRecurringCatchUpOnce()])
  expect(calls.map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(recurringHealth.get()).toEqual({ completed: false, blocked: [] })
  expect(await runRecurringCatchUpOnce()).toEqual(result)
  expect(recurringHealth.get()).toEqual({ completed: true, blocked: [] })
})
