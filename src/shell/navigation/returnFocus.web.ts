import { usePathname } from 'expo-router'
import { useEffect, useRef } from 'react'

/** Browsers forget what had the focus on a screen while another one covers it. */
export function useReturnFocus(): void {
  const path = usePathname()
  const places = useRef(new Map<string, HTMLElement>())
  useEffect(() => {
    for (const [at, place] of places.current) if (!place.isConnected) places.current.delete(at)
    if (document.activeElement === document.body) {
      places.current.get(path)?.focus({ preventScroll: true })
    }
    const note = ({ target }: FocusEvent) => {
      if (target instanceof HTMLElement) places.current.set(path, target)
    }
    document.addEventListener('focusin', note)
    return () => document.removeEventListener('focusin', note)
  }, [path])
}
