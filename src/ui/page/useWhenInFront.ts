import { useIsFocused, usePathname } from 'expo-router'
import { useCallback, useEffect, useRef } from 'react'
import { afterWayBack } from './wayBack'

/**
 * For what follows on an answer that may come late: it happens while the caller's own screen is in
 * front, at once or when the user comes back to it, and never once that screen is gone. So nothing
 * closes, opens or replaces a screen that they have moved on to.
 */
export function useWhenInFront(): (follow: () => void) => void {
  const focused = useIsFocused()
  const path = usePathname()
  const inFront = useRef(focused)
  const waiting = useRef<() => void>(undefined)
  useEffect(() => {
    if (!focused) return
    const stopWaiting = afterWayBack(path, () => {
      inFront.current = true
      const follow = waiting.current
      waiting.current = undefined
      follow?.()
    })
    return () => {
      stopWaiting()
      inFront.current = false
    }
  }, [focused, path])
  return useCallback((follow) => {
    if (inFront.current) follow()
    else waiting.current = follow
  }, [])
}
