import { expect, jest, test } from '@jest/globals'
import { DateTimePickerAndroid } from '@react-native-community/datetimepicker'
import { act, render, screen, userEvent } from '@testing-library/react-native'
import { Platform } from 'react-native'
import { DateRow } from '@/ui/fields/DateRow'

const onAndroid = Platform.OS === 'android' ? test : test.skip

onAndroid('the date dialog stays as it is while its form redraws', async () => {
  const { open, dismiss } = jest.mocked(DateTimePickerAndroid)
  const told: string[] = []
  const form = (name: string) => (
    <DateRow
      locale="en"
      value={new Date(2026, 1, 3)}
      onChange={(day) => told.push(`${name} ${day.getDate()}`)}
    />
  )
  const { rerender, unmount } = await render(form('first'))
  await userEvent.press(screen.getByRole('button'))
  await rerender(form('second'))
  expect(open).toHaveBeenCalledTimes(1)

  const [dialog] = open.mock.calls[0] ?? []
  const picked = new Date(2026, 1, 5)
  await act(() => dialog?.onValueChange?.({ nativeEvent: { timestamp: 0, utcOffset: 0 } }, picked))
  expect(told).toEqual(['second 5'])

  await userEvent.press(screen.getByRole('button'))
  expect(open).toHaveBeenCalledTimes(2)
  dismiss.mockClear()
  await unmount()
  expect(dismiss).toHaveBeenCalledWith('date')
})
