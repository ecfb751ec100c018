import { expect, jest, test } from '@jest/globals'
import { act, fireEvent, render, screen, userEvent, waitFor } from '@testing-library/react-native'
import { createRef } from 'react'
import { AccessibilityInfo, View } from 'react-native'
import { InviteCodeCells } from '@/features/spaces/join/InviteCodeCells'
import { PanelBody } from '@/features/transactions/form/BottomPanel'
import { DOUBLE_TAP_MS } from '@/platform/deadlines'
import { AppText } from '@/ui'
import { Press } from '@/ui/layer'
import { SlideIn } from '@/ui/layers/motion'
import { Numpad } from '@/ui/numpad/Numpad'
import { BESIDE, finger, layOutKeypad, typeOnKeypad } from './fingers'
import { around, styleOf } from './room'

// What phones make of touches.

jest.mock('react-native-safe-area-context', () => ({
  useSafeAreaInsets: () => ({ top: 0, bottom: 0, left: 0, right: 0 }),
}))

const CONTENT = 'Content'
const nothing = () => {}

const KEYPAD = {
  value: '',
  maxFraction: 2,
  replaceOnFirstKey: false,
  done: createRef<View>(),
  onDone: nothing,
}

/** Changes one of the system's settings. */
function set(setting: 'reduceMotion' | 'screenReader', on: boolean) {
  const calls: unknown[][] = jest.mocked(AccessibilityInfo.addEventListener).mock.calls
  for (const [event, tell] of calls) {
    if (event === `${setting}Changed` && tell instanceof Function) tell(on)
  }
}

test('thumbs that overlap type every digit, and one that scrolls types none', async () => {
  let typed = ''
  const type = (text: string) => {
    typed = text
  }
  await render(<Numpad {...KEYPAD} onChange={type} />)
  await layOutKeypad()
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

  // What helps people beside a screen reader may press a key without a touch.
  await fireEvent(screen.getByTestId('numpad-6'), 'click')
  expect(typed).toBe('123.56')
})

test('a screen reader is led to the keypad, and finds the keys under a finger', async () => {
  const type = jest.fn()
  const { calls } = jest.mocked(AccessibilityInfo.sendAccessibilityEvent).mock
  calls.length = 0
  set('screenReader', true)
  await render(<Numpad {...KEYPAD} onChange={type} />)
  // React Native passes the word on before the keypad itself, which nobody would find yet.
  expect(calls).toEqual([])
  await waitFor(() => expect(calls.at(-1)?.[0]).toHaveProperty('props.testID', 'numpad-1'))
  expect(screen.getByTestId('numpad').props.pointerEvents).toBeUndefined()
  await userEvent.press(screen.getByTestId('numpad-6'))
  expect(type.mock.calls).toEqual([['6']])

  // Phones tell once where the keypad lies.
  await layOutKeypad()
  await act(() => set('screenReader', false))
  await typeOnKeypad('7')
  expect(type.mock.calls).toEqual([['6'], ['67']])
})

test('a screen reader is led to nothing that has gone meanwhile', async () => {
  const { calls } = jest.mocked(AccessibilityInfo.sendAccessibilityEvent).mock
  calls.length = 0
  jest.useFakeTimers()
  const { unmount } = await render(<Numpad {...KEYPAD} onChange={nothing} />)
  await unmount()
  jest.runAllTimers()
  jest.useRealTimers()
  expect(calls).toEqual([])
})

test('a finger that leaves the keypad types nothing, nor one that lands beside it', async () => {
  const type = jest.fn()
  await render(<Numpad {...KEYPAD} onChange={type} />)
  await layOutKeypad()
  await finger('touchStart', '7')
  await finger('touchMove', '7', '8')
  await finger('touchMove', '7', 'beside')
  await finger('touchEnd', '7')
  expect(type).not.toHaveBeenCalled()

  // On Android, a thumb beside the keypad is told to it while the other is still there.
  await finger('touchStart', '9')
  await finger('touchStart', 'beside')
  await finger('touchEnd', '9')
  await finger('touchEnd', 'beside')
  expect(type.mock.calls).toEqual([['9']])
})

test.each(['beside', '9'] as const)(
  'a thumb on "Done" is heard after the last digit, whichever lifts first',
  async (first) => {
    const heard = jest.fn()
    const done = createRef<View>()
    await render(
      <View>
        <Numpad {...KEYPAD} onChange={heard} done={done} onDone={() => heard('done')} />
        <View ref={done} />
      </View>,
    )
    Object.assign(done.current ?? {}, { getBoundingClientRect: () => BESIDE })
    await layOutKeypad()
    await finger('touchStart', '9')
    await finger('touchStart', 'beside')
    await finger('touchEnd', first)
    await finger('touchEnd', first === '9' ? 'beside' : '9')
    expect(heard.mock.calls).toEqual([['9'], ['done']])
  },
)

test('React Native knows where a panel is while it slides in', async () => {
  set('reduceMotion', false)
  await render(
    <SlideIn style={null}>
      <AppText testID="content">{CONTENT}</AppText>
    </SlideIn>,
  )
  const places = () => around(screen.getByTestId('content')).map((view) => styleOf(view).transform)
  expect(places()).not.toContainEqual([{ translateY: 0 }])
  await waitFor(() => expect(places()).toContainEqual([{ translateY: 0 }]))
})

/**
 * Whether the system gets a view for it. Where that changes, all that it holds is built anew, and a
 * field loses the keyboard.
 */
const isNative = (element: ReturnType<typeof screen.getByTestId>) =>
  element.props.collapsable === false ||
  ['none', 'box-only'].includes(String(styleOf(element).pointerEvents))

test('a panel that begins to take touches leaves the keyboard to its field', async () => {
  jest.useFakeTimers()
  await render(
    <PanelBody>
      <AppText testID="content">{CONTENT}</AppText>
    </PanelBody>,
  )
  const views = () => around(screen.getByTestId('content'))
  const closed = () => views().some((view) => styleOf(view).pointerEvents === 'none')
  expect(closed()).toBe(true)
  const before = views().map(isNative)
  await act(() => jest.advanceTimersByTime(DOUBLE_TAP_MS))
  jest.useRealTimers()
  expect(closed()).toBe(false)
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

test('a double tap presses nothing that has only come under the finger since', async () => {
  const element = (left: number, right: number) => ({
    measure: nothing,
    getBoundingClientRect: () => ({ left, right, top: 0, bottom: 50 }),
  })
  const elements = {
    key: element(0, 100),
    neighbour: element(100, 200),
    question: element(0, 200),
  }
  let heard: string[] = []
  const tap = async (name: keyof typeof elements, pageX: number, timestamp: number) => {
    const event = {
      persist: nothing,
      currentTarget: elements[name],
      nativeEvent: { changedTouches: [{ pageX, pageY: 25, timestamp }] },
    }
    await fireEvent(screen.getByTestId(name), 'responderGrant', event)
    await fireEvent(screen.getByTestId(name), 'responderRelease', event)
  }
  await render(
    <View>
      {Object.keys(elements).map((name) => (
        <Press key={name} testID={name} onPress={() => heard.push(name)} />
      ))}
    </View>,
  )
  await tap('key', 95, 0)
  await tap('key', 95, 100)
  await tap('neighbour', 105, 200)
  expect(heard).toEqual(['key', 'key', 'neighbour'])

  heard = []
  await tap('key', 95, 1000)
  await tap('question', 98, 1300)
  await tap('question', 98, 1600)
  expect(heard).toEqual(['key'])
  await tap('question', 98, 2100)
  expect(heard).toEqual(['key', 'question'])
})
