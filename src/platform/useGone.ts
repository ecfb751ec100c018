import { type RefObject, useEffect, useRef } from 'react'

/** Tells work that outlives its component that nobody is waiting for it any more. */
export function useGone(): RefObject<boolean> {
  const gone = useRef(false)
  useEffect(() => {
    gone.current = false
    return () => {
      gone.current = true
    }
  }, [])
  return gone
}
