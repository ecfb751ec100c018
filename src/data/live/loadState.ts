import { LOCAL_QUERY_DEADLINE_MS, QUIET_WAIT_MS } from '@/platform/deadlines'

/** Why a query makes no progress, the most telling reason first. */
const STUCK_REASONS = ['no-owner', 'awaiting-first-sync', 'timeout'] as const
export type StuckReason = (typeof STUCK_REASONS)[number]

/** What a screen has of the rows it asked for. Times are milliseconds. */
export type LoadState<Row> = Ready<Row> | NotReady

type Ready<Row> = {
  status: 'ready'
  rows: readonly Row[]
  /** The rows are being renewed. */
  refreshing?: true
  /** These are still the rows of the query before this one, kept since then. */
  heldSince?: number
}

export type NotReady =
  | { status: 'loading'; since: number }
  | { status: 'failed'; error: Error }
  | { status: 'stuck'; since: number; why: StuckReason }

export type Progress<Row> = {
  owner: string | null
  loading: boolean
  error: Error | null
  rows: readonly Row[]
  since: number
  now: number
  /** The account's data has yet to arrive on this device. */
  awaitingAccount?: boolean
}

export function deriveLoad<Row>(progress: Progress<Row>): LoadState<Row> {
  const { owner, loading, error, rows, since, now, awaitingAccount } = progress
  if (owner === null) return { status: 'stuck', since, why: 'no-owner' }
  if (error) return { status: 'failed', error }
  if (awaitingAccount) return { status: 'stuck', since, why: 'awaiting-first-sync' }
  if (!loading) return { status: 'ready', rows }
  if (now - since > LOCAL_QUERY_DEADLINE_MS) return { status: 'stuck', since, why: 'timeout' }
  return { status: 'loading', since }
}

/** The state to show for several queries: the worst one, or null when all are ready. */
export function combineLoads(states: readonly LoadState<unknown>[]): NotReady | null {
  const waiting = states.filter((state) => state.status !== 'ready')
  for (const why of STUCK_REASONS) {
    const stuck = waiting.find((state) => state.status === 'stuck' && state.why === why)
    if (stuck) return stuck
  }
  return (
    waiting.find((state) => state.status === 'failed') ??
    waiting.find((state) => state.status === 'loading') ??
    null
  )
}

/** The rows of several queries once all have some, else what to show meanwhile. */
export type Gate<Rows extends readonly unknown[]> =
  { ready: false; state: NotReady } | { ready: true; refreshing: boolean; rows: RowsOf<Rows> }

type StatesOf<Rows extends readonly unknown[]> = { [Index in keyof Rows]: LoadState<Rows[Index]> }
type RowsOf<Rows extends readonly unknown[]> = { [Index in keyof Rows]: readonly Rows[Index][] }

export function gate<Rows extends readonly unknown[]>(...states: StatesOf<Rows>): Gate<Rows> {
  const state = combineLoads(states)
  if (state) return { ready: false, state }
  const ready = states.filter((load) => load.status === 'ready')
  return {
    ready: true,
    refreshing: ready.some((load) => load.refreshing),
    // TypeScript forgets that a mapped tuple has the places of the first.
    rows: ready.map((load) => load.rows) as RowsOf<Rows>,
  }
}

/** Whether a wait has lasted long enough to be shown. */
export const waitShown = (since: number, now: number): boolean => now - since >= QUIET_WAIT_MS
