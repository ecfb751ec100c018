/** Lets presses by mouse leave the keyboard's focus where it is; a phone has no such focus. */
export const HOLD_FOCUS: object = {}
