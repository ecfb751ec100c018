import { afterEach, beforeEach, expect, test } from 'vitest'
import type { CrudEntryDto } from '@/core'
import { db } from '@/data/database'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import {
  fromDropped,
  fromEpochPurge,
  fromRejected,
  kindOf,
  recordRejections,
  redactedFingerprint,
} from './rejections'

let data: TestData
beforeEach(async () => {
  data = await openTestData()
})
afterEach(() => data.close())

const now = new Date('2026-03-01T10:00:00.000Z')

const put = (id: string, columns: Record<string, unknown> = {}): CrudEntryDto => ({
  op: 'put',
  table: 'transactions',
  id,
  data: columns,
})
const refusal = (index: number, id: string, code = '23503') => {
  return { index, table: 'transactions', id, code, message: 'no' }
}

test('the same refusal of the same data is recorded once, other data again', async () => {
  const first = fromRejected([put('a', { note: 'x' })], [refusal(0, 'a')], now)
  await recordRejections([...first, ...first])
  await recordRejections(first)
  await recordRejections(fromRejected([put('a', { note: 'y' })], [refusal(0, 'a')], now))

  const journal = await db.selectFrom('syncRejections').selectAll().orderBy('payload').execute()
  expect(journal).toMatchObject([
    { occurredAt: now, rowId: 'a', op: 'put', payload: '{"note":"x"}', code: '23503', attempts: 0 },
    { payload: '{"note":"y"}' },
  ])
  expect(await data.queue()).toEqual([])
})

test('a refused move is told once, under the id that the transaction keeps', () => {
  const halves: CrudEntryDto[] = [
    { ...put('new', { note: 'x' }), move: { role: 'new', pair: 'old' } },
    { ...put('old', { deleted_at: 'now' }), op: 'patch', move: { role: 'old', pair: 'new' } },
  ]
  const expected = {
    rowId: 'old',
    op: 'move',
    payload: '{"note":"x"}',
    message: 'no (new new, old old)',
  }
  const refusals = [refusal(0, 'new', 'move_pair'), refusal(1, 'old', 'move_pair')]
  expect(fromRejected(halves, refusals, now)).toMatchObject([expected])
  expect(fromRejected(halves, refusals.slice(1), now)).toMatchObject([expected])
  expect(fromRejected(halves.slice(1), [refusal(0, 'old', 'move_pair')], now)).toMatchObject([
    { ...expected, payload: 'null' },
  ])
})

test('an entry without a form keeps its data, a purged one never does', () => {
  const write = { table: 'accounts', id: 'a', op: 'DELETE', data: { name: 'secret' } }
  expect(fromDropped([{ ...write, reason: 'why' }], now)).toMatchObject([
    { op: 'delete', payload: '{"name":"secret"}', code: 'not_translatable', message: 'why' },
  ])
  expect(fromEpochPurge([write], now)).toMatchObject([
    {
      payload: 'null',
      code: 'personal_erased',
      fingerprint: redactedFingerprint('accounts', 'a', 'DELETE', 'personal_erased'),
    },
  ])
})

test.each([
  ['PUT', 'created'],
  ['Move', 'edited'],
  ['patch', 'edited'],
  ['DELETE', 'deleted'],
  ['unheard of', 'created'],
])('a refused %s reads as "%s"', (op, kind) => {
  expect(kindOf(op)).toBe(kind)
})
