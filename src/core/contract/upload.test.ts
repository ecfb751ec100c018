/*
 * Pins which queued writes form a valid entry, the size limit of a batch, and how far the three
 * schemas for the answer differ in strictness.
 */
import { expect, test } from 'vitest'
import {
  crudBatchResultReadSchema,
  crudBatchResultSchema,
  crudBatchSchema,
  crudEntrySchema,
  v13CrudBatchResultSchema,
} from './upload'

const id = '0190a1b2-c3d4-7000-8000-000000000001'
const entry = { op: 'put', table: 'accounts', id, data: { name: 'Cash' } }

// Data must be null exactly when the op is a delete, so even an empty object fails there. The last
// case fails because entries are strict: a key that belongs to the local queue must be removed
// before upload.
test.each([
  ['a plain write', entry, true],
  ['a moved row', { ...entry, personal_epoch: 2, move: { role: 'new', pair: id } }, true],
  ['a delete', { ...entry, op: 'delete', data: null }, true],
  ['a delete with data', { ...entry, op: 'delete', data: {} }, false],
  ['a write without data', { ...entry, data: null }, false],
  ['an unknown half of a move', { ...entry, move: { role: 'both', pair: id } }, false],
  ['a field of the queue itself', { ...entry, writer_rev: 2 }, false],
])('%s is an entry: %s', (_name, value, accepted) => {
  expect(crudEntrySchema.safeParse(value).success).toBe(accepted)
})

test('a batch has at most 500 entries', () => {
  const batchOf = (length: number) => ({ ops: Array.from({ length }, () => entry) })
  expect(crudBatchSchema.safeParse(batchOf(500)).success).toBe(true)
  expect(crudBatchSchema.safeParse(batchOf(501)).success).toBe(false)
})

test('a client reads skips it does not know, while the service writes only agreed ones', () => {
  const answer = (skip: object) => ({
    applied: 1,
    skipped: [{ index: 0, table: 'accounts', id, op: 'put', reason: 'stale', ...skip }],
    rejected: [],
  })
  // The results come in the order client, service, version 13.
  const accepting = (skip: object) =>
    [crudBatchResultReadSchema, crudBatchResultSchema, v13CrudBatchResultSchema].map(
      (schema) => schema.safeParse(answer(skip)).success,
    )
  expect(accepting({})).toEqual([true, true, true])
  // This table is synchronised but left out of the version 13 list; the next one is in neither,
  // and passes only where any short name does.
  expect(accepting({ table: 'fx_rate_overrides' })).toEqual([true, true, false])
  expect(accepting({ table: 'sync_rejections' })).toEqual([true, false, false])
  expect(accepting({ reason: 'newer_reason' })).toEqual([true, false, false])
  expect(accepting({ extra: 1 })).toEqual([true, false, false])
})
