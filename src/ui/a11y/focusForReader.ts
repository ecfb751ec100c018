import type { RefObject } from 'react'
import { AccessibilityInfo, type View } from 'react-native'

/**
 * What has just been drawn reaches the system only after the effects of a press, and a panel's
 * content is out of the screen until the panel has come up.
 */
const ARRIVAL_MS = 300

/** Moves the screen reader to a view once that stands in its place, unless it has gone by then. */
export function focusForReader(view: RefObject<View | null>, afterMs = ARRIVAL_MS): void {
  setTimeout(() => {
    if (view.current) AccessibilityInfo.sendAccessibilityEvent(view.current, 'focus')
  }, afterMs)
}
