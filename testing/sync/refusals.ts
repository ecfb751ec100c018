import { expect } from 'vitest'
import { CONTRIBUTION_PAIR, MOVE_PAIR, PERSONAL_ERASED } from '@/core'
import type { RecordOf } from '@/data/schema/records'
import type { Device } from './openDevice'

/** What a device's journal says of a write that did not reach the service. */
export type Refusal = RecordOf<'syncRejections'>

const ENTERED = [
  'accounts',
  'transactions',
  'recurring_transactions',
  'budget_periods',
  'budget_allocations',
]

/**
 * Collects the journals of all devices, also of those that are wiped later, and lets no refusal pass
 * that nothing has provoked.
 */
export function createRefusals() {
  const known = new Set<string>()
  let fresh: Refusal[] = []
  let hasRefusedBatches = false
  /** Who has lost rows that others of their writes may have named. */
  const losers = new Set<string>()

  function check({ code, tableName, op, rowId }: Refusal, userId: string): void {
    // Of all else nobody has entered anything here, so nobody must hear of it.
    const isEntered = ENTERED.includes(tableName)
    const isProvoked =
      // A move may lose against another change of its transaction, and then changes nothing.
      code === MOVE_PAIR ||
      (code === 'validation' && hasRefusedBatches) ||
      // One half may have lost its place.
      (code === CONTRIBUTION_PAIR && (hasRefusedBatches || losers.has(userId))) ||
      (isEntered && code === PERSONAL_ERASED && losers.has(userId)) ||
      (isEntered && code === '23503' && (hasRefusedBatches || losers.has(userId)))
    expect(isProvoked, `${op} of ${tableName} ${rowId}, refused as ${code}`).toBe(true)
  }

  return {
    /** The service begins to refuse whole batches. */
    refuseBatches(): void {
      hasRefusedBatches = true
    },
    /** This user's personal budget is erased, or they have left the shared one. */
    loseRows: (userId: string) => losers.add(userId),

    async read(device: Device, userId: string): Promise<void> {
      const refusals = await device.run('refusals')
      for (const refusal of refusals.filter(({ id }) => !known.has(id))) {
        known.add(refusal.id)
        fresh.push(refusal)
        check(refusal, userId)
      }
    },

    /** All that was read since the last call; from here on, nothing is provoked. */
    take(): Refusal[] {
      const taken = fresh
      fresh = []
      hasRefusedBatches = false
      losers.clear()
      return taken
    },
  }
}
