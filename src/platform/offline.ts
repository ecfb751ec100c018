/** Whether the device knows that it is offline. A phone doesn't say; its calls find out. */
export const offline = {
  get: (): boolean => false,
  /** Calls back when the device goes offline or online again. */
  subscribe: (_listener: () => void): (() => void) => {
    return () => {}
  },
}
