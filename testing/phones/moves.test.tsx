import { expect, jest, test } from '@jest/globals'
import { act, userEvent } from '@testing-library/react-native'
import { router } from 'expo-router'
import { Stack } from 'expo-router/stack'
import { renderRouter, screen } from 'expo-router/testing-library'
import { openNewTransaction } from '@/shell/navigation/transactions'
import { RootStackFrame } from '@/shell/start/RootFrame'
import { AppText, Button } from '@/ui'

const user = userEvent.setup()
const ADD = 'Add'

test('a double tap opens one screen, which opens again once the system’s Back has closed it', async () => {
  jest.spyOn(jest, 'useFakeTimers').mockReturnValue(jest)
  const app = renderRouter({
    _layout: () => (
      <RootStackFrame wide={false} windowWidth={390} scheme="light">
        {() => <Stack />}
      </RootStackFrame>
    ),
    index: () => (
      <Button testID="add" onPress={openNewTransaction}>
        {ADD}
      </Button>
    ),
    'transaction/new': () => <AppText testID="form">{ADD}</AppText>,
  })
  await app
  const add = screen.getByTestId('add')
  // A double tap is over quickly, however busy the machine is.
  const clock = jest.spyOn(performance, 'now').mockReturnValue(performance.now())
  await user.press(add)
  await user.press(add)
  clock.mockRestore()
  await screen.findByTestId('form')
  await act(() => router.back())
  expect(app.getPathname()).toBe('/')

  await user.press(add)
  expect(app.getPathname()).toBe('/transaction/new')
})
