import type { TextStyle } from 'react-native'

/** Styles that only browsers know. */
type WebTextStyle = Omit<TextStyle, 'cursor'> & { cursor?: string; caretColor?: string }

const web = (style: WebTextStyle): TextStyle => style as TextStyle

/** The mouse pointer over text that can be edited. */
export const TEXT_CURSOR = web({ cursor: 'text' })

/** Hides the caret of an input whose text is drawn elsewhere. */
export const HIDDEN_CARET = web({ caretColor: 'transparent' })
