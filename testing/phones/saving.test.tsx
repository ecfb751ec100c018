import { expect, jest, test } from '@jest/globals'
import { act, renderHook } from '@testing-library/react-native'
import { useSaving } from '@/ui/fields/useSaving'

test('a form hears no second "Save" before what the first one closed has gone', async () => {
  const write = jest.fn(async () => {})
  const { result } = await renderHook(() => useSaving(() => {}, 'failed'))
  const { save } = result.current
  // Nothing is drawn in between.
  await act(async () => {
    await save(write)
    await save(write)
  })
  expect(write).toHaveBeenCalledTimes(1)
  await act(() => result.current.save(write))
  expect(write).toHaveBeenCalledTimes(2)
})
