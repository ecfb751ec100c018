import { useEffect, useState } from 'react'
import { Keyboard } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { type PlatformName, platformName } from '@/platform/device'

/** The part of a keyboard event that tells its height. */
export interface KeyboardFrame {
  readonly endCoordinates?: { readonly height: number } | undefined
}

/** How far the keyboard reaches above the bottom safe-area edge. */
export function keyboardInsetFromEvent(
  event: KeyboardFrame,
  platform: PlatformName,
  bottomInset: number,
): number {
  const height = event.endCoordinates?.height ?? 0
  // Only iOS counts the safe area into the keyboard's own height.
  return Math.max(0, Math.round(platform === 'ios' ? height - bottomInset : height))
}

/** The current height of the on-screen keyboard; 0 while it is closed, and in the browser. */
export function useKeyboardInset(): number {
  const { bottom } = useSafeAreaInsets()
  const [inset, setInset] = useState(0)

  useEffect(() => {
    const take = (event: KeyboardFrame) =>
      setInset(keyboardInsetFromEvent(event, platformName, bottom))
    if (Keyboard.isVisible()) take({ endCoordinates: Keyboard.metrics() })
    const shown = Keyboard.addListener('keyboardDidShow', take)
    const hidden = Keyboard.addListener('keyboardDidHide', () => setInset(0))
    return () => {
      shown.remove()
      hidden.remove()
    }
  }, [bottom])

  return inset
}

/** The scroll offset that brings a field's lower edge into view; null when it is there already. */
export function revealScrollY(
  scrollY: number,
  visibleHeight: number,
  targetTop: number,
  targetHeight: number,
  gap: number,
): number | null {
  const reach = targetTop + targetHeight + gap
  if (visibleHeight <= 0 || reach <= scrollY + visibleHeight) return null
  return Math.round(reach - visibleHeight)
}
