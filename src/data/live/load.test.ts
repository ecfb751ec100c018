import { expect, test } from 'vitest'
import { all, type Load, mapLoad } from './load'

const loading: Load<number> = { status: 'loading', since: 1 }
const failed: Load<number> = { status: 'failed', error: new Error('broken') }
const late: Load<number> = { status: 'stuck', why: 'timeout' }
const ownerless: Load<number> = { status: 'stuck', why: 'no-owner' }
const penniless: Load<number> = { status: 'no-currency' }
const ready: Load<number> = { status: 'ready', value: 1 }

test('of several loads the most telling reason to wait is shown', () => {
  expect(all(loading, penniless, failed, late, ownerless)).toBe(ownerless)
  expect(all(loading, penniless, failed, late)).toBe(late)
  expect(all(ready, loading, penniless, failed)).toBe(failed)
  expect(all(ready, penniless, loading)).toBe(loading)
})

test('several loads are ready once all are, and refreshing while one is', () => {
  const words: Load<string> = { status: 'ready', value: 'a', refreshing: true }
  expect(all(ready, ready)).toEqual({ status: 'ready', value: [1, 1] })
  expect(all(ready, words)).toEqual({ status: 'ready', value: [1, 'a'], refreshing: true })
})

test('a load of something made from another waits, fails and refreshes with it', () => {
  const half = (value: number) => value / 2
  expect(mapLoad({ ...ready, refreshing: true }, half)).toEqual({
    status: 'ready',
    value: 0.5,
    refreshing: true,
  })
  expect(mapLoad(failed, half)).toBe(failed)
})
