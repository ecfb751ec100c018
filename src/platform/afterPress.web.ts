import { createStore } from './store'

/** Whether somebody is pressing, from the start of it to the click that it makes. */
const pressing = createStore(false)

/** Browsers make a click of a finger a moment after it has lifted, or none. */
const CLICK_MS = 350

/** When a press counts as over whose end was never told, as in a dialog of the browser's own. */
const LONGEST_PRESS_MS = 5000

let timer: ReturnType<typeof setTimeout> | undefined

function endPress(): void {
  clearTimeout(timer)
  pressing.set(false)
}

const pressFor = (ms: number) => () => {
  clearTimeout(timer)
  timer = setTimeout(endPress, ms)
  pressing.set(true)
}

const ON = {
  pointerdown: pressFor(LONGEST_PRESS_MS),
  pointerup: pressFor(CLICK_MS),
  // Browsers tell of these two also for a finger, right before its click.
  mousedown: pressFor(LONGEST_PRESS_MS),
  mouseup: endPress,
  // A finger that scrolls makes no click, nor does what opens a menu.
  pointercancel: endPress,
  contextmenu: endPress,
}
for (const [type, listener] of Object.entries(ON)) {
  globalThis.window?.addEventListener(type, listener, true)
}

/**
 * A browser loses a press whose button moves away before it ends: what changes the layout while
 * somebody may be pressing waits for that.
 */
export function afterPress(follow: () => void): void {
  if (!pressing.get()) {
    follow()
    return
  }
  const unsubscribe = pressing.subscribe(() => {
    unsubscribe()
    follow()
  })
}
