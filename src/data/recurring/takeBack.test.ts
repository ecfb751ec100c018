import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { softDeleteRecurringTransaction, updateRecurringTransaction } from '../access/recurring'
import { transactionsQuery } from '../access/transactions'
import { agreementCheckpoint } from '../contributions/agreementCheckpoint'
import { db } from '../database'
import type { RecordPatch, RecurringTransactionRecord } from '../schema/records'
import { runRecurringCatchUp } from './catchUp'

// What arrives from other devices in between is tried with a service, in testing/sync.

const TODAY = new Date(2026, 3, 10, 15)

let data: TestData
beforeEach(async () => {
  data = await openTestData()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(async () => {
  vi.restoreAllMocks()
  vi.useRealTimers()
  agreementCheckpoint.set(false)
  await data.close()
})

const receive = (change: RecordPatch<'recurringTransactions'>) =>
  db.updateTable('recurringTransactions').set(change).execute()
const HOUR = 3_600_000

// Each change is dated an hour before the posting, unless it says otherwise.
it.each<[string, number, (repeat: RecurringTransactionRecord) => Promise<unknown>]>([
  ['skips the day', 0, () => receive({ nextDate: '2026-05-10', updatedAt: new Date() })],
  [
    'can no longer be read',
    1,
    () => receive({ rrule: 'FREQ=NEVER', nextDate: '2026-04-10', updatedAt: new Date() }),
  ],
  [
    'was posted for more days on another device',
    1,
    ({ updatedAt }) =>
      receive({ nextDate: '2026-06-10', updatedAt: new Date(updatedAt.getTime() + 2) }),
  ],
  ['was deleted later', 1, () => receive({ deletedAt: new Date(Date.now() + 2 * HOUR) })],
  ['is deleted here', 1, ({ id }) => softDeleteRecurringTransaction(id)],
  ['is changed here', 1, ({ id }) => updateRecurringTransaction(id, { amount: 5 })],
])('of a repeat that %s, this many entries stay: %i', async (_, staying, change) => {
  const { id: accountId } = await data.add('accounts')
  const repeat = await data.add('recurringTransactions', {
    accountId,
    autoPost: true,
    rrule: 'FREQ=MONTHLY;BYMONTHDAY=10',
    nextDate: '2026-04-10',
  })
  expect(await runRecurringCatchUp(TODAY)).toMatchObject({ posted: 1 })
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - HOUR })
  await change(repeat)
  agreementCheckpoint.set(true)
  expect(await runRecurringCatchUp(TODAY)).toMatchObject({ posted: 0, completed: true })
  expect(await transactionsQuery.list().execute()).toHaveLength(staying)
})
