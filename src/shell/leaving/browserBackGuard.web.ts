import { useEffect } from 'react'
import { askOnce, decideLeave, type LeaveGuard, unsavedFormCount } from './leaveGuard'

// The browser has gone back before anybody is asked, and the router follows without a question.
// So while a form is unsaved the step is kept from the router and taken back, and taken again once
// the user agrees.

/** Tells whether a form keeps the step just made from the router. */
type HoldStep = () => boolean

const forms = new Set<HoldStep>()

// Listeners are called in the order in which they came. To be heard before the router's own, this
// one is added when the module loads, which the app's entry does first.
globalThis.window?.addEventListener('popstate', (event) => {
  for (const holdStep of forms) {
    if (!holdStep()) continue
    event.stopImmediatePropagation()
    return
  }
})

/** An entry of the tab's history: the router's mark, and its place where the browser tells it. */
const currentEntry = () => ({
  id: historyId(),
  place: window.navigation?.currentEntry?.index,
})

function historyId(): unknown {
  const state: unknown = window.history.state
  return typeof state === 'object' && state !== null && 'id' in state ? state.id : undefined
}

/** How many steps lie between a form's entry and the one just gone back to; 0 when none was left. */
function stepsBehind(form: ReturnType<typeof currentEntry>, inFront: boolean): number {
  const now = currentEntry()
  if (form.place !== undefined && now.place !== undefined) return form.place - now.place
  return inFront && now.id !== form.id ? 1 : 0
}

/** The browser's own question, for a closed tab, a reload and links out of the app. */
function askBeforeUnload(event: BeforeUnloadEvent): void {
  if (unsavedFormCount() > 0) event.preventDefault()
}

/** Guards a form against the browser's own ways out. */
export function useBrowserBackGuard(guard: LeaveGuard, unsaved: boolean): void {
  useEffect(() => {
    if (!unsaved) return
    const entry = currentEntry()
    let returning = false

    const holdStep: HoldStep = () => {
      if (returning) {
        returning = false
        return true
      }
      const steps = stepsBehind(entry, guard.focused())
      if (steps <= 0 || decideLeave({ ...guard, userClose: true }) === 'pass') return false
      returning = true
      window.history.go(steps)
      askOnce(guard, () => window.history.go(-steps))
      return true
    }
    forms.add(holdStep)
    window.addEventListener('beforeunload', askBeforeUnload)
    return () => {
      forms.delete(holdStep)
      window.removeEventListener('beforeunload', askBeforeUnload)
    }
  }, [guard, unsaved])
}
