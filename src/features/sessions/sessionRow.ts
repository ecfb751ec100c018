import type { SessionView } from '@/core'
import { type DateLocale, defaultDatePrefs, formatDate, type Translate } from '@/i18n'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR
/** Devices report their activity only now and then. */
const ACTIVE_NOW = 5 * MINUTE

/** What a screen tells about one session. */
export type SessionRow = {
  id: string
  /** Whether it is the session of this device. */
  current: boolean
  device: string
  started: string | null
  active: string
}

export function sessionRow(
  session: SessionView,
  now: Date,
  locale: DateLocale,
  t: Translate,
): SessionRow {
  const day = (moment: string) => formatDate(moment, 'dayMonthYear', defaultDatePrefs(locale), now)
  const { id, current, startedAt, lastActiveAt } = session
  return {
    id,
    current,
    device: deviceOf(session, t),
    started: startedAt && t('sessions.started', { date: day(startedAt) }),
    active:
      activityOf(now.getTime() - Date.parse(lastActiveAt), t) ??
      t('sessions.active.date', { date: day(lastActiveAt) }),
  }
}

function deviceOf(
  { platform, osFamily, osVersion, browserFamily, appVersion }: SessionView,
  t: Translate,
): string {
  if (platform === null) return t('sessions.label.unknown')
  const os = t(`sessions.os.${osFamily ?? 'unknown'}`)
  if (platform === 'web') {
    const browser = t(`sessions.browser.${browserFamily ?? 'unknown'}`)
    return t('sessions.label.web', { browser, os })
  }
  return osVersion && appVersion
    ? t('sessions.label.native', { os, osVersion, appVersion })
    : t('sessions.label.nativeShort', { os })
}

/** How long ago a session was active; null when only its day counts. */
function activityOf(age: number, t: Translate): string | null {
  if (age < ACTIVE_NOW) return t('sessions.active.now')
  if (age < HOUR) return t('sessions.active.minutes', { count: Math.floor(age / MINUTE) })
  return age < DAY ? t('sessions.active.hours', { count: Math.floor(age / HOUR) }) : null
}
