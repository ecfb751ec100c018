import type { ViewStyle } from 'react-native'

/** The mouse pointer over text that can be edited; the phone has none. */
export const TEXT_CURSOR: ViewStyle = {}

/** Hides the caret of an input whose text is drawn elsewhere; the phone's own property does it. */
export const HIDDEN_CARET: ViewStyle = {}
