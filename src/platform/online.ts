/** A phone doesn't say; its calls find out by themselves. */
export const isOffline = (): boolean => false

/** Calls back when the device goes online or offline. */
export const subscribeOnline = (_listener: () => void): (() => void) => {
  return () => {}
}
