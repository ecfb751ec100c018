import { expect, jest, test } from '@jest/globals'
import { act, userEvent } from '@testing-library/react-native'
import { router } from 'expo-router'
import { Stack } from 'expo-router/stack'
import { renderRouter, screen } from 'expo-router/testing-library'
import { useState } from 'react'
import { AppText, Button, Sheet } from '@/ui'
import { ConfirmHost } from '@/ui/layers/ConfirmHost'
import { showConfirm } from '@/ui/layers/confirmStore'
import { LayerSlot } from '@/ui/layers/layerTurn'

// Sheets and questions follow one another. An iPhone shows one at a time, and takes a moment to let
// it go.

// Each layer that goes has to be heard: the wait for one that can't be is longer than the test's.
jest.mock('@/platform/deadlines', () => ({
  ...jest.requireActual<object>('@/platform/deadlines'),
  UNHEARD_LAYER_MS: 60_000,
}))

const user = userEvent.setup()
const OPEN = 'Open'

const press = async (testID: string) => user.press(await screen.findByTestId(testID))

const ask = (testID: string) =>
  act(() => {
    showConfirm({ testID, title: 'Sure?', buttons: [{ text: 'OK', tone: 'primary' }] })
  })

const Layout = () => (
  <>
    <ConfirmHost />
    <Stack />
  </>
)

function Sheets() {
  const [open, setOpen] = useState(false)
  return (
    <>
      <Button testID="open" onPress={() => setOpen(true)}>
        {OPEN}
      </Button>
      <LayerSlot>{open && <Counter onClose={() => setOpen(false)} />}</LayerSlot>
    </>
  )
}

function Counter({ onClose }: { onClose: () => void }) {
  const [count, setCount] = useState(0)
  const pressed = `Pressed ${count}`
  return (
    <Sheet testID="sheet" title="Count" onClose={onClose}>
      <Button testID="count" onPress={() => setCount(count + 1)}>
        {pressed}
      </Button>
    </Sheet>
  )
}

test('each layer shows, whatever was open before it', async () => {
  jest.spyOn(jest, 'useFakeTimers').mockReturnValue(jest)
  const other = () => <AppText testID="other">{OPEN}</AppText>
  await renderRouter({ _layout: Layout, index: Sheets, other })

  await press('open')
  await press('count')
  await press('sheet-close')
  await ask('after')
  await press('after-button-0')

  // Opened once more it starts anew.
  await press('open')
  await screen.findByTestId('sheet')
  screen.getByText('Pressed 0')
  await press('count')

  // A question that comes meanwhile.
  await ask('meanwhile')
  await press('sheet-close')
  await press('meanwhile-button-0')

  // A sheet on a screen that another one covers.
  await press('open')
  await press('count')
  await act(() => router.push('/other'))
  await screen.findByTestId('other')
  await ask('elsewhere')
  await press('elsewhere-button-0')
  await act(() => router.back())
  await screen.findByTestId('sheet')
  expect(screen.queryByTestId('elsewhere')).toBeNull()
})
