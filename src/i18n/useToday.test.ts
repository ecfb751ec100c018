import { createElement } from 'react'
import { act, create, type ReactTestRenderer } from 'react-test-renderer'
import { expect, onTestFinished, test, vi } from 'vitest'
import { localDayOf } from './localDays'
import { useToday } from './useToday'

const Day = () => localDayOf(useToday())

test('after a flight to the west today is the day of the new place', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  vi.stubEnv('TZ', 'Europe/Berlin')
  vi.useFakeTimers({ now: new Date('2027-01-01T00:00:01+01:00') })
  onTestFinished(() => {
    vi.useRealTimers()
    vi.unstubAllEnvs()
    vi.unstubAllGlobals()
  })
  let screen: ReactTestRenderer | undefined
  const draw = async () => {
    vi.advanceTimersByTime(60_000)
    if (screen) screen.update(createElement(Day))
    else screen = create(createElement(Day))
  }
  await act(draw)
  expect(screen?.toJSON()).toBe('2027-01-01')

  vi.stubEnv('TZ', 'America/New_York')
  vi.setSystemTime(new Date('2027-01-01T12:00-05:00'))
  await act(draw)
  expect(screen?.toJSON()).toBe('2027-01-01')
})
