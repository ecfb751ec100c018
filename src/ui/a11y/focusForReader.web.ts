import type { RefObject } from 'react'
import type { View } from 'react-native'

/** Moves the keyboard's focus, which the browser's screen readers follow, to a view. */
export function focusForReader(view: RefObject<View | null>, afterMs = 0): void {
  if (afterMs === 0) view.current?.focus()
  else setTimeout(() => view.current?.focus(), afterMs)
}
