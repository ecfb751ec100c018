import {
  useEffect,
  useEffectEvent,
  useReducer,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react'
import { databaseInstanceSnapshot, subscribeDatabaseInstance } from '../database'
import { bootOutcomeSnapshot, subscribeBootOutcome } from '../owner/bootOutcome'
import { ownerSnapshot, subscribeOwner } from '../owner/owner'
import { activeScope, subscribeScope } from '../scope/scope'
import { type Followed, followQuery } from './followQuery'
import type { LoadState } from './loadState'
import { rememberRows } from './rowCache'
import { type LiveQuery, queryKey, type Watched, watchQuery } from './watchQuery'

/**
 * The rows of a query, renewed whenever a table that it reads changes. The query is built anew for
 * every owner and active scope, and not before there is an owner.
 */
export function useScopedQuery<Row>(
  build: () => LiveQuery<Row>,
  { holdOnRelink = false }: { holdOnRelink?: boolean } = {},
): LoadState<Row> {
  const owner = useSnapshot(subscribeOwner, ownerSnapshot)
  const outcome = useSnapshot(subscribeBootOutcome, bootOutcomeSnapshot)
  const database = useSnapshot(subscribeDatabaseInstance, databaseInstanceSnapshot)
  // The query reads the scope by itself; here it only has to be asked again.
  useSnapshot(subscribeScope, activeScope)

  const query = owner === null ? null : build()
  const key = query ? queryKey(query) : ''
  const [watched, setWatched] = useState<Watched<Row> | null>(null)
  const [, lookAgain] = useReducer((count: number) => count + 1, 0)

  const last = useRef<Followed<Row> | null>(null)
  const followed = followQuery(last.current, {
    owner,
    key,
    watched,
    awaitingAccount: outcome === 'awaiting-account',
    holdOnRelink,
    now: Date.now(),
  })
  last.current = followed
  const { state, settled, deadline } = followed

  const currentQuery = useEffectEvent(() => query)
  useEffect(() => {
    const started = currentQuery()
    return started ? watchQuery(database, key, started, setWatched) : undefined
  }, [database, key])

  useEffect(() => {
    if (owner !== null && settled) rememberRows(owner, key, settled)
  }, [owner, key, settled])

  useEffect(() => {
    const wait = deadline === null ? -1 : deadline - Date.now()
    if (wait < 0) return
    const timer = setTimeout(lookAgain, wait)
    return () => clearTimeout(timer)
  }, [deadline])

  return state
}

const useSnapshot = <Value>(subscribe: (listener: () => void) => () => void, get: () => Value) =>
  useSyncExternalStore(subscribe, get, get)
