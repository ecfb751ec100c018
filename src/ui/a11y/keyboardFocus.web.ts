import type { View } from 'react-native'

/** Gives a view the keyboard's focus. */
export function focusKeyboard(view: View | null): void {
  view?.focus()
}

/** Lets presses by mouse leave the focus where it is. */
export const HOLD_FOCUS: object = {
  onMouseDown: (event: MouseEvent) => event.preventDefault(),
}
