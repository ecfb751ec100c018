import { expect, jest, test } from '@jest/globals'
import { act, fireEvent } from '@testing-library/react-native'
import { router } from 'expo-router'
import { Stack } from 'expo-router/stack'
import { renderRouter, screen, waitFor } from 'expo-router/testing-library'
import { createRef } from 'react'
import { DeviceEventEmitter, type View } from 'react-native'
import { BottomPanel } from '@/features/transactions/form/BottomPanel'
import { AppText } from '@/ui'
import { useDockPanelTop } from '@/ui/page/dockMetrics'

const next = createRef<View>()
const nothing = () => {}
const TITLE = 'Amount'

function Layout() {
  const raised = String(useDockPanelTop())
  return (
    <>
      <AppText testID="dock-raised">{raised}</AppText>
      <Stack />
    </>
  )
}

test('a screen over the keypad has Back and the status dock to itself', async () => {
  jest.spyOn(jest, 'useFakeTimers').mockReturnValue(jest)
  const close = jest.fn()
  const form = () => (
    <BottomPanel open fixedPlace title={TITLE} next={next} onHeight={nothing} onClose={close}>
      <AppText>{TITLE}</AppText>
    </BottomPanel>
  )
  const other = () => <AppText testID="other">{TITLE}</AppText>
  await renderRouter({ _layout: Layout, index: form, other })
  const dock = () => Number(screen.getByTestId('dock-raised').props.children)
  const layout = { x: 0, y: 0, width: 300, height: 400 }
  const { parent: panel } = await screen.findByTestId('bottom-panel')
  if (panel) await fireEvent(panel, 'layout', { nativeEvent: { layout } })
  expect(dock()).toBe(400)

  await act(() => router.push('/other'))
  await screen.findByTestId('other')
  await waitFor(() => expect(dock()).toBe(0))
  await act(() => DeviceEventEmitter.emit('hardwareBackPress'))
  expect(close).not.toHaveBeenCalled()
})
