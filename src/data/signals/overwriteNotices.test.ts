/*
 * Follows a local edit from its upload to the notice that it was lost. What was sent is noted
 * first, then compared with the row that arrives, and a difference shows in the view until it
 * expires, is dismissed or the owner changes. Times are passed in, so expiry doesn't depend on the
 * clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { localOwner } from '../owner/owner'
import type { TransactionRecord } from '../schema/records'
import {
  dismissOverwrite,
  forgetLocalEdit,
  noteStaleUploads,
  overwriteView,
  resolveArrivedRows,
  sentUpdatedAtMs,
  subscribeOverwrites,
} from './overwriteNotices'

const DAY = 86_400_000
const NOW = 1_000 * DAY

let data: TestData
let row: TransactionRecord

beforeEach(async () => {
  data = await openTestData()
  row = await data.add('transactions', { tags: ['food'], updatedAt: new Date(5000) })
})
afterEach(async () => {
  forgetLocalEdit(row.id)
  await data.close()
})

/** The row as an upload would have sent it. */
const SENT = {
  user_id: 'another',
  amount: 100,
  tags: '["food"]',
  note: null,
  date: '2026-01-01 00:00:00.000Z',
  unknown_column: 'x',
}

const note = (changes: Record<string, unknown> = {}, sentUpdatedAt = 5000) =>
  noteStaleUploads([{ id: row.id, sentUpdatedAt, sentData: { ...SENT, ...changes } }], NOW)

test('nothing is told while the device still holds the edit that it sent', () => {
  // The tags match although they were sent as JSON text, and a sent column that the row doesn't
  // know is no difference.
  note()
  expect(resolveArrivedRows([row], NOW)).toBe(false)
  expect(overwriteView(NOW)).toEqual({ ids: new Set(), count: 0, summary: false })
})

// In the last case the data are equal and the time alone decides: sent at 4000, arrived with 5000.
test.each([
  ['another amount', { amount: 101 }, 5000],
  ['other tags', { tags: '[]' }, 5000],
  ['a later time', {}, 4000],
])('a row that arrived with %s marks the lost edit, for a day', (_, changes, sentAt) => {
  note(changes, sentAt)
  expect(resolveArrivedRows([row], NOW)).toBe(true)
  // The notice lasts through the final millisecond of the day and is gone at exactly one day.
  expect(overwriteView(NOW + DAY - 1).ids).toEqual(new Set([row.id]))
  expect(overwriteView(NOW + DAY).count).toBe(0)
})

test('the next owner hears nothing of the lost edits of the one before', () => {
  note({ amount: 101 })
  resolveArrivedRows([row], NOW)
  localOwner.set('someone-else')
  expect(overwriteView(NOW).count).toBe(0)
})

test('an edit that the user has changed again is forgotten', () => {
  const heard = vi.fn()
  note({ amount: 101 })
  const unsubscribe = subscribeOverwrites(heard)
  forgetLocalEdit(row.id)
  // Nothing is left to forget the second time, so listeners are not called again.
  forgetLocalEdit(row.id)
  unsubscribe()
  expect(heard).toHaveBeenCalledTimes(1)
  expect(resolveArrivedRows([row], NOW)).toBe(false)
})

test('more than three lost edits are summed up', () => {
  const rows = ['a', 'b', 'c', 'd'].map((id) => ({ ...row, id }))
  noteStaleUploads(
    rows.map(({ id }) => ({ id, sentUpdatedAt: 1, sentData: null })),
    NOW,
  )
  resolveArrivedRows(rows, NOW)
  expect(overwriteView(NOW)).toEqual({ ids: new Set(), count: 4, summary: true })
  // Back at three, the view lists the ids again instead of only a count.
  dismissOverwrite('d')
  expect(overwriteView(NOW)).toEqual({ ids: new Set(['a', 'b', 'c']), count: 3, summary: false })
  // The shared clean-up forgets only the row of the fixture, so these four are dismissed here.
  for (const { id } of rows) dismissOverwrite(id)
})

test.each([
  ['2026-01-01 00:00:00.000Z', Date.UTC(2026, 0, 1)],
  ['soon', null],
  [null, null],
  [true, null],
])('%j was sent at %j', (value, time) => {
  expect(sentUpdatedAtMs(value)).toBe(time)
})
