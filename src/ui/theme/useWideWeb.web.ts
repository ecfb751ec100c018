import { useSyncExternalStore } from 'react'
import { WIDE_WEB_MIN } from './tokens'

const query =
  typeof window === 'undefined' ? null : window.matchMedia(`(min-width: ${WIDE_WEB_MIN}px)`)

function subscribe(listener: () => void): () => void {
  query?.addEventListener('change', listener)
  return () => query?.removeEventListener('change', listener)
}

/** Whether the window is wide enough for the layout with side navigation and tables. */
export function useWideWeb(): boolean {
  return useSyncExternalStore(
    subscribe,
    () => query?.matches ?? false,
    () => false,
  )
}
