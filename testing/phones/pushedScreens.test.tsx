import { expect, jest, test } from '@jest/globals'
import { router } from 'expo-router'
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library'
import { createRef } from 'react'
import { DeviceEventEmitter, Platform, ScrollView, TextInput } from 'react-native'
import { CategoryListScreen } from '@/features/categories/CategoryListScreen'
import { SpaceDetails } from '@/features/spaces/SpaceDetails'
import { SpaceScreen } from '@/features/spaces/SpaceScreen'
import { RejectionsScreen } from '@/shell/rejections/RejectionsScreen'
import { Sheet } from '@/ui'
import { roomAt } from './room'

// Screens on top of the tabs, whose data can't be read.
jest.mock('@/data/live/useScopedQuery', () => ({
  useScopedQuery: () => ({ status: 'failed' }),
}))
// The router's helper stops the clock.
jest.spyOn(jest, 'useFakeTimers').mockReturnValue(jest)

test('a screen that can show nothing can be left all the same', async () => {
  await renderRouter({
    index: () => null,
    space: SpaceScreen,
    category: CategoryListScreen,
    rejections: RejectionsScreen,
  })
  for (const [path, way] of [
    ['/space', 'overlay-header-back'],
    ['/category', 'categories-back'],
    ['/rejections', 'rejections-back'],
  ] as const) {
    await act(() => router.push(path))
    await screen.findByTestId(way)
    await act(() => router.back())
  }
})

const showKeyboard = () => {
  const endCoordinates = { screenX: 0, screenY: 500, width: 400, height: 300 }
  return act(() => DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates }))
}

const space = {
  id: 'space',
  userId: 'owner',
  ownerUserId: 'owner',
  name: 'Home',
  currency: 'EUR',
  createdAt: new Date(0),
  updatedAt: new Date(0),
  deletedAt: null,
}

test('the keyboard leaves the fields at the end of a shared budget in reach', async () => {
  await renderRouter({ index: () => <SpaceDetails space={space} members={[]} /> })
  const content = await screen.findByTestId('space-member')
  await showKeyboard()
  // An iPhone's scroll view sees to it by itself.
  expect(roomAt('Bottom', content)).toBe(Platform.OS === 'ios' ? 0 : 300)
})

test('a sheet that the keyboard has shortened keeps the field in sight', async () => {
  const field = createRef<TextInput>()
  const sheet = () => (
    <Sheet testID="sheet" title="Check" onClose={() => {}}>
      <TextInput ref={field} />
    </Sheet>
  )
  await renderRouter({ index: sheet })
  const body = await screen.findByTestId('sheet-scroll')
  if (!field.current) throw new Error('not drawn')
  jest.spyOn(TextInput.State, 'currentlyFocusedInput').mockReturnValue(field.current)
  jest.spyOn(field.current, 'measureLayout').mockImplementation((_v, tell) => tell(0, 400, 300, 48))
  const scrollTo = jest.spyOn(ScrollView.prototype, 'scrollTo').mockClear()
  await showKeyboard()
  await fireEvent(body, 'layout', { nativeEvent: { layout: { height: 200 } } })
  expect(scrollTo).toHaveBeenCalledWith({ y: 264, animated: true })
})
