import { afterEach, beforeEach, expect, test } from 'vitest'
import { resetCurrentUserCache, setCurrentUserId } from '../owner/owner'
import { type Evaluation, type Followed, followQuery } from './followQuery'
import { cachedRows, QUERY_CACHE_LIMIT, rememberRows } from './rowCache'

type Row = { id: string; amount: number }
const first: Row[] = [
  { id: 'a', amount: 1 },
  { id: 'b', amount: 2 },
]

beforeEach(() => setCurrentUserId('ann'))
afterEach(resetCurrentUserCache)

/** A screen's query through a few evaluations; each names only what has changed. */
function follow(start: Partial<Evaluation<Row>> = {}) {
  let evaluation: Evaluation<Row> = {
    owner: 'ann',
    key: 'one',
    watched: null,
    awaitingAccount: false,
    holdOnRelink: false,
    now: 0,
    ...start,
  }
  let followed: Followed<Row> | null = null
  return (change: Partial<Evaluation<Row>> = {}) => {
    evaluation = { ...evaluation, ...change }
    followed = followQuery(followed, evaluation)
    return followed
  }
}

const result = (key: string, rows: Row[], fetching = false) => ({
  watched: { key, rows, fetching, error: null },
})

test('a silent query is looked at again when it counts as stuck', () => {
  const next = follow()
  const { state, deadline } = next()
  expect(state).toEqual({ status: 'loading', since: 0 })
  expect(next({ now: deadline ?? 0 }).state).toEqual({ status: 'stuck', since: 0, why: 'timeout' })
  expect(next(result('one', first))).toMatchObject({ state: { status: 'ready' }, deadline: null })
})

test('a screen that opens again shows its last rows at once', () => {
  rememberRows('ann', 'one', first)
  const next = follow()
  expect(next().state).toEqual({ status: 'ready', rows: first, refreshing: true })
  const { state, settled } = next(result('one', structuredClone(first)))
  expect(state).toEqual({ status: 'ready', rows: first })
  expect(settled).toBe(first)
})

test('rows that have not changed stay the same objects', () => {
  const next = follow()
  next(result('one', first))
  const { settled } = next(
    result('one', [
      { id: 'b', amount: 2 },
      { id: 'a', amount: 5 },
    ]),
  )
  expect(settled).toEqual([
    { id: 'b', amount: 2 },
    { id: 'a', amount: 5 },
  ])
  expect(settled?.[0]).toBe(first[1])
})

test('former rows are held through a change of the query, but not for long', () => {
  const next = follow({ holdOnRelink: true })
  next(result('one', first))
  expect(next({ key: 'two', now: 100 }).state).toEqual({
    status: 'ready',
    rows: first,
    refreshing: true,
    heldSince: 100,
  })
  expect(next({ now: 10_101 }).state).toMatchObject({ status: 'stuck', why: 'timeout' })
  expect(next(result('two', [])).state).toEqual({ status: 'ready', rows: [] })
})

test('without a hold, and for another owner even with one, a changed query loads', () => {
  const plain = follow()
  plain(result('one', first))
  expect(plain({ key: 'two', now: 100 }).state).toEqual({ status: 'loading', since: 100 })

  const holding = follow({ holdOnRelink: true })
  holding(result('one', first))
  setCurrentUserId('ben')
  expect(holding({ owner: 'ben', key: 'two', now: 100 }).state).toEqual({
    status: 'loading',
    since: 100,
  })
  expect(cachedRows('one')).toBeNull()
})

test('a failing query says so, and recovers', () => {
  const error = new Error('no such table')
  const next = follow()
  const failure = { watched: { key: 'one', rows: null, fetching: false, error } }
  expect(next(failure).state).toEqual({ status: 'failed', error })
  expect(next(result('one', first)).state).toEqual({ status: 'ready', rows: first })
})

test("the cache drops what was not asked for longest, and takes no former owner's rows", () => {
  for (let index = 0; index < QUERY_CACHE_LIMIT; index++) rememberRows('ann', `${index}`, [])
  cachedRows('0')
  rememberRows('ann', 'one more', [])
  expect(cachedRows('0')).toEqual([])
  expect(cachedRows('1')).toBeNull()
  rememberRows('ben', 'his', [])
  expect(cachedRows('his')).toBeNull()
})
