/*
 * Exercises the signals that sync code sends to the rest of the app: pairing the two halves of a
 * move in the upload queue, the health marks with their subscribers, and the stored notes about
 * spaces that lost writes. The health store lives in the module, so the contract mark set here
 * outlasts its test, while the notes go to an in-memory store made for the one test.
 */
import { expect, test, vi } from 'vitest'
import { createMemoryKv } from '@/platform/kv'
import {
  checkpointFailure,
  clearCheckpointFailure,
  markCheckpointFailure,
  markContractMismatch,
  moveMarks,
  noteSpaceUnsent,
  subscribeSyncHealth,
  takeSpaceUnsent,
} from './syncSignals'

test('the halves of a move are marked only when one transaction wrote both', () => {
  const entry = (op: string, id: string, transactionId?: number, table = 'transactions') => ({
    op,
    table,
    id,
    transactionId,
  })
  const put = entry('PUT', 'new', 1)
  const deletion = entry('PATCH', 'old', 1)
  const laterEdit = entry('PATCH', 'old', 2)
  const loosePut = entry('PUT', 'new2')
  const looseEdit = entry('PATCH', 'old2')
  const entries = [
    deletion,
    laterEdit,
    put,
    loosePut,
    looseEdit,
    entry('PUT', 'new', 1, 'accounts'),
  ]
  const links = new Map([
    ['new', 'old'],
    ['new2', 'old2'],
  ])
  // The accounts entry shares its id and transaction with put, yet its table rules it out. The
  // loose put still gets its mark, since a link alone is enough for the new half; the old half
  // also needs an equal, defined transactionId.
  expect(moveMarks(entries, links)).toEqual(
    new Map([
      [put, { role: 'new', pair: 'old' }],
      [deletion, { role: 'old', pair: 'new' }],
      [loosePut, { role: 'new', pair: 'old2' }],
    ]),
  )
})

test('every failure is told, a recovery only after one', () => {
  const heard = vi.fn()
  const unsubscribe = subscribeSyncHealth(heard)
  clearCheckpointFailure()
  markCheckpointFailure(new Error('first'))
  markCheckpointFailure('second')
  markContractMismatch(new Error('other'))
  expect(checkpointFailure()).toEqual({ at: expect.any(Number), message: 'second' })
  clearCheckpointFailure()
  expect(checkpointFailure()).toBeNull()
  unsubscribe()
  // Clearing with no failure tells nobody; the three marks and the one real clearing make four.
  expect(heard).toHaveBeenCalledTimes(4)
})

test('a space with lost writes is told of once', async () => {
  const kv = createMemoryKv()
  const missed = [
    { table: 'accounts', id: 'a', data: { space_id: 'named' } },
    { table: 'accounts', id: 'b', data: { name: 'x' } },
    { table: 'accounts', id: 'personal', data: null },
    { table: 'quick_queries', id: 'b', data: { space_id: 'ignored' } },
  ]
  await noteSpaceUnsent(missed, async (_, id) => (id === 'b' ? 'stored' : null), kv)
  expect(await takeSpaceUnsent('named', kv)).toBe(true)
  expect(await takeSpaceUnsent('named', kv)).toBe(false)
  expect(await takeSpaceUnsent('stored', kv)).toBe(true)
  expect(await takeSpaceUnsent('ignored', kv)).toBe(false)
})
