import { AccessibilityInfo, type View } from 'react-native'

/**
 * What has just been drawn reaches the system only after the effects of a press, and a panel's
 * content is out of the screen until the panel has come up.
 */
const ARRIVAL_MS = 300

/** Moves the screen reader to a view once that stands in its place; returns how to call it off. */
export function focusForReader(view: View | null): (() => void) | undefined {
  if (!view) return
  const timer = setTimeout(
    () => AccessibilityInfo.sendAccessibilityEvent(view, 'focus'),
    ARRIVAL_MS,
  )
  return () => clearTimeout(timer)
}
