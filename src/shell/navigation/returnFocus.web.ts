import { useNavigationContainerRef, usePathname } from 'expo-router'
import { useEffect, useState } from 'react'

/** What had the focus on a screen; drawn anew, it is known by its test id alone. */
type Place = { element: WeakRef<HTMLElement>; testId: string | undefined }

type Navigator = { getCurrentRoute(): { key: string } | undefined }

/** Browsers forget what had the focus on a screen while another one covers it. */
export function useReturnFocus(): void {
  const path = usePathname()
  const navigation: Navigator = useNavigationContainerRef()
  const [places] = useState(() => new Map<string | undefined, Place>())

  useEffect(() => {
    const note = ({ target }: FocusEvent) => {
      if (!(target instanceof HTMLElement)) return
      const place = { element: new WeakRef(target), testId: target.dataset.testid }
      // A new screen can take the focus before the path follows; the navigator knows it already.
      places.set(navigation.getCurrentRoute()?.key, place)
    }
    document.addEventListener('focusin', note)
    return () => document.removeEventListener('focusin', note)
  }, [navigation, places])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another path is another screen
  useEffect(() => {
    if (document.activeElement !== document.body) return
    const place = places.get(navigation.getCurrentRoute()?.key)
    if (place) elementAt(place)?.focus({ preventScroll: true })
  }, [path, navigation, places])
}

function elementAt({ element, testId }: Place): HTMLElement | null | undefined {
  const former = element.deref()
  if (former?.isConnected || testId === undefined) return former
  return document.querySelector<HTMLElement>(`[data-testid="${CSS.escape(testId)}"]`)
}
