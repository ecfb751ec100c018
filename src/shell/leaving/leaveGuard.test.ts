import { expect, test, vi } from 'vitest'
import {
  allowLeave,
  askOnce,
  decideLeave,
  type LeaveAnswers,
  type LeaveGuard,
  markUnsavedForm,
  registerGuard,
  requestLeave,
  requestLeaveAll,
  staysWith,
  unsavedFormCount,
} from './leaveGuard'

/** A mounted form whose questions the test answers. */
function mountForm(state: Partial<LeaveGuard> = {}) {
  const questions: LeaveAnswers[] = []
  const dismissed = vi.fn()
  const guard: LeaveGuard = {
    id: `form-${Math.random()}`,
    dirty: true,
    bypass: false,
    asking: undefined,
    leaving: false,
    disposed: false,
    focused: () => true,
    ask(answers) {
      questions.push(answers)
      return dismissed
    },
    dismiss: undefined,
    ...state,
  }
  return { guard, questions, dismissed, unmount: registerGuard(guard) }
}

test.for([
  [{ dirty: false, bypass: false, userClose: true }, 'pass'],
  [{ dirty: true, bypass: true, userClose: true }, 'pass'],
  [{ dirty: true, bypass: false, userClose: true }, 'dialog'],
  [{ dirty: true, bypass: false, userClose: false }, 'pass'],
  [{ dirty: true, bypass: false, userClose: false, actionType: 'POP' }, 'dialog'],
  [{ dirty: true, bypass: false, userClose: false, actionType: 'REPLACE' }, 'pass'],
] as const)('%j: %s', ([leave, decision]) => {
  expect(decideLeave(leave)).toBe(decision)
})

test('without a form, or with a clean one, the screen closes at once and only once', () => {
  const close = vi.fn()
  expect(requestLeave(close)).toBe(true)
  const { unmount } = mountForm({ dirty: false })
  expect(requestLeave(close)).toBe(true)
  expect(requestLeave(close)).toBe(true)
  expect(close).toHaveBeenCalledTimes(2)
  unmount()
})

test('a changed form asks once; Stay keeps it and it asks again, Discard closes it', () => {
  const { questions, unmount } = mountForm()
  const close = vi.fn()
  expect(requestLeave(close)).toBe(false)
  expect(requestLeave(close)).toBe(false)
  expect(questions).toHaveLength(1)
  questions[0]?.onStay()
  expect(close).not.toHaveBeenCalled()

  expect(requestLeave(close)).toBe(false)
  questions[1]?.onDiscard()
  questions[1]?.onDiscard()
  expect(close).toHaveBeenCalledTimes(1)
  unmount()
})

test.for(['onStay', 'onDiscard'] as const)(
  'a save in waiting hears the answer: %s',
  async (answer) => {
    const { guard, questions, unmount } = mountForm()
    requestLeave(() => {})
    const stays = staysWith(guard)
    questions[0]?.[answer]()
    expect(await stays).toBe(answer === 'onStay')
    unmount()
  },
)

test('saving or unmounting takes the question away, and its late answer moves nothing', () => {
  const saved = mountForm()
  markUnsavedForm(saved.guard.id, true)
  const goBack = vi.fn()
  askOnce(saved.guard, goBack)
  allowLeave(saved.guard)
  expect(saved.dismissed).toHaveBeenCalledOnce()
  expect(unsavedFormCount()).toBe(0)
  expect(requestLeave(goBack)).toBe(true)
  saved.unmount()

  const removed = mountForm()
  askOnce(removed.guard, goBack)
  removed.unmount()
  removed.questions[0]?.onDiscard()
  expect(removed.dismissed).toHaveBeenCalledOnce()
  expect(goBack).toHaveBeenCalledOnce()
})

test('the newest form in front decides', () => {
  const under = mountForm({ focused: () => false })
  const front = mountForm()
  const late = mountForm({ focused: () => false })
  requestLeave(() => {})
  expect([under, front, late].map(({ questions }) => questions.length)).toEqual([0, 1, 0])
  for (const { unmount } of [under, front, late]) unmount()
})

test('leaving all screens asks once for all forms; a page that stays works on', () => {
  const lowest = mountForm({ focused: () => false })
  const under = mountForm({ focused: () => false })
  const front = mountForm({ dirty: false })
  const reload = vi.fn()
  requestLeaveAll(reload)
  under.questions[0]?.onStay()
  expect(reload).not.toHaveBeenCalled()

  requestLeaveAll(reload)
  under.questions[1]?.onDiscard()
  expect(reload).toHaveBeenCalledOnce()
  expect(lowest.questions).toEqual([])
  expect([lowest, under, front].map(({ guard }) => guard.bypass)).toEqual([true, true, false])

  const close = vi.fn()
  requestLeave(close)
  expect(close).toHaveBeenCalledOnce()
  for (const { unmount } of [lowest, under, front]) unmount()
})
