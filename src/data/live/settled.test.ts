import { expect, test } from 'vitest'
import type { Load } from './load'
import { createSettler } from './settled'

const settled = (value: string): Load<string> => ({ status: 'ready', value })
const refreshing = (value: string): Load<string> => ({ status: 'ready', value, refreshing: true })
const loading: Load<string> = { status: 'loading', since: 0 }
const failed: Load<string> = { status: 'failed', error: new Error('broken') }

type Step = { at: number; load: Load<string>; key?: string; shows: string }

test.each<[string, Step[]]>([
  [
    'holds the old value for a second of a refresh, then follows until the next one',
    [
      { at: 0, load: settled('a'), shows: 'a' },
      { at: 0, load: refreshing('b'), shows: 'a' },
      { at: 1000, load: refreshing('c'), shows: 'a' },
      { at: 1001, load: refreshing('d'), shows: 'd' },
      { at: 1100, load: settled('e'), shows: 'e' },
      { at: 1200, load: refreshing('f'), shows: 'e' },
    ],
  ],
  [
    'bridges a short wait, as when a month begins, and shows a long one',
    [
      { at: 0, load: settled('november'), shows: 'november' },
      { at: 10, load: loading, shows: 'november' },
      { at: 90, load: settled('december'), shows: 'december' },
      { at: 100, load: loading, shows: 'december' },
      { at: 1101, load: loading, shows: 'loading' },
    ],
  ],
  [
    'shows the first value even while it refreshes',
    [
      { at: 0, load: loading, shows: 'loading' },
      { at: 5, load: refreshing('a'), shows: 'a' },
      { at: 10, load: refreshing('b'), shows: 'a' },
    ],
  ],
  [
    'keeps nothing of another subject, and nothing through a failure',
    [
      { at: 0, load: settled('mine'), shows: 'mine' },
      { at: 1, load: loading, key: 'shared', shows: 'loading' },
      { at: 2, load: settled('ours'), key: 'shared', shows: 'ours' },
      { at: 3, load: failed, key: 'shared', shows: 'failed' },
      { at: 4, load: loading, key: 'shared', shows: 'loading' },
    ],
  ],
])('%s', (_what, steps) => {
  const settle = createSettler<string>()
  const shown = steps.map(({ at, load, key = '' }) => settle(load, key, at))
  expect(shown.map((load) => (load.status === 'ready' ? load.value : load.status))).toEqual(
    steps.map(({ shows }) => shows),
  )
})
