import { Stack } from 'expo-router/stack'
import { hideAsync, preventAutoHideAsync } from 'expo-splash-screen'
import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react'
import { useWindowDimensions } from 'react-native'
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context'
import { fileOutOfReach, siteDataCleared, wipeFailed } from '@/data/database'
import { useStore } from '@/platform/store'
import { accountDeletedNotice } from '@/services'
import { loadTelemetryConsent, startTelemetry, telemetryConsent } from '@/services/telemetry'
import { sessionEnding } from '@/sync'
import { Box, useTheme } from '@/ui/layer'
import { WebAlertHost } from '@/ui/layers/alert'
import { ConfirmHost } from '@/ui/layers/ConfirmHost'
import { useBarsAway, usePageAboveKeyboard } from '@/ui/page/keyboard'
import { SafeBottom } from '@/ui/page/SafeBottom'
import { loadThemePreference, useAppColorScheme } from '@/ui/theme/themePreference'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { type BootGateReason, chooseGate, reasonOfError, reasonOfOutcome } from '../gates/bootGate'
import { GateScreen } from '../gates/GateScreen'
import { takeLaunchLink } from '../joinLink/pendingJoin'
import { useReturnFocus } from '../navigation/returnFocus'
import { type StandalonePage, standalonePage } from '../pages/pageAddress'
import { AppTheme, NavigationTheme, SystemBars } from './AppTheme'
import { useFontsSettled } from './appFonts'
import {
  KeptEntriesGate,
  LocaleSyncGate,
  PushGate,
  ReportTimeZoneGate,
  RouteTelemetry,
  SessionGate,
} from './appServices'
import { startData } from './dataStart'
import { GateStatusDock, RootStackFrame, RootStatusDock } from './RootFrame'
import { warmUp } from './warmUp'

// A refusal only means that the splash screen goes early, or by itself.
preventAutoHideAsync().catch(() => {})

/** What runs first and stays around every screen. */
export function RootLayout() {
  useEffect(takeLaunchLink, [])
  usePageAboveKeyboard()
  const [page] = useState(standalonePage)
  const { reason, retry } = useBoot(page)
  const gate = useGate(page, reason)
  const fontsSettled = useFontsSettled()
  const choicesRead = useStoredChoices(page)
  const started = useStarted(fontsSettled && choicesRead && (page !== null || reason !== 'pending'))
  if (!started) return null

  return (
    <AppTheme>
      <SystemBars />
      <KeyboardInsets>
        <WebAlertHost />
        <ConfirmHost />
        <SafeFrame>
          {gate === null ? (
            <AppTree />
          ) : (
            <>
              <SafeBottom>
                <GateScreen gate={gate} onRetry={retry} />
              </SafeBottom>
              <GateStatusDock />
            </>
          )}
        </SafeFrame>
      </KeyboardInsets>
    </AppTheme>
  )
}

/** Starts the app's data at once, and again on request; only the newest start counts. */
function useBoot(page: StandalonePage | null): { reason: BootGateReason; retry: () => void } {
  const [reason, setReason] = useState<BootGateReason>('pending')
  const newest = useRef(0)

  const boot = useCallback(() => {
    newest.current += 1
    const run = newest.current
    const settle = (found: BootGateReason) => {
      if (run === newest.current) setReason(found)
    }
    setReason('pending')
    startData().then(
      (outcome) => settle(reasonOfOutcome(outcome)),
      async (error) => {
        console.error('[bootstrap] failed', error)
        settle(await reasonOfError(error))
      },
    )
  }, [])

  useEffect(() => {
    if (page !== null) return
    boot()
    warmUp()
    // The failed start tells why there is no database, and lets the user try again.
    return fileOutOfReach.subscribe(() => {
      if (fileOutOfReach.get()) boot()
    })
  }, [page, boot])
  return { reason, retry: () => (fileOutOfReach.get() ? loadAnew() : boot()) }
}

/** Some browsers give a page back what they have closed only once it begins anew. */
const loadAnew = () => globalThis.location.reload()

/** The screen that stands in place of the app, if any. */
function useGate(page: StandalonePage | null, reason: BootGateReason) {
  return chooseGate({
    page,
    reason,
    wipeFailed: useStore(wipeFailed),
    sessionEnding: useStore(sessionEnding),
    dataCleared: useStore(siteDataCleared),
    accountDeleted: useStore(accountDeletedNotice),
    consent: useStore(telemetryConsent),
  })
}

/** Reads what the first frame depends on; the consent then decides about crash reports. */
function useStoredChoices(page: StandalonePage | null): boolean {
  const [read, setRead] = useState(false)
  useEffect(() => {
    Promise.all([loadThemePreference(), loadTelemetryConsent()]).then(() => setRead(true))
  }, [])
  useEffect(() => {
    if (read && page === null) return startTelemetry()
  }, [read, page])
  return read
}

/** Turns true once, when the first frame can be drawn as it will stay, and lets the splash go. */
function useStarted(ready: boolean): boolean {
  const [started, setStarted] = useState(false)
  if (ready && !started) setStarted(true)
  useEffect(() => {
    if (started) hideAsync().catch(() => {})
  }, [started])
  return started
}

/** A browser's keyboard covers the phone's own bar, for which iPhones go on asking for room. */
function KeyboardInsets({ children }: { children: ReactNode }) {
  const insets = useSafeAreaInsets()
  const covered = useBarsAway()
  return (
    <SafeAreaInsetsContext value={covered ? { ...insets, bottom: 0 } : insets}>
      {children}
    </SafeAreaInsetsContext>
  )
}

/**
 * Keeps the screen clear of the status bar, and of what lies beside it in a phone held sideways;
 * the bottom is left to layouts and dock.
 */
function SafeFrame({ children }: { children: ReactNode }) {
  const { top, left, right } = useSafeAreaInsets()
  return (
    <Box
      flex={1}
      bg="$background"
      style={{ paddingTop: top, paddingLeft: left, paddingRight: right }}
    >
      {/* The dock finds its place by this edge; paddings don't count for it. */}
      <Box flex={1}>{children}</Box>
    </Box>
  )
}

/** The app proper; it exists only while no gate applies. */
function AppTree() {
  useReturnFocus()
  return (
    <>
      <RouteTelemetry />
      <SessionGate />
      <LocaleSyncGate />
      <PushGate />
      <KeptEntriesGate />
      <ReportTimeZoneGate />
      <NavigationTheme>
        <RootStack />
      </NavigationTheme>
      <RootStatusDock />
    </>
  )
}

/** Routes that fill the wide layout by themselves; all others stand in a column. */
const FRAMELESS: readonly string[] = ['(tabs)', '(auth)']

function RootStack() {
  const wide = useWideWeb()
  const scheme = useAppColorScheme()
  const { width } = useWindowDimensions()
  const { background } = useTheme()
  return (
    <RootStackFrame wide={wide} windowWidth={width} scheme={scheme}>
      {(pad) => (
        <Stack
          screenOptions={({ route }) => ({
            headerShown: false,
            ...(wide &&
              !FRAMELESS.includes(route.name) && {
                contentStyle: { backgroundColor: background, paddingHorizontal: pad },
              }),
          })}
        >
          {/* First, because after a gate the stack starts here. */}
          <Stack.Screen name="(tabs)" />
        </Stack>
      )}
    </RootStackFrame>
  )
}
