import { reportTimeZoneSchema } from '@/core'
import { appNow } from '@/i18n'

// Reports are sent in the morning of the reader's local time, so each subscription keeps a zone.

/** All of these mean UTC. */
const UTC_NAMES = /^(etc\/)?(utc|uct|gmt|gmt[+-]?0|universal|zulu|greenwich)$/i

/** Fixed offsets and zones of old systems, which the service doesn't know. */
const FOREIGN_NAMES = /^(etc|systemv)\//i

/** The zone as the service takes it; null for a name that it doesn't. */
export function reportTimeZone(name: unknown): string | null {
  if (typeof name !== 'string') return null
  if (UTC_NAMES.test(name)) return 'UTC'
  return reportTimeZoneSchema.safeParse(name).success && !FOREIGN_NAMES.test(name) ? name : null
}

/** The zone of this device, if it has one that the service takes. */
export function deviceReportTimeZone(): string | null {
  try {
    return reportTimeZone(new Intl.DateTimeFormat().resolvedOptions().timeZone)
  } catch {
    return null
  }
}

const DAY_MS = 86_400_000
/** Long enough to see every change between summer and winter time. */
const COMPARED_DAYS = 366

/** Whether clocks in both zones agree for the coming year, by whatever names the zones go. */
export function sameReportTimeZone(a: string, b: string, now = appNow()): boolean {
  if (a === b) return true
  try {
    const clockA = wallClock(a)
    const clockB = wallClock(b)
    for (let day = 0; day < COMPARED_DAYS; day += 1) {
      const moment = now.getTime() + day * DAY_MS
      if (clockA.format(moment) !== clockB.format(moment)) return false
    }
    return true
  } catch {
    return false // The device doesn't know one of them.
  }
}

const wallClock = (timeZone: string) =>
  new Intl.DateTimeFormat('en-US', {
    timeZone,
    hourCycle: 'h23',
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
  })
