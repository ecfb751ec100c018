import type { RefObject } from 'react'
import type { View } from 'react-native'

/** Moves the keyboard's focus, which the browser's screen readers follow, to a view. */
export function focusForReader(view: RefObject<View | null>): void {
  view.current?.focus()
}
