/** Brings up the keyboard for a field that has the focus from the start; only Android needs help. */
export function useModalKeyboard(_visible: boolean): void {}
