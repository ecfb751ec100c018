import { router, usePathname } from 'expo-router'
import { useEffect, useEffectEvent } from 'react'
import { StyleSheet } from 'react-native'
import { userSettingsQuery } from '@/data/access/settings'
import { useScopedQuery } from '@/data/live/useScopedQuery'
import { formatColumns, formatColumnsOf, i18n, useTranslation } from '@/i18n'
import { useStore } from '@/platform/store'
import { currentSession, isWebTransport } from '@/services'
import { startPush } from '@/services/push'
import { startReportTimeZoneSync } from '@/services/reports/timeZoneSync'
import { noteRoute } from '@/services/telemetry'
import { watchEntries } from '@/sync'
import { Box } from '@/ui/layer'
import { codeInAddress } from '../joinLink/codeInAddress'
import { JOIN_ROUTE } from '../joinLink/joinLink'
import { openPushTarget } from '../navigation/notifications'
import { pathAfterSignIn, signInBefore } from '../pathAfterSignIn'

// What runs for as long as the app proper shows.

/** Tells crash reports which screen is open, by its template alone. */
export function RouteTelemetry() {
  const path = usePathname()
  useEffect(() => noteRoute(path), [path])
  return null
}

const FORGOT = '/forgot-password'
const SIGN_IN_PAGES = ['/login', '/register', FORGOT]
/** What a browser shows to someone who isn't signed in. */
const OPEN_TO_ALL = [...SIGN_IN_PAGES, JOIN_ROUTE]

/** Leads to the sign-in where a cookie keeps the session, and with it the right to the data. */
export function SessionGate() {
  const path = usePathname()
  const signedIn = useStore(currentSession) !== null
  const isShut = isWebTransport() && !signedIn && !OPEN_TO_ALL.includes(path)
  useEffect(() => {
    if (isShut) router.replace(signInBefore(path))
  }, [isShut, path])

  // Whoever left a sign-in page may have signed in elsewhere since: in another tab, or in the browser
  // that its address was carried to. A forgotten password can be replaced all the same.
  const skipSignIn = useEffectEvent(() => {
    const isNeedless = isWebTransport() && signedIn && SIGN_IN_PAGES.includes(path)
    if (isNeedless && (path !== FORGOT || codeInAddress())) router.replace(pathAfterSignIn())
  })
  useEffect(() => skipSignIn(), [])

  // The router first shows what was asked for.
  return isShut && <Box bg="$background" style={[StyleSheet.absoluteFill, { zIndex: 1 }]} />
}

/** Keeps language and date formats as the user's settings have them, whichever device set them. */
export function LocaleSyncGate() {
  const settings = useScopedQuery(userSettingsQuery)
  const row = settings.status === 'ready' ? settings.value[0] : undefined

  const locale = row?.locale
  useEffect(() => {
    if (locale && locale !== i18n.language) void i18n.changeLanguage(locale)
  }, [locale])

  // Publishing what is in force already tells nobody.
  useEffect(() => formatColumns.set(formatColumnsOf(row)), [row])
  return null
}

/** Handles pushes; a new language starts it again, since Android shows the channels' names. */
export function PushGate() {
  const { t } = useTranslation()
  useEffect(
    () =>
      startPush({
        navigate: openPushTarget,
        channelName: (channel) => t(`notifications.channel.${channel}`),
      }),
    [t],
  )
  return null
}

/** Has the browser keep what is entered without an account. */
export function KeptEntriesGate() {
  useEffect(watchEntries, [])
  return null
}

/** Keeps the user's reports on the time zone of this device. */
export function ReportTimeZoneGate() {
  useEffect(startReportTimeZoneSync, [])
  return null
}
