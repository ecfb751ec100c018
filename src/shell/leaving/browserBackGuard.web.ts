import { useEffect } from 'react'
import { currentEntry, holdSteps, stepsBehind, takeBack } from '@/platform/browserSteps.web'
import { askOnce, decideLeave, type LeaveGuard, unsavedFormCount } from './leaveGuard'

/** The browser's own question, for a closed tab, a reload and links out of the app. */
function askBeforeUnload(event: BeforeUnloadEvent): void {
  if (unsavedFormCount() > 0) event.preventDefault()
}

/** Guards a form against the browser's own ways out: a step back is made once the user agrees. */
export function useBrowserBackGuard(guard: LeaveGuard, unsaved: boolean): void {
  useEffect(() => {
    if (!unsaved) return
    const entry = currentEntry()
    const stopHolding = holdSteps(() => {
      const steps = stepsBehind(entry, guard.focused())
      if (steps <= 0 || decideLeave({ ...guard, userClose: true }) === 'pass') return false
      takeBack(steps, entry)
      askOnce(guard, () => window.history.go(-steps))
      return true
    })
    window.addEventListener('beforeunload', askBeforeUnload)
    return () => {
      stopHolding()
      window.removeEventListener('beforeunload', askBeforeUnload)
    }
  }, [guard, unsaved])
}
