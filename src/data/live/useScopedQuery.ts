import { useStore } from '@/platform/store'
import { databaseInstance } from '../database'
import { bootResult } from '../owner/bootOutcome'
import { localOwner } from '../owner/owner'
import { activeScope } from '../scope/scope'
import { type LiveQuery, type LiveRows, liveRows } from './liveRows'
import type { Load } from './load'

/**
 * The rows of a query, renewed whenever a table that it reads changes. The query is built anew for
 * every owner and active scope, and not before there is an owner.
 */
export function useScopedQuery<Row>(build: () => LiveQuery<Row>): Load<readonly Row[]> {
  const owner = useStore(localOwner)
  const { outcome } = useStore(bootResult)
  useStore(databaseInstance)
  // The query reads the scope by itself; here it only has to be asked again.
  useStore(activeScope)

  const live: LiveRows<Row> = owner === null ? NO_OWNER : liveRows(build())
  const load = useStore(live)

  if (load.status === 'failed' || owner === null) return load
  return outcome === 'awaiting-account' ? AWAITING_ACCOUNT : load
}

const NO_OWNER: LiveRows<never> = {
  get: () => OWNERLESS,
  subscribe: () => () => {},
}
const OWNERLESS = { status: 'stuck', why: 'no-owner' } as const
const AWAITING_ACCOUNT = { status: 'stuck', why: 'awaiting-first-sync' } as const
