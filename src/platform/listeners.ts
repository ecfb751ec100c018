/** Everyone who wants to hear of one thing. */
type Listeners<Args extends unknown[]> = {
  /** Adds a listener (once, however often it is added); returns its unsubscribe. */
  add(listener: (...args: Args) => void): () => void
  /** Calls every listener of this moment: one may unsubscribe or fail without harm to the others. */
  tell(...args: Args): void
  count(): number
}

export function createListeners<Args extends unknown[] = []>(): Listeners<Args> {
  const listeners = new Set<(...args: Args) => void>()
  return {
    add(listener) {
      listeners.add(listener)
      return () => {
        listeners.delete(listener)
      }
    },
    tell(...args) {
      for (const listener of [...listeners]) {
        try {
          listener(...args)
        } catch (error) {
          console.error('[store] слушатель упал', error)
        }
      }
    },
    count: () => listeners.size,
  }
}
