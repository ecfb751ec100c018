import { expect, jest, test } from '@jest/globals'
import { router } from 'expo-router'
import { act, renderRouter, screen } from 'expo-router/testing-library'
import { DeviceEventEmitter, Platform } from 'react-native'
import { SpaceDetails } from '@/features/spaces/SpaceDetails'
import { SpaceScreen } from '@/features/spaces/SpaceScreen'
import { RejectionsScreen } from '@/shell/rejections/RejectionsScreen'
import { roomAt } from './room'

// Screens on top of the tabs, whose data can't be read.
jest.mock('@/data/live/useScopedQuery', () => ({
  useScopedQuery: () => ({ status: 'failed' }),
}))
// The router's helper stops the clock.
jest.spyOn(jest, 'useFakeTimers').mockReturnValue(jest)

test('a screen that can show nothing can be left all the same', async () => {
  await renderRouter({ index: () => null, space: SpaceScreen, rejections: RejectionsScreen })
  for (const [path, way] of [
    ['/space', 'overlay-header-close'],
    ['/rejections', 'rejections-back'],
  ] as const) {
    await act(() => router.push(path))
    await screen.findByTestId(way)
    await act(() => router.back())
  }
})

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
  const keyboard = { screenX: 0, screenY: 500, width: 400, height: 300 }
  await act(() => DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates: keyboard }))
  // An iPhone's scroll view sees to it by itself.
  expect(roomAt('Bottom', content)).toBe(Platform.OS === 'ios' ? 0 : 300)
})
