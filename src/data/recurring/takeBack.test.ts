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
const EARLIER = new Date(2026, 3, 8)
const THAT_MORNING = new Date(2026, 3, 10, 9)
const moved = { rrule: 'FREQ=MONTHLY;BYMONTHDAY=12', nextDate: '2026-05-12' }
const skipped = { nextDate: '2026-06-10' }

it.each<[string, number, (repeat: RecurringTransactionRecord) => Promise<unknown>]>([
  ['had another day', 0, () => receive({ ...moved, updatedAt: EARLIER })],
  ['was moved when the day had begun', 1, () => receive({ ...moved, updatedAt: THAT_MORNING })],
  ['stands further on in its rhythm', 1, () => receive({ ...skipped, updatedAt: EARLIER })],
  ['stands outside its rhythm', 0, () => receive({ nextDate: '2026-04-20', updatedAt: EARLIER })],
  [
    'can no longer be read',
    1,
    () => receive({ rrule: 'FREQ=NEVER', nextDate: '2026-04-10', updatedAt: EARLIER }),
  ],
  ['had ended', 0, () => receive({ deletedAt: EARLIER, nextDate: '2026-04-10' })],
  ['ended after it had moved on', 1, () => receive({ deletedAt: EARLIER })],
  [
    'ended when the day had begun',
    1,
    () => receive({ deletedAt: THAT_MORNING, nextDate: '2026-04-10' }),
  ],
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
  vi.useFakeTimers({ toFake: ['Date'], now: TODAY })
  expect(await runRecurringCatchUp(TODAY)).toMatchObject({ posted: 1 })
  await change(repeat)
  agreementCheckpoint.set(true)
  expect(await runRecurringCatchUp(TODAY)).toMatchObject({ completed: true })
  expect(await transactionsQuery.list().execute()).toHaveLength(staying)
})
