import { useNavigationContainerRef, usePathname } from 'expo-router'
import { useEffect, useState } from 'react'
import { type FocusPlace, focusPlaceOf, returnFocus } from '@/ui/a11y/focusPlace'

type Navigator = { getCurrentRoute(): { key: string } | undefined }

/** More screens than anybody opens on top of each other: a tab may live for weeks. */
const REMEMBERED_SCREENS = 100

/** Browsers forget what had the focus once another screen covers it, or once it has gone. */
export function useReturnFocus(): void {
  const path = usePathname()
  const navigation: Navigator = useNavigationContainerRef()
  /** By screen, the one that had the focus last at the end. */
  const [places] = useState(() => new Map<string | undefined, FocusPlace>())

  useEffect(() => {
    /** What has the focus, unless a dialog sees to that itself. */
    let held: Element | null = null
    const note = ({ target }: FocusEvent) => {
      const place = focusPlaceOf(target)
      if (!place) return
      held = target instanceof Element && !target.closest('[aria-modal=true]') ? target : null
      // A new screen can take the focus before the path follows; the navigator knows it already.
      const screen = navigation.getCurrentRoute()?.key
      places.delete(screen)
      places.set(screen, place)
      const [oldest] = places.keys()
      if (places.size > REMEMBERED_SCREENS) places.delete(oldest)
    }
    const leave = ({ target }: FocusEvent) => {
      // Some browsers tell it also of what is just being taken away.
      queueMicrotask(() => {
        if (held === target && held?.isConnected) held = null
      })
    }
    const changes = new MutationObserver(() => {
      if (!held || held.isConnected) return
      held = null
      const place = places.get(navigation.getCurrentRoute()?.key)
      if (place) returnFocus(place, { preventScroll: true })
    })
    document.addEventListener('focusin', note)
    document.addEventListener('focusout', leave)
    changes.observe(document.body, { childList: true, subtree: true })
    return () => {
      document.removeEventListener('focusin', note)
      document.removeEventListener('focusout', leave)
      changes.disconnect()
    }
  }, [navigation, places])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another path is another screen
  useEffect(() => {
    const place = places.get(navigation.getCurrentRoute()?.key)
    if (place) returnFocus(place, { preventScroll: true })
  }, [path, navigation, places])
}
