import { LOCAL_QUERY_DEADLINE_MS } from '@/platform/deadlines'
import { deriveLoad, type LoadState } from './loadState'
import { cachedRows } from './rowCache'
import { keepIdentity } from './sameRows'
import type { Watched } from './watchQuery'

/** What a screen's query has come to; the next evaluation goes on from it. */
export type Followed<Row> = {
  state: LoadState<Row>
  /** The rows of a finished query, worth remembering. */
  settled: readonly Row[] | null
  /** When to look again even if nothing happens: a stuck query must say so. */
  deadline: number | null
  key: string
  /** The first evaluation, or the last change of the key. */
  since: number
  /** Still the screen's first query, without a result yet. */
  opening: boolean
  shown: Shown<Row> | null
}

/** The rows that the screen was given last, whose they are, and what the query had reported. */
type Shown<Row> = { rows: readonly Row[]; owner: string; reported: readonly Row[] | null }

export type Evaluation<Row> = {
  owner: string | null
  key: string
  /** The last report of the watched query; one on another key is out of date. */
  watched: Watched<Row> | null
  awaitingAccount: boolean
  /** Keep showing the former rows while the query changes. */
  holdOnRelink: boolean
  now: number
}

/** Decides what a screen shows now. */
export function followQuery<Row>(
  before: Followed<Row> | null,
  { owner, key, watched, awaitingAccount, holdOnRelink, now }: Evaluation<Row>,
): Followed<Row> {
  const { rows: reported, fetching, error } = watched?.key === key ? watched : NOTHING_YET
  const sameKey = before?.key === key
  const since = sameKey ? before.since : now
  const waiting = owner !== null && reported === null && error === null
  const opening = waiting && (before === null || (before.opening && sameKey))

  const former = before?.shown?.owner === owner ? before.shown : null
  const shown = owner === null ? null : newlyShown(former, owner, reported, opening ? key : null)

  const remembered = opening && shown !== null
  const held =
    waiting && !opening && holdOnRelink && shown !== null && now - since < LOCAL_QUERY_DEADLINE_MS

  const state = deriveLoad({
    owner,
    loading: waiting && !remembered && !held,
    error,
    rows: shown?.rows ?? [],
    since,
    now,
    awaitingAccount,
  })
  if (state.status === 'ready' && (held || remembered || fetching)) state.refreshing = true
  if (state.status === 'ready' && held) state.heldSince = since

  return {
    state,
    settled: reported && shown ? shown.rows : null,
    // At the deadline itself the query still counts as loading.
    deadline: waiting && !remembered ? since + LOCAL_QUERY_DEADLINE_MS + 1 : null,
    key,
    since,
    opening,
    shown,
  }
}

const NOTHING_YET = { rows: null, fetching: true, error: null }

/** Rows just reported come first, then those shown before, then those of the last visit. */
function newlyShown<Row>(
  former: Shown<Row> | null,
  owner: string,
  reported: readonly Row[] | null,
  openingKey: string | null,
): Shown<Row> | null {
  if (reported && reported !== former?.reported) {
    return { rows: former ? keepIdentity(former.rows, reported) : reported, owner, reported }
  }
  if (former || openingKey === null) return former
  const rows = cachedRows<Row>(openingKey)
  return rows && { rows, owner, reported: null }
}
