/** Interrupts long work for a moment, in which presses are heard. */
export const pause = (): Promise<void> => new Promise((resolve) => setTimeout(resolve))
