import { useEffect } from 'react'
import { askOnce, decideLeave, type LeaveGuard, unsavedFormCount } from './leaveGuard'

/** An entry of the tab's history: the router's mark, and the place where the browser tells it. */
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

/**
 * Guards a form against the browser's own ways out. The browser has gone back before anybody is
 * asked, and the router follows without a question. So the step is kept from the router and taken
 * back, and taken again once the user agrees.
 */
export function useBrowserBackGuard(guard: LeaveGuard, unsaved: boolean): void {
  useEffect(() => {
    if (!unsaved) return
    const entry = currentEntry()
    let returning = false

    const onStep = (event: PopStateEvent) => {
      if (returning) {
        returning = false
        event.stopImmediatePropagation()
        return
      }
      const steps = stepsBehind(entry, guard.focused())
      if (steps <= 0 || decideLeave({ ...guard, userClose: true }) === 'pass') return
      event.stopImmediatePropagation()
      returning = true
      window.history.go(steps)
      askOnce(guard, () => window.history.go(-steps))
    }
    // The browser's own question, for a closed tab, a reload and links out of the app.
    const onUnload = (event: BeforeUnloadEvent) => {
      if (unsavedFormCount() > 0) event.preventDefault()
    }

    // Capturing puts it before the router's listener, whichever was there first.
    window.addEventListener('popstate', onStep, { capture: true })
    window.addEventListener('beforeunload', onUnload)
    return () => {
      window.removeEventListener('popstate', onStep, { capture: true })
      window.removeEventListener('beforeunload', onUnload)
    }
  }, [guard, unsaved])
}
