import { webStyle } from '../theme/webStyle'

/** The mouse pointer over text that can be edited. */
export const TEXT_CURSOR = webStyle({ cursor: 'text' })

/** Hides the caret of an input whose text is drawn elsewhere. */
export const HIDDEN_CARET = webStyle({ caretColor: 'transparent' })
