import { afterEach, expect, jest, test } from '@jest/globals'
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react-native'
import { createRef } from 'react'
import { AppState, DeviceEventEmitter, Platform, ScrollView, TextInput, View } from 'react-native'
import { BudgetCategoryRow } from '@/features/budget/EnvelopeRows'
import { ActionsBelow } from '@/features/spaces/ActionsBelow'
import { EMPTY_FILTER } from '@/features/transactions/list/filter'
import { TxFilterBar } from '@/features/transactions/list/TxFilterBar'
import { AppText, ListRow } from '@/ui'
import { scrollIntoSight } from '@/ui/layer/scrollIntoSight'
import { useModalKeyboard } from '@/ui/layers/modalKeyboard'
import { DayHeading } from '@/ui/lists/DayList'
import { LongTabScroll } from '@/ui/page/LongTabScroll'
import { TabScroll } from '@/ui/page/scroll'
import { around, roomAt, styleOf } from './room'

// What the keyboard would lie over.

const SAFE_BOTTOM = 34
jest.mock('react-native-safe-area-context', () => ({
  useSafeAreaInsets: () => ({ top: 0, bottom: SAFE_BOTTOM, left: 0, right: 0 }),
}))

const onAndroid = Platform.OS === 'android' ? test : test.skip

/** How far the keyboard reaches above the safe area. An iPhone counts that in. */
const REACH = 300
const KEYBOARD = {
  screenX: 0,
  screenY: 1000,
  width: 750,
  height: Platform.OS === 'ios' ? REACH + SAFE_BOTTOM : REACH,
}

const showKeyboard = () =>
  act(() => {
    DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates: KEYBOARD })
  })
afterEach(() =>
  act(() => {
    DeviceEventEmitter.emit('keyboardDidHide')
  }),
)

const LAST = 'Last'
const CONTENT = <AppText testID="last">{LAST}</AppText>
const SUM = '200.00'
const AMOUNT = <AppText>{SUM}</AppText>
const nothing = () => {}

/** What is left free below an element; iPhones see to it in a scroll view that is told so. */
function roomBelow(testID: string): number {
  const element = screen.getByTestId(testID)
  const told = around(element).some(({ props }) => props.automaticallyAdjustKeyboardInsets)
  return Platform.OS === 'ios' && told ? REACH : roomAt('Bottom', element)
}

test.each([
  ['the buttons below a form', () => <ActionsBelow actions={CONTENT}>{null}</ActionsBelow>],
  ['the end of a tab', () => <TabScroll>{CONTENT}</TabScroll>],
  ['the end of a long list', () => <LongTabScroll sections={[]} ListHeaderComponent={CONTENT} />],
])('the keyboard leaves %s in reach', async (_what, Screen) => {
  await render(<Screen />)
  await showKeyboard()
  expect(roomBelow('last')).toBeGreaterThanOrEqual(REACH)
})

test.each([
  ['a field under the keyboard', 1100, 48, [[{ y: 1084 }]]],
  ['a field above it', 500, 48, []],
  ['the end of a long list', 1100, 2000, [[{ y: 2200 }]]],
])('%s comes into sight once a form finds it wrong', async (_what, top, height, scrolled) => {
  const scroll = createRef<ScrollView>()
  const field = createRef<View>()
  await render(
    <ScrollView ref={scroll}>
      <View ref={field} />
    </ScrollView>,
  )
  await showKeyboard()
  if (!scroll.current || !field.current) throw new Error('not drawn')
  jest.spyOn(scroll.current, 'getNativeScrollRef').mockReturnValue(field.current)
  jest
    .spyOn(field.current, 'measureLayout')
    .mockImplementation((_f, tell) => tell(0, top, 300, height))
  jest
    .spyOn(field.current, 'measureInWindow')
    .mockImplementationOnce((tellFrame) => tellFrame(0, 100, 750, 1200))
    .mockImplementationOnce((tellField) => tellField(0, top, 750, height))
  const scrollTo = jest.spyOn(scroll.current, 'scrollTo').mockClear()
  scrollIntoSight(field.current, scroll.current)
  expect(scrollTo.mock.calls).toEqual(scrolled)
})

test.each([
  ['an entry', <ListRow key="" title={LAST} right={AMOUNT} />],
  ['a day', <DayHeading key="" date={LAST} total={AMOUNT} />],
  [
    'a category',
    <BudgetCategoryRow
      key=""
      testID="row"
      name={LAST}
      icon=""
      envelope={{ planned: 20000, spent: 100, remaining: 19900 }}
      currency="USD"
      onPress={nothing}
    />,
  ],
])('in large text the amount of %s leaves room for the name', async (_what, row) => {
  await render(row)
  const amounts = around(screen.getByText(SUM))
  const both = around(screen.getByText(LAST)).find((view) => amounts.includes(view))
  if (!both) throw new Error('not drawn together')
  const { flexDirection, flexWrap } = styleOf(both)
  expect(flexDirection !== 'row' || flexWrap === 'wrap').toBe(true)
})

test('what a search finds has the room above the keyboard', async () => {
  const list = ScrollView.prototype
  jest.spyOn(list, 'getScrollResponder').mockReturnThis()
  jest.spyOn(list, 'getNativeScrollRef').mockReturnThis()
  jest
    .spyOn(View.prototype, 'measureLayout')
    .mockImplementation((_f, tell) => tell(0, 450, 300, 48))
  const scrollTo = jest.spyOn(list, 'scrollTo').mockClear()
  await render(
    <LongTabScroll
      sections={[]}
      ListHeaderComponent={<TxFilterBar filter={EMPTY_FILTER} found={null} onChange={nothing} />}
    />,
  )
  await showKeyboard()
  expect(scrollTo).not.toHaveBeenCalled()
  const field = screen.getByTestId('tx-search')
  // A finger may touch the box anywhere in its height.
  expect(styleOf(field).alignSelf).toBe('stretch')
  await fireEvent(field, 'focus')
  expect(scrollTo).toHaveBeenCalledWith({ y: 434 })
})

onAndroid('a field in a modal gets the keyboard once the window can have it', async () => {
  const [before, field] = [createRef<View>(), createRef<View>()]
  await render(
    <>
      <View ref={before} />
      <View ref={field} />
    </>,
  )
  if (!before.current || !field.current) throw new Error('not drawn')
  const inUse = jest.spyOn(TextInput.State, 'currentlyFocusedInput')
  inUse.mockReturnValue(before.current)
  await renderHook(() => useModalKeyboard(true))
  inUse.mockReturnValue(field.current)
  const focus = jest.spyOn(field.current, 'focus').mockClear()
  const [event, tell] = jest.mocked(AppState.addEventListener).mock.lastCall ?? []
  expect(event).toBe('blur')
  tell?.('active')
  expect(focus).toHaveBeenCalledTimes(1)
})
