import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createDayChangeSource, msUntilNextDay } from './dayChange'
import { dayBeginMs, localDayOf } from './localDays'

beforeEach(() => {
  vi.useFakeTimers()
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

/** A source on the fake clock, with a hand on its wake events. */
function watchedSource() {
  const wakes = new Set<() => void>()
  const source = createDayChangeSource({
    now: () => new Date(),
    dayKey: dayBeginMs,
    msUntilNextDay,
    setTimer: (callback, ms) => setTimeout(callback, ms),
    clearTimer: (timer) => clearTimeout(timer),
    subscribeWake(callback) {
      wakes.add(callback)
      return () => wakes.delete(callback)
    },
  })
  return { source, wakes, wake: () => wakes.forEach((callback) => void callback()) }
}

it('tells of midnight once, a second after it, with one timer at any time', () => {
  vi.setSystemTime(new Date(2024, 4, 17, 23, 59, 30))
  const { source, wake, wakes } = watchedSource()
  const listener = vi.fn()
  const leave = source.subscribe(listener)
  wake()
  expect(vi.getTimerCount()).toBe(1)

  vi.advanceTimersByTime(30_999)
  expect(listener).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(listener.mock.calls).toEqual([[new Date(2024, 4, 18, 0, 0, 1)]])

  leave()
  leave()
  expect([vi.getTimerCount(), wakes.size]).toEqual([0, 0])
})

it('notices on return to the foreground that the day is another one, also an earlier one', () => {
  vi.setSystemTime(new Date(2024, 4, 17, 12))
  const { source, wake } = watchedSource()
  const listener = vi.fn()
  source.subscribe(listener)
  vi.setSystemTime(new Date(2024, 4, 16, 8))
  wake()
  wake()
  expect(listener).toHaveBeenCalledTimes(1)
})

it('notices within a minute that the day went by while all timers slept', () => {
  vi.setSystemTime(new Date(2024, 4, 17, 22))
  const { source } = watchedSource()
  const listener = vi.fn()
  source.subscribe(listener)
  vi.setSystemTime(new Date(2024, 4, 18, 8))
  vi.advanceTimersByTime(60_000)
  expect(listener).toHaveBeenCalledExactlyOnceWith(new Date(2024, 4, 18, 8, 1))
})

it.each([
  ['Europe/Berlin', new Date(Date.UTC(2024, 2, 30, 23)), '2024-03-31', 23],
  ['Europe/Berlin', new Date(Date.UTC(2024, 9, 26, 22)), '2024-10-27', 25],
  ['America/New_York', new Date(Date.UTC(2024, 4, 17, 4)), '2024-05-17', 24],
  ['Asia/Tokyo', new Date(Date.UTC(2024, 4, 16, 15)), '2024-05-17', 24],
])('counts the hours of a local day in %s from %s', (timeZone, midnight, day, hours) => {
  vi.stubEnv('TZ', timeZone)
  expect(localDayOf(midnight)).toBe(day)
  expect(msUntilNextDay(midnight)).toBe(hours * 3_600_000)
})
