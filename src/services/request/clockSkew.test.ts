import { beforeEach, expect, it } from 'vitest'
import { clockSkewAlert, noteServerDate, resetClockSkew, serviceNowMs } from './clockSkew'

const HOUR = 3_600_000
const SERVICE_MS = Date.parse('2024-05-01T12:00:00Z')

/** An answer stamped at noon arrives on a device whose clock is `skewMs` ahead. */
const noteSkew = (skewMs: number) =>
  noteServerDate(
    'Wed, 01 May 2024 12:00:00 GMT',
    SERVICE_MS + skewMs - 50,
    SERVICE_MS + skewMs + 50,
  )

beforeEach(resetClockSkew)

it.each([
  [HOUR - 1, null, 0],
  [HOUR, { hours: 1, ahead: true }, HOUR],
  [1.5 * HOUR, { hours: 2, ahead: true }, 1.5 * HOUR],
  [-2 * HOUR, { hours: 2, ahead: false }, 0],
])('with a clock %i ms ahead warns %j and corrects by %i ms', (skewMs, alert, correction) => {
  noteSkew(skewMs)
  expect(clockSkewAlert.get()).toEqual(alert)
  expect(serviceNowMs(SERVICE_MS)).toBe(SERVICE_MS - correction)
})

it('keeps what it knows when an answer has no readable date, and tells only of real changes', () => {
  let told = 0
  const stop = clockSkewAlert.subscribe(() => told++)
  noteSkew(3 * HOUR)
  noteSkew(3 * HOUR + 1000)
  noteServerDate(null, 0, 0)
  noteServerDate('soon', 0, 0)
  expect(clockSkewAlert.get()).toEqual({ hours: 3, ahead: true })
  expect(told).toBe(1)
  resetClockSkew()
  expect(told).toBe(2)
  stop()
})

it('takes no long sleep in the middle of a call for a wrong clock', () => {
  noteServerDate('Wed, 01 May 2024 12:00:00 GMT', SERVICE_MS - 50, SERVICE_MS + 3 * HOUR)
  expect(clockSkewAlert.get()).toBeNull()
  expect(serviceNowMs(SERVICE_MS)).toBe(SERVICE_MS)
})
