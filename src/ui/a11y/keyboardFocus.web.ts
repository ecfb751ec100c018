import type { View } from 'react-native'

/** Gives a view the keyboard's focus, and lets what is shown stay in its place. */
export function focusKeyboard(view: View | null): void {
  if (view instanceof HTMLElement) view.focus({ preventScroll: true })
}

/** Lets presses by mouse leave the focus where it is. */
export const HOLD_FOCUS: object = {
  onMouseDown: (event: MouseEvent) => event.preventDefault(),
}
