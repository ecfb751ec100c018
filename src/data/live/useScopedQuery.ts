import { useRef, useSyncExternalStore } from 'react'
import { useStore } from '@/platform/store'
import { databaseInstance } from '../database'
import { bootResult } from '../owner/bootOutcome'
import { localOwner } from '../owner/owner'
import { activeScope } from '../scope/scope'
import { type LiveQuery, type LiveRows, liveRows } from './liveRows'
import type { Load, Ready } from './load'

/**
 * The rows of a query, renewed whenever a table that it reads changes. The query is built anew for
 * every owner and active scope, and not before there is an owner.
 *
 * `holdOnRelink` goes on with the former rows of the same owner while a changed query loads.
 */
export function useScopedQuery<Row>(
  build: () => LiveQuery<Row>,
  { holdOnRelink = false }: { holdOnRelink?: boolean } = {},
): Load<readonly Row[]> {
  const owner = useStore(localOwner)
  const { outcome } = useStore(bootResult)
  useSyncExternalStore(databaseInstance.subscribe, databaseInstance.get, databaseInstance.get)
  // The query reads the scope by itself; here it only has to be asked again.
  useStore(activeScope)

  const live: LiveRows<Row> = owner === null ? NO_OWNER : liveRows(build())
  const load = useSyncExternalStore(live.subscribe, live.get, live.get)

  const former = useRef<Former<Row> | null>(null)
  if (load.status === 'ready') former.current = { owner, load }
  if (load.status === 'failed' || owner === null) return load
  if (outcome === 'awaiting-account') return AWAITING_ACCOUNT
  return holdOnRelink ? heldLoad(former.current, load, owner) : load
}

/** What a screen had of the query before this one, and whose it was. */
type Former<Row> = { owner: string | null; load: Ready<readonly Row[]> }

/** The former rows while the new ones load, but never another owner's. */
export function heldLoad<Row>(
  former: Former<Row> | null,
  load: Load<readonly Row[]>,
  owner: string,
): Load<readonly Row[]> {
  const holds = load.status === 'loading' && former?.owner === owner
  return holds ? { ...former.load, refreshing: true } : load
}

const NO_OWNER: LiveRows<never> = {
  get: () => OWNERLESS,
  subscribe: () => () => {},
}
const OWNERLESS = { status: 'stuck', why: 'no-owner' } as const
const AWAITING_ACCOUNT = { status: 'stuck', why: 'awaiting-first-sync' } as const
