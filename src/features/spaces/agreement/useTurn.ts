import { useIsFocused } from 'expo-router'
import { useEffect, useState } from 'react'
import { createStore, useStore } from '@/platform/store'

/** The question about contributions that the user has before them. */
const asking = createStore<object | null>(null)

/**
 * Lets one question about contributions show at a time, whichever screens ask. It gets its turn on
 * the screen in front, and keeps it until it is gone.
 */
export function useTurn(): boolean {
  const [me] = useState(() => ({}))
  const current = useStore(asking)
  const inFront = useIsFocused()
  useEffect(() => {
    // Another question may have taken the turn in the same moment.
    if (inFront && current === null && asking.get() === null) asking.set(me)
  }, [inFront, current, me])
  useEffect(
    () => () => {
      if (asking.get() === me) asking.set(null)
    },
    [me],
  )
  return current === me
}
