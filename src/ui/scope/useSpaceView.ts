import { useEffect } from 'react'
import { mySpaceQuery } from '@/data/access/spaces'
import type { Load } from '@/data/live/load'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import type { SpaceRecord } from '@/data/schema/records'
import type { Scope } from '@/data/scope/scope'
import { activeScope } from '@/data/scope/scope'
import {
  type ClosedSpace,
  closedSpace,
  markActiveSpaceClosed,
  spaceAtStart,
} from '@/data/spaces/openSpace'
import { useStore } from '@/platform/store'

/** Whose data a screen shows. */
export interface SpaceView {
  readonly scope: Scope
  /** The user's shared budget, or null without one or while it isn't known. */
  readonly space: SpaceRecord | null
  /** The shared budget whose access was lost. */
  readonly closed: ClosedSpace | null
  /** What is known of the memberships; before that nobody can tell whether the scope still holds. */
  readonly load: Load<readonly SpaceRecord[]>
}

/** Whether the scope is a shared budget that the user no longer belongs to. */
function spaceVanished(scope: Scope, ready: boolean, spaceId: string | undefined): boolean {
  // A slow or failed read says nothing about the membership.
  return ready && scope.kind === 'space' && scope.spaceId !== spaceId
}

export function useSpaceView(): SpaceView {
  const scope = useStore(activeScope)
  const closed = useStore(closedSpace)
  const load = useScopedQuery(mySpaceQuery)
  const found = useStore(spaceAtStart)
  // Pages would jump if the switch to it came only with the answer.
  const space =
    load.status === 'loading' ? found : (load.status === 'ready' && load.value[0]) || null

  const vanished = spaceVanished(scope, load.status === 'ready', space?.id)
  useEffect(() => {
    if (vanished) markActiveSpaceClosed()
  }, [vanished])

  return { scope, space, closed, load }
}
