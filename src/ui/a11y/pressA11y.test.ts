import type { AccessibilityActionEvent } from 'react-native'
import { expect, test, vi } from 'vitest'
import { pressA11y } from './pressA11y'

const press = () => {}

test('without a handler there is neither role nor state', () => {
  expect(pressA11y(undefined, 'radio', { checked: true, label: 'Euro' })).toEqual({})
})

test.each([
  ['radio', { checked: false }, { checked: false }, { 'aria-checked': false }],
  ['button', { pressed: true }, { selected: true }, { 'aria-pressed': true }],
  ['tab', { pressed: true, selected: false }, { selected: false }, { 'aria-selected': false }],
  ['button', { disabled: true }, { disabled: true }, { 'aria-disabled': true }],
  ['button', { disabled: false }, {}, {}],
] as const)('%s with %j tells the phone %j', (role, options, accessibilityState, aria) => {
  expect(pressA11y(press, role, options)).toMatchObject({ role, accessibilityState, ...aria })
  expect(pressA11y(press, role, options).accessibilityState).toEqual(accessibilityState)
})

test('an empty label is set, an empty hint is not', () => {
  const a11y = pressA11y(press, 'button', { label: '', hint: '' })
  expect(a11y['aria-label']).toBe('')
  expect(a11y).not.toHaveProperty('accessibilityHint')
})

test('roles other than a button answer the reader themselves', () => {
  const onPress = vi.fn()
  const { onAccessibilityAction } = pressA11y(onPress, 'switch', { checked: true })
  const act = (actionName: string) =>
    onAccessibilityAction?.({ nativeEvent: { actionName } } as AccessibilityActionEvent)
  act('magicTap')
  expect(onPress).not.toHaveBeenCalled()
  act('activate')
  expect(onPress).toHaveBeenCalledExactlyOnceWith()
  expect(pressA11y(press)).not.toHaveProperty('onAccessibilityAction')
})
