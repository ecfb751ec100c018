import { expect, test } from 'vitest'
import { createSettler } from './settled'

type Call = {
  value: string
  at: number
  refreshing?: boolean
  enabled?: boolean
  key?: string
  pinned?: boolean
  shows: string
}

/** Runs the calls in order against one memory. */
function play(calls: Call[]) {
  const settle = createSettler<string>('')
  return calls.map(({ value, at, refreshing = true, enabled = true, key = '', pinned = false }) =>
    settle(value, refreshing, enabled, key, at, pinned),
  )
}

test.each<[string, Call[]]>([
  [
    'holds the old value for a second of a refresh, then follows until the next one',
    [
      { value: 'a', at: 0, refreshing: false, shows: 'a' },
      { value: 'b', at: 0, shows: 'a' },
      { value: 'c', at: 1000, shows: 'a' },
      { value: 'd', at: 1001, shows: 'd' },
      { value: 'e', at: 1002, shows: 'e' },
      { value: 'f', at: 1100, refreshing: false, shows: 'f' },
      { value: 'g', at: 1200, shows: 'f' },
    ],
  ],
  [
    'shows the first value even while it refreshes',
    [
      { value: 'a', at: 0, shows: 'a' },
      { value: 'b', at: 10, shows: 'a' },
    ],
  ],
  [
    'holds a pinned value for as long as it is pinned',
    [
      { value: 'a', at: 0, refreshing: false, shows: 'a' },
      { value: 'b', at: 5000, refreshing: false, pinned: true, shows: 'a' },
      { value: 'c', at: 9000, refreshing: false, pinned: true, shows: 'a' },
      { value: 'd', at: 9001, refreshing: false, shows: 'd' },
    ],
  ],
  [
    'forgets everything with a new key, and while it is off',
    [
      { value: 'a', at: 0, refreshing: false, shows: 'a' },
      { value: 'b', at: 1, key: 'other', shows: 'b' },
      { value: 'c', at: 2, key: 'other', shows: 'c' },
      { value: 'd', at: 3, key: 'other', shows: 'c' },
      { value: 'e', at: 4, key: 'other', enabled: false, shows: 'e' },
      { value: 'f', at: 5, key: 'other', shows: 'f' },
    ],
  ],
])('%s', (_what, calls) => {
  expect(play(calls)).toEqual(calls.map(({ shows }) => shows))
})
