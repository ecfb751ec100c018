import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent } from 'react'
import { type NumpadKey, numpadKeyOf } from './numpadKeys'

/** Where keys mean something else: in text fields, and in a dialog that lies over the keypad. */
const OTHER_USES = 'input, textarea, [contenteditable], [aria-modal="true"]'

/** Feeds the keys of the keyboard to the keypad while its screen is the one in front. */
export function useNumpadKeyboard(onKey: (key: NumpadKey) => void): void {
  const inFront = useIsFocused()
  const type = useEffectEvent((event: KeyboardEvent) => {
    if (event.ctrlKey || event.altKey || event.metaKey) return
    if (event.target instanceof Element && event.target.closest(OTHER_USES)) return
    const key = numpadKeyOf(event.key)
    if (key === null) return
    event.preventDefault()
    onKey(key)
  })
  useEffect(() => {
    if (!inFront) return
    const listener = (event: KeyboardEvent) => type(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [inFront])
}
