import { useNavigationContainerRef, usePathname } from 'expo-router'
import { useEffect, useState } from 'react'
import { elementAt, type FocusPlace, focusPlaceOf } from '@/ui/a11y/focusPlace'

type Navigator = { getCurrentRoute(): { key: string } | undefined }

/** More screens than anybody opens on top of each other: a tab may live for weeks. */
const REMEMBERED_SCREENS = 100

/** Browsers forget what had the focus on a screen while another one covers it. */
export function useReturnFocus(): void {
  const path = usePathname()
  const navigation: Navigator = useNavigationContainerRef()
  /** By screen, the one that had the focus last at the end. */
  const [places] = useState(() => new Map<string | undefined, FocusPlace>())

  useEffect(() => {
    const note = ({ target }: FocusEvent) => {
      const place = focusPlaceOf(target)
      if (!place) return
      // A new screen can take the focus before the path follows; the navigator knows it already.
      const screen = navigation.getCurrentRoute()?.key
      places.delete(screen)
      places.set(screen, place)
      const [oldest] = places.keys()
      if (places.size > REMEMBERED_SCREENS) places.delete(oldest)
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
