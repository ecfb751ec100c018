// The browser has gone back before anybody is asked, and the router follows without a question.
// Whoever stands in the way (an open sheet, a form with unsaved input) keeps the step from the
// router and takes it back. Only Android's browsers can be made to ask first.

declare global {
  interface Window {
    /** Not all browsers have it, and the compiler doesn't know it yet. */
    CloseWatcher?: new () => EventTarget & { requestClose(): void; destroy(): void }
  }
}

/** Tells whether the step just made is kept from the router. */
type HoldStep = () => boolean

/** A place in the tab's history: the router's mark, and its number where the browser tells it. */
type HistoryEntry = { id: unknown; place: number | undefined }

const holders = new Set<HoldStep>()
/** Where the browser has been sent back to, and has yet to tell that it is there. */
const returning: HistoryEntry[] = []

// Listeners are called in the order in which they came. To be heard before the router's own, this
// one is added when the module loads, which the app's entry does first.
globalThis.window?.addEventListener('popstate', (event) => {
  if (returning.shift()) {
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

/** Makes up for the steps that led away from an entry, without a word to anybody. */
export function takeBack(steps: number, entry: HistoryEntry): void {
  returning.push(entry)
  window.history.go(steps)
}

/** Where the tab stands, or will stand in a moment: what a step back brings up belongs there. */
export const currentEntry = (): HistoryEntry =>
  returning.at(-1) ?? { id: historyId(), place: window.navigation?.currentEntry?.index }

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

/**
 * Has Android's Back run `onBack` instead of stepping back, until the returned stop. Where a browser
 * doesn't ask, it goes on stepping.
 */
export function answerBack(onBack: () => void): () => void {
  const { CloseWatcher } = window
  if (!CloseWatcher) return () => {}
  let watcher: InstanceType<typeof CloseWatcher>
  // One serves a single press. Of several, browsers may close all at once.
  const watch = () => {
    watcher = new CloseWatcher()
    watcher.addEventListener('close', () => {
      watch()
      onBack()
    })
  }
  watch()
  window.addEventListener('keydown', keepEscape, true)
  return () => {
    watcher.destroy()
    window.removeEventListener('keydown', keepEscape, true)
  }
}

/** The watcher would close a layer when the key goes down, and the layers another one when it comes up. */
function keepEscape(event: KeyboardEvent): void {
  if (event.key === 'Escape' && !event.isComposing) event.preventDefault()
}
