/** Brings the keyboard back to its place on a screen that shows again; a phone has none. */
export function useReturnFocus(): void {}
