import { useEffect, useState } from 'react'
import { Keyboard } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { platformName } from '@/platform/device'
import { type KeyboardFrame, keyboardInsetFromEvent } from './keyboardFrame'

/** How much of the page the on-screen keyboard covers; 0 while it is closed. */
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

/**
 * What a scroll view leaves to the keyboard at its lower edge, which lies `height` above the bottom
 * safe-area edge. Android then scrolls to the field with the focus; iPhones see to both by
 * themselves, where `automaticallyAdjustKeyboardInsets` is set.
 */
export function useKeyboardMargin(height = 0): number {
  const inset = useKeyboardInset()
  return platformName === 'android' && inset > 0 ? Math.max(0, inset - height) : 0
}

/** Whether the on-screen keyboard leaves less room than usual. */
export const useKeyboardOpen = (): boolean => useKeyboardInset() > 0

/** Whether the bars at the lower edge go while somebody types; on phones the keyboard covers them. */
export const useBarsAway = (): boolean => false

/** Keeps the page of the browser edition above the keyboard, with the field in use in sight. */
export function usePageAboveKeyboard(): void {}
