import { expect, jest, test } from '@jest/globals'
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native'
import { AccessibilityInfo } from 'react-native'
import { InviteCodeCells } from '@/features/spaces/join/InviteCodeCells'
import { PanelBody } from '@/features/transactions/form/BottomPanel'
import { AppText } from '@/ui'
import { SlideIn } from '@/ui/layers/motion'
import { Numpad } from '@/ui/numpad/Numpad'
import { finger, typeOnKeypad } from './fingers'
import { around, styleOf } from './room'

// What phones make of touches.

jest.mock('react-native-safe-area-context', () => ({
  useSafeAreaInsets: () => ({ top: 0, bottom: 0, left: 0, right: 0 }),
}))

const CONTENT = 'Content'
const nothing = () => {}

test('thumbs that overlap type every digit, and one that scrolls types none', async () => {
  let typed = ''
  const type = (text: string) => {
    typed = text
  }
  await render(<Numpad value="" maxFraction={2} replaceOnFirstKey={false} onChange={type} />)
  await finger('touchStart', '1')
  await finger('touchStart', '2')
  await finger('touchEnd', '1')
  await finger('touchStart', '3')
  await finger('touchEnd', '2')
  await finger('touchEnd', '3')
  expect(typed).toBe('123')

  await finger('touchStart', '4')
  await finger('touchCancel', '4')
  await typeOnKeypad('sep', '5')
  expect(typed).toBe('123.5')

  // A screen reader has no place on the keypad, but is led to it.
  const [[start] = []] = jest.mocked(AccessibilityInfo.sendAccessibilityEvent).mock.calls
  expect(start).toHaveProperty('props.testID', 'numpad-1')
  await fireEvent(screen.getByTestId('numpad-6'), 'click')
  expect(typed).toBe('123.56')
})

test('a finger that leaves the keypad types nothing, nor one that lands beside it', async () => {
  const type = jest.fn()
  await render(<Numpad value="" maxFraction={2} replaceOnFirstKey={false} onChange={type} />)
  await finger('touchStart', '7')
  await finger('touchMove', '7', '8')
  await finger('touchMove', '7', 'beside')
  await finger('touchEnd', '7')
  expect(type).not.toHaveBeenCalled()

  // On Android, a thumb on "Done" is told to the keypad while the other is still there.
  await finger('touchStart', '9')
  await finger('touchStart', 'beside')
  await finger('touchEnd', '9')
  await finger('touchEnd', 'beside')
  expect(type.mock.calls).toEqual([['9']])
})

/** Lets sheets move, as they do unless the system asks for less motion. */
function allowMotion() {
  const calls: unknown[][] = jest.mocked(AccessibilityInfo.addEventListener).mock.calls
  for (const [event, tell] of calls) {
    if (event === 'reduceMotionChanged' && tell instanceof Function) tell(false)
  }
}

test('React Native knows where a panel is while it slides in', async () => {
  allowMotion()
  await render(
    <SlideIn style={null}>
      <AppText testID="content">{CONTENT}</AppText>
    </SlideIn>,
  )
  const places = () => around(screen.getByTestId('content')).map((view) => styleOf(view).transform)
  expect(places()).not.toContainEqual([{ translateY: 0 }])
  await waitFor(() => expect(places()).toContainEqual([{ translateY: 0 }]), { timeout: 10_000 })
})

/**
 * Whether the system gets a view for it. Where that changes, all that it holds is built anew, and a
 * field loses the keyboard.
 */
const isNative = (element: ReturnType<typeof screen.getByTestId>) =>
  element.props.collapsable === false ||
  ['none', 'box-only'].includes(String(styleOf(element).pointerEvents))

test('a panel that begins to take touches leaves the keyboard to its field', async () => {
  await render(
    <PanelBody>
      <AppText testID="content">{CONTENT}</AppText>
    </PanelBody>,
  )
  const views = () => around(screen.getByTestId('content'))
  const closed = () => views().some((view) => styleOf(view).pointerEvents === 'none')
  expect(closed()).toBe(true)
  const before = views().map(isNative)
  await waitFor(() => expect(closed()).toBe(false))
  expect(views().map(isNative)).toEqual(before)
})

test('the field for an invite code takes touches, though nobody sees it', async () => {
  await render(
    <InviteCodeCells
      testID="code"
      label="Code"
      value=""
      onChangeText={nothing}
      onSubmitEditing={nothing}
    />,
  )
  // What is fainter an iPhone passes over.
  expect(styleOf(screen.getByTestId('code')).opacity).toBeGreaterThan(0.01)
})
