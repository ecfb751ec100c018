import { afterEach, expect, test, vi } from 'vitest'
import { createAnnouncer, REARM_MS } from './useRejectionAnnouncement'

afterEach(() => {
  vi.useRealTimers()
})

test('only new refusals are announced, each time as a change of the text', () => {
  vi.useFakeTimers()
  const announced = vi.fn()
  const take = createAnnouncer(announced)
  take('a|b')
  expect(announced).toHaveBeenLastCalledWith(false)
  take('a|b|c')
  expect(announced).toHaveBeenLastCalledWith(true)

  take('b|c|d')
  expect(announced).toHaveBeenLastCalledWith(false)
  vi.advanceTimersByTime(REARM_MS)
  expect(announced).toHaveBeenLastCalledWith(true)

  take('b|c')
  expect(announced).toHaveBeenLastCalledWith(false)

  const later = vi.fn()
  createAnnouncer(later)('b|c')
  expect(later).not.toHaveBeenCalled()
})
