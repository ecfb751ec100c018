// The browser has gone back before anybody is asked, and the router follows without a question.
// Whoever stands in the way (an open sheet, a form with unsaved input) keeps the step from the
// router and takes it back.

/** Tells whether the step just made is kept from the router. */
type HoldStep = () => boolean

const holders = new Set<HoldStep>()
/** Steps taken back, of which the browser has yet to tell. */
let returning = 0

// Listeners are called in the order in which they came. To be heard before the router's own, this
// one is added when the module loads, which the app's entry does first.
globalThis.window?.addEventListener('popstate', (event) => {
  if (returning > 0) {
    returning -= 1
    event.stopImmediatePropagation()
    return
  }
  // The newest stands on top.
  for (const holdStep of [...holders].reverse()) {
    if (!holdStep()) continue
    event.stopImmediatePropagation()
    return
  }
})

/** Asks `holdStep` about each step until the returned stop. */
export function holdSteps(holdStep: HoldStep): () => void {
  holders.add(holdStep)
  return () => {
    holders.delete(holdStep)
  }
}

/** Makes up for steps that were made, without a word to anybody. */
export function takeBack(steps: number): void {
  returning += 1
  window.history.go(steps)
}

/** A place in the tab's history: the router's mark, and its number where the browser tells it. */
type HistoryEntry = { id: unknown; place: number | undefined }

export const currentEntry = (): HistoryEntry => ({
  id: historyId(),
  place: window.navigation?.currentEntry?.index,
})

function historyId(): unknown {
  const state: unknown = window.history.state
  return typeof state === 'object' && state !== null && 'id' in state ? state.id : undefined
}

/** How many steps lie between an entry and the one just gone back to; 0 when it wasn't left. */
export function stepsBehind(entry: HistoryEntry, inFront: boolean): number {
  const now = currentEntry()
  if (entry.place !== undefined && now.place !== undefined) return entry.place - now.place
  return inFront && now.id !== entry.id ? 1 : 0
}
