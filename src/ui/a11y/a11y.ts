import type { ViewProps } from 'react-native'

export { focusForReader } from './focusForReader'

/** Hides a view with all it holds from screen readers. */
export const A11Y_HIDDEN = {
  'aria-hidden': true,
  accessibilityElementsHidden: true,
  importantForAccessibility: 'no-hide-descendants',
} as const satisfies ViewProps

/** Makes a view one whose changes screen readers announce; it must stay a view of its own. */
export const LIVE_REGION = {
  'aria-live': 'polite',
  collapsable: false,
} as const satisfies ViewProps
