// Forms with unsaved input are asked before the user leaves them. Every mounted form has a guard;
// the one in front decides.

export interface LeaveAnswers {
  readonly onStay: () => void
  readonly onDiscard: () => void
}

/** The leave guard of one mounted form. */
export interface LeaveGuard {
  readonly id: string
  /** The form has changes. */
  dirty: boolean
  /** The form was saved or its changes given up; it is never asked again. */
  bypass: boolean
  /** While its question is on the screen: settles once that is answered or withdrawn. */
  asking: Promise<void> | undefined
  /** The user is leaving it already. */
  leaving: boolean
  /** The form is gone. */
  disposed: boolean
  /** Whether its screen is the one in front. */
  focused: () => boolean
  /** Asks, and returns the way to withdraw the question. */
  ask: (answers: LeaveAnswers) => (() => void) | undefined
  /** Withdraws the question on the screen. */
  dismiss: (() => void) | undefined
}

/** The navigation actions that count as going back; all others remove a form unasked. */
const BACK_ACTIONS: ReadonlySet<string> = new Set(['GO_BACK', 'POP', 'POP_TO_TOP'])

/** Whether a form may be left at once. */
export function decideLeave({
  dirty,
  bypass,
  actionType,
  userClose,
}: {
  dirty: boolean
  bypass: boolean
  actionType?: string | undefined
  /** The user closes the form by the app's own controls. */
  userClose: boolean
}): 'pass' | 'dialog' {
  if (!dirty || bypass) return 'pass'
  if (userClose) return 'dialog'
  return actionType !== undefined && BACK_ACTIONS.has(actionType) ? 'dialog' : 'pass'
}

/** In the order of mounting; the newest is on top. */
const guards: LeaveGuard[] = []
const unsavedForms = new Set<string>()

/** How many forms hold input that would be lost. */
export const unsavedFormCount = (): number => unsavedForms.size

export function markUnsavedForm(id: string, unsaved: boolean): void {
  if (unsaved) unsavedForms.add(id)
  else unsavedForms.delete(id)
}

const withdrawQuestion = (guard: LeaveGuard): void => guard.dismiss?.()

/** Puts a guard on top; returns the way to take it off again. */
export function registerGuard(guard: LeaveGuard): () => void {
  guard.disposed = false
  guards.push(guard)
  return () => {
    const place = guards.indexOf(guard)
    if (place >= 0) guards.splice(place, 1)
    unsavedForms.delete(guard.id)
    guard.disposed = true
    withdrawQuestion(guard)
  }
}

/** Lets a form be left without a question from now on. */
export function allowLeave(guard: LeaveGuard): void {
  guard.bypass = true
  unsavedForms.delete(guard.id)
  withdrawQuestion(guard)
}

/** Asks whether to give up the changes, and goes on once the user agrees; one question at a time. */
export function askOnce(guard: LeaveGuard, leave: () => void): void {
  if (guard.asking) return
  guard.asking = new Promise((settle) => {
    const answered = () => {
      guard.asking = undefined
      guard.dismiss = undefined
      settle()
    }
    const withdraw = guard.ask({
      onStay: answered,
      onDiscard() {
        answered()
        if (guard.leaving || guard.disposed) return
        allowLeave(guard)
        leave()
      },
    })
    guard.dismiss = () => {
      answered()
      withdraw?.()
    }
  })
}

/** Whether the user stays with a form; while they are asked about it, what they answer. */
export async function staysWith(guard: LeaveGuard): Promise<boolean> {
  await guard.asking
  return !guard.bypass && !guard.leaving && !guard.disposed
}

/**
 * Leaves the screen in front on the user's wish, by way of its form's guard. False when the user
 * has to answer first.
 */
export function requestLeave(leave: () => void): boolean {
  const guard = guards.findLast(({ focused }) => focused())
  if (!guard) {
    leave()
    return true
  }
  if (guard.leaving) return true
  const leaveForGood = () => {
    guard.leaving = true
    leave()
  }
  if (decideLeave({ ...guard, userClose: true }) === 'pass') {
    leaveForGood()
    return true
  }
  askOnce(guard, leaveForGood)
  return false
}

/**
 * Leaves all screens, or the page itself. One question stands for all forms with unsaved input, also
 * those that lie under the one in front. Should the page stay after all, its forms work on.
 */
export function requestLeaveAll(leave: () => void): void {
  const unsaved = guards.filter((guard) => decideLeave({ ...guard, userClose: true }) === 'dialog')
  const newest = unsaved.at(-1)
  if (!newest) {
    leave()
    return
  }
  askOnce(newest, () => {
    unsaved.forEach(allowLeave)
    leave()
  })
}
