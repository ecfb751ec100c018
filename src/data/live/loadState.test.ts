import { expect, test } from 'vitest'
import { combineLoads, deriveLoad, gate, type LoadState } from './loadState'

const progress = { owner: 'u', loading: true, error: null, rows: [1], since: 0, now: 10_000 }
const error = new Error('broken')

test.each([
  [
    { owner: null, error },
    { status: 'stuck', since: 0, why: 'no-owner' },
  ],
  [
    { error, awaitingAccount: true },
    { status: 'failed', error },
  ],
  [
    { loading: false, awaitingAccount: true },
    { status: 'stuck', since: 0, why: 'awaiting-first-sync' },
  ],
  [{}, { status: 'loading', since: 0 }],
  [{ now: 10_001 }, { status: 'stuck', since: 0, why: 'timeout' }],
  [
    { loading: false, now: 10_001 },
    { status: 'ready', rows: [1] },
  ],
])('progress with %o shows %o', (change, state) => {
  expect(deriveLoad({ ...progress, ...change })).toEqual(state)
})

const loading: LoadState<number> = { status: 'loading', since: 1 }
const failed: LoadState<number> = { status: 'failed', error }
const late: LoadState<number> = { status: 'stuck', since: 2, why: 'timeout' }
const ownerless: LoadState<number> = { status: 'stuck', since: 3, why: 'no-owner' }
const ready: LoadState<number> = { status: 'ready', rows: [1] }

test('of several states the worst is shown', () => {
  expect(combineLoads([loading, failed, late, ownerless])).toBe(ownerless)
  expect(combineLoads([loading, failed, late])).toBe(late)
  expect(combineLoads([ready, loading, failed])).toBe(failed)
  expect(combineLoads([ready, ready])).toBeNull()
})

test('the gate opens once all rows are there', () => {
  const words: LoadState<string> = { status: 'ready', rows: ['a'], refreshing: true }
  expect(gate(ready, loading)).toEqual({ ready: false, state: loading })
  expect(gate(ready, words)).toEqual({ ready: true, refreshing: true, rows: [[1], ['a']] })
})
