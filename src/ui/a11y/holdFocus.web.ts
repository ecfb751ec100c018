/** Lets presses by mouse leave the keyboard's focus where it is. */
export const HOLD_FOCUS: object = {
  onMouseDown: (event: MouseEvent) => event.preventDefault(),
}
