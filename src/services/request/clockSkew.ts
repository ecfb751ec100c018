import { createStore } from '@/platform/store'

const HOUR_MS = 3_600_000

/** From this difference on, the user is told that the device's clock is wrong. */
const CLOCK_SKEW_ALERT_MS = HOUR_MS

/** A call that took longer was slept through by the device, and no longer tells when it was answered. */
const LONGEST_EXCHANGE_MS = 60_000

/** How wrong the device's clock is, in whole hours. */
type ClockSkewAlert = { hours: number; ahead: boolean }

/** Device clock minus service clock in milliseconds; null while unknown. */
let skew: number | null = null

export const clockSkewAlert = createStore<ClockSkewAlert | null>(
  null,
  (a, b) => a?.hours === b?.hours && a?.ahead === b?.ahead,
)

/** The skew by one answer; half of the exchange's time is taken as the way back. */
function measureSkew(dateHeader: string | null, sentMs: number, receivedMs: number): number | null {
  const serviceMs = Date.parse(dateHeader ?? '')
  if (Number.isNaN(serviceMs) || receivedMs - sentMs > LONGEST_EXCHANGE_MS) return null
  return (sentMs + receivedMs) / 2 - serviceMs
}

function skewAlert(skewMs: number | null): ClockSkewAlert | null {
  if (skewMs === null || Math.abs(skewMs) < CLOCK_SKEW_ALERT_MS) return null
  return { hours: Math.round(Math.abs(skewMs) / HOUR_MS), ahead: skewMs > 0 }
}

/** Learns from an answer's Date header; one that says nothing changes nothing. */
export function noteServerDate(
  dateHeader: string | null,
  sentMs: number,
  receivedMs: number,
): void {
  const measured = measureSkew(dateHeader, sentMs, receivedMs)
  if (measured === null) return
  skew = measured
  clockSkewAlert.set(skewAlert(measured))
}

/** Forgets the skew, for the device's clock has been set anew. */
export function resetClockSkew(): void {
  skew = null
  clockSkewAlert.set(null)
}

/**
 * The time to write into rows for the service. Only a clock far ahead is corrected: its rows would
 * win over every later change, while those of a slow clock merely lose.
 */
export function serviceNowMs(deviceMs = Date.now()): number {
  return skew === null || skew < CLOCK_SKEW_ALERT_MS ? deviceMs : deviceMs - skew
}
