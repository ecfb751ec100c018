import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react'
import { mySpaceQuery } from '@/data/access/spaces'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { enterSpace, spaceAtStart } from '@/data/spaces/openSpace'
import { useStore } from '@/platform/store'
import { useFormExit } from '@/shell/pages/FormScreen'
import { createMembershipWait } from './membershipWait'

/**
 * Lets the user of a form into the space that it makes or joins, and closes it then. Whoever is in
 * one already can't use the form: its state is "member".
 */
export function useEntry(changed: boolean) {
  const [wait] = useState(() => createMembershipWait(enterSpace))
  const state = useStore(wait.state)
  const exit = useFormExit(changed && state === 'idle')

  const spaces = useScopedQuery(mySpaceQuery)
  const found = useStore(spaceAtStart)
  // Undefined while nobody knows.
  const mine = spaces.status === 'ready' ? (spaces.value[0] ?? null) : (found ?? undefined)
  // Whoever has opened something else meanwhile stays in its budget until they come back.
  const inFront = useIsFocused()
  // In time for the first frame: a member has no use for the form.
  useLayoutEffect(() => {
    if (inFront && mine !== undefined) wait.see(mine)
  }, [inFront, mine, wait])
  useEffect(() => wait.stop, [wait])

  const close = useEffectEvent(exit.close)
  useEffect(() => {
    if (state === 'entered') close()
  }, [state])
  return { state, exit, await: wait.start }
}
