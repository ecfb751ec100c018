import { useEffect, useMemo } from 'react'
import { mySpaceQuery } from '@/data/access/spaces'
import type { NotReady } from '@/data/live/loadState'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import type { SpaceRecord } from '@/data/schema/records'
import {
  type ClosedSpace,
  markActiveSpaceClosed,
  useActiveScope,
  useClosedSpace,
} from '@/data/scope/activeScope'
import type { Scope } from '@/data/scope/scope'

/**
 * Whose data a screen shows. Test `closed` first, then `state`; only then is there something to
 * draw.
 */
export interface SpaceView {
  readonly scope: Scope
  /** The user's shared budget, or null without one or while it isn't known. */
  readonly space: SpaceRecord | null
  readonly ready: boolean
  /** The shared budget whose access was lost. */
  readonly closed: ClosedSpace | null
  readonly state: NotReady | null
}

/** Whether the scope is a shared budget that the user no longer belongs to. */
export function spaceVanished(scope: Scope, ready: boolean, spaceId: string | undefined): boolean {
  // A slow or failed read says nothing about the membership.
  return ready && scope.kind === 'space' && scope.spaceId !== spaceId
}

export function useSpaceView(): SpaceView {
  const scope = useActiveScope()
  const closed = useClosedSpace()
  const load = useScopedQuery(mySpaceQuery)
  const state = load.status === 'ready' ? null : load
  const space = (load.status === 'ready' && load.rows[0]) || null
  const ready = state === null

  const vanished = spaceVanished(scope, ready, space?.id)
  useEffect(() => {
    if (vanished) markActiveSpaceClosed()
  }, [vanished])

  return useMemo(
    () => ({ scope, space, ready, closed, state }),
    [scope, space, ready, closed, state],
  )
}
