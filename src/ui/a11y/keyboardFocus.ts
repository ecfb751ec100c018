import type { View } from 'react-native'

// A computer's keyboard acts on what has the focus; on a phone there is nothing to do.

/** Gives a view the keyboard's focus. */
export function focusKeyboard(_view: View | null): void {}

/** Lets presses by mouse leave the focus where it is. */
export const HOLD_FOCUS: object = {}
