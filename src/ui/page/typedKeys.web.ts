import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent } from 'react'

/** Where keys belong to whoever has the focus: text fields, and dialogs over the screen. */
const KEEPS_KEYS = 'input, textarea, select, [contenteditable], [aria-modal="true"] *'

export function useTypedKeys(onKey: (key: string) => boolean): void {
  const inFront = useIsFocused()
  const take = useEffectEvent(onKey)
  useEffect(() => {
    if (!inFront) return
    const listen = (event: KeyboardEvent) => {
      const { key, target, ctrlKey, altKey, metaKey } = event
      if (ctrlKey || altKey || metaKey) return
      if (target instanceof Element && target.matches(KEEPS_KEYS)) return
      if (take(key)) event.preventDefault()
    }
    document.addEventListener('keydown', listen)
    return () => document.removeEventListener('keydown', listen)
  }, [inFront])
}
