import { afterEach, beforeEach, expect, test } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import type { SampleTable } from '../../../testing/data/samples'
import { db, powerSync } from '../database'
import { wholeChange } from './columnGroups'

let data: TestData
beforeEach(async () => {
  data = await openTestData()
})
afterEach(() => data.close())

const money = { amount: 100, currency: 'EUR', amount_main: 100, main_currency: 'EUR', fx_rate: '1' }
const balance = { initial_balance: 0, currency: 'EUR' }

test.for<[SampleTable, object, object]>([
  ['transactions', { amount: 20 }, { ...money, amount: 20, account_id: 'account' }],
  ['transactions', { accountId: 'card' }, { account_id: 'card' }],
  ['transactions', { note: 'x' }, { note: 'x' }],
  ['accounts', { currency: 'USD' }, { ...balance, currency: 'USD' }],
  ['accounts', { name: 'x' }, { name: 'x' }],
  ['budgetAllocations', { plannedAmount: 5 }, { planned_amount: 5, kind: 'fixed' }],
  [
    'recurringTransactions',
    { rrule: 'FREQ=DAILY' },
    { rrule: 'FREQ=DAILY', next_date: '2026-02-01' },
  ],
  ['recurringTransactions', { nextDate: '2026-03-01' }, { next_date: '2026-03-01' }],
  ['quickQueries', { currency: 'USD' }, { amount: 100, currency: 'USD' }],
])('of %s, a change of %o takes along what belongs to it', async ([table, patch, expected]) => {
  const { id } = await data.add(table)
  await db.updateTable<SampleTable>(table).set(patch).where('id', '=', id).execute()
  const [change] = (await powerSync.getCrudBatch())?.crud ?? []
  const { table: name = '', opData = {}, previousValues = {} } = change ?? {}
  const sent = Object.entries(wholeChange(name, opData, previousValues))
  expect(Object.fromEntries(sent.filter(([, value]) => value !== null))).toEqual(expected)
})
