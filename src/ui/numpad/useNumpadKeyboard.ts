import type { NumpadKey } from './numpadKeys'

/** Feeds the keys of a computer's keyboard to the keypad; a phone has none. */
export function useNumpadKeyboard(_onKey: (key: NumpadKey) => void): void {}
