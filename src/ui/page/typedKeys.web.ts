import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent } from 'react'

/** Where keys mean something else: in text fields, and in a dialog that lies over the screen. */
const OTHER_USES = 'input, textarea, select, [contenteditable], [aria-modal="true"]'

export function useTypedKeys(onKey: (key: string) => boolean): void {
  const inFront = useIsFocused()
  const take = useEffectEvent(onKey)
  useEffect(() => {
    if (!inFront) return
    const listen = (event: KeyboardEvent) => {
      const { key, target, ctrlKey, altKey, metaKey } = event
      if (ctrlKey || altKey || metaKey) return
      if (target instanceof Element && target.closest(OTHER_USES)) return
      if (take(key)) event.preventDefault()
    }
    document.addEventListener('keydown', listen)
    return () => document.removeEventListener('keydown', listen)
  }, [inFront])
}
