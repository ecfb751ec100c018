import { useIsFocused, usePathname } from 'expo-router'
import { useEffect, useEffectEvent, useState } from 'react'
import { mySpaceQuery } from '@/data/access/spaces'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import type { SpaceRecord } from '@/data/schema/records'
import { enterSpace } from '@/data/scope/activeScope'
import { useStore } from '@/platform/store'
import { useDiscardGuard } from '@/shell/leaving/useDiscardGuard'
import { closeScreen } from '@/shell/navigation/closeScreen'
import { createMembershipWait } from './membershipWait'

/** Closes a form that makes or joins a space once the user is in. */
export function useEntry(hasChanges: boolean) {
  const path = usePathname()
  const leave = useDiscardGuard(hasChanges)
  const spaces = useScopedQuery(mySpaceQuery)
  // Closing would take whatever lies on top of the form.
  const inFront = useIsFocused()

  const enter = async (space: SpaceRecord) => {
    await enterSpace(space)
    leave()
    closeScreen(path)
  }
  const [wait] = useState(() => createMembershipWait(enter))
  const see = useEffectEvent(wait.see)
  const mine = spaces.status === 'ready' ? (spaces.value[0] ?? null) : undefined
  useEffect(() => {
    if (inFront && mine !== undefined) see(mine)
  }, [inFront, mine])
  useEffect(() => wait.stop, [wait])

  return { state: useStore(wait.state), await: wait.start, leave }
}
