import { QUIET_WAIT_MS } from '@/platform/deadlines'

/** What a screen has of something it asked for. Times are milliseconds. */
export type Load<Value> = Ready<Value> | NotReady

export type Ready<Value> = {
  status: 'ready'
  value: Value
  /** It is being read anew. */
  refreshing?: true
  /** How many damaged records a query has left out, if any. */
  leftOut?: number
}

/** Why there is nothing to show yet; `retry`, where it can help, asks once more. */
export type NotReady =
  /** `leftOut` damaged records may be what is missing. */
  | { status: 'stuck'; why: StuckReason; retry?: () => void; leftOut?: number }
  | { status: 'failed'; error: Error; retry?: () => void }
  | { status: 'loading'; since: number }
  /** The scope has no main currency to reckon in, or one that this version doesn't know. */
  | { status: 'no-currency'; unknown?: string }

type StuckReason = 'no-owner' | 'awaiting-first-sync' | 'timeout'

/** The reasons to wait, the most telling one first. */
const REASONS = [
  'no-owner',
  'awaiting-first-sync',
  'timeout',
  'failed',
  'loading',
  'no-currency',
] as const

const reasonOf = (load: NotReady): (typeof REASONS)[number] =>
  load.status === 'stuck' ? load.why : load.status

/** Several loads as one: their values once all are ready, else the most telling reason to wait. */
export function all<Values extends readonly unknown[]>(
  ...loads: { [Index in keyof Values]: Load<Values[Index]> }
): Load<Values> {
  const waiting = loads.filter((load) => load.status !== 'ready')
  for (const reason of REASONS) {
    const told = waiting.find((load) => reasonOf(load) === reason)
    if (told) return told
  }
  const ready = loads.filter((load) => load.status === 'ready')
  return {
    status: 'ready',
    // TypeScript forgets that a mapped tuple has the places of the first.
    value: ready.map(({ value }) => value) as unknown as Values,
    ...(ready.some(({ refreshing }) => refreshing) && { refreshing: true }),
  }
}

/** The same load of something made from its value. */
export const mapLoad = <Value, Result>(
  load: Load<Value>,
  make: (value: Value) => Result,
): Load<Result> => (load.status === 'ready' ? { ...load, value: make(load.value) } : load)

/** How many damaged records were left out of these. */
export const leftOutOf = (...loads: readonly Load<unknown>[]): number =>
  loads.reduce((sum, load) => sum + ((load.status === 'ready' && load.leftOut) || 0), 0)

/** What a screen waits for, but can do without when it can't be told. */
export const dispensable = <Value>(load: Load<Value>): Load<Value | null> =>
  load.status === 'ready' || load.status === 'loading' ? load : { status: 'ready', value: null }

/** Whether a wait has lasted long enough to be shown. */
export const waitShown = (since: number, now: number): boolean => now - since >= QUIET_WAIT_MS
