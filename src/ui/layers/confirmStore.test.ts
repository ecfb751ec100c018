import { beforeEach, describe, expect, test, vi } from 'vitest'
import {
  answerConfirm,
  type ConfirmButton,
  defaultButtonA11yLabel,
  dismissal,
  pendingConfirm,
  showConfirm,
} from './confirmStore'

const question = (title: string, more = {}) => ({ testID: 'q', title, buttons: [], ...more })
const button = (role?: 'cancel'): ConfirmButton => ({ text: 'OK', tone: 'primary', role })

beforeEach(() => answerConfirm())

describe('the pending question', () => {
  test('is gone before its button acts, so that the action can ask the next one', () => {
    const next = question('Next?')
    showConfirm(question('First?'))
    answerConfirm({ text: 'Go on', tone: 'primary', onPress: () => showConfirm(next) })
    expect(pendingConfirm.get()).toBe(next)
  })

  test('is told when a newer one takes its place, and can no longer withdraw that one', () => {
    const onDropped = vi.fn()
    const onPress = vi.fn()
    const withdraw = showConfirm(
      question('Old?', { onDropped, buttons: [{ ...button('cancel'), onPress }] }),
    )
    const newer = question('New?')
    showConfirm(newer)
    withdraw()
    expect(pendingConfirm.get()).toBe(newer)
    expect(onDropped).toHaveBeenCalledOnce()
    expect(onPress).not.toHaveBeenCalled()
  })

  test('can be withdrawn', () => {
    showConfirm(question('Still there?'))()
    expect(pendingConfirm.get()).toBeNull()
  })
})

test('closing the dialog counts as its first cancel button, or as no answer', () => {
  const buttons = [button(), button('cancel'), button('cancel')]
  expect(dismissal(buttons)).toEqual({ kind: 'button', index: 1 })
  expect(dismissal([button()])).toEqual({ kind: 'close' })
  expect(dismissal(buttons, false)).toEqual({ kind: 'none' })
})

test.each([
  [
    ['Stay', 'Discard changes?', "What you entered won't be saved."],
    "Stay. Discard changes? What you entered won't be saved.",
  ],
  [['Cancel ', 'Delete account', undefined], 'Cancel. Delete account'],
  [['Wait…', '', 'Really:'], 'Wait… Really:'],
  [['Cancel'], 'Cancel'],
])('the cancel button reads %j as one text', (parts, label) => {
  expect(defaultButtonA11yLabel(...parts)).toBe(label)
})
