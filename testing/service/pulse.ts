/** Wakes one waiter, also when it comes after the news. */
export function createPulse() {
  let isRaised = false
  let wake = (): void => {}
  return {
    raise(): void {
      isRaised = true
      wake()
    },

    /** Whether there was news within the time. */
    async wait(ms: number): Promise<boolean> {
      if (!isRaised) {
        await new Promise<void>((resolve) => {
          const timer = setTimeout(resolve, ms)
          wake = () => {
            clearTimeout(timer)
            resolve()
          }
        })
      }
      const wasRaised = isRaised
      isRaised = false
      return wasRaised
    },
  }
}
