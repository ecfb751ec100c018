import { i18n, localeOf } from '@/i18n'
import { subscribeAppForeground } from '@/platform/foreground'
import {
  crashReportsOn,
  nativeCrashConsent,
  type TelemetryConsent,
  telemetryConsent,
  usageStatsOn,
} from './consent'
import {
  type CrashSink,
  type CrashSinkOptions,
  createCrashSink,
  forgetInstallationId,
} from './crashSink'
import { type EventName, type EventProps, sanitizeProps } from './events'
import { type RouteTemplate, routeTemplate } from './routes'
import {
  appDist,
  appPlatform,
  appVersion,
  POSTHOG_HOST,
  POSTHOG_KEY,
  SENTRY_DSN,
  SENTRY_ENVIRONMENT,
  USAGE_ANALYTICS_ENABLED,
} from './settings'
import { createSinkSlot } from './sinkSlot'

/** Takes usage events that have passed the catalog. */
export type AnalyticsSink = {
  capture(event: EventName, props: EventProps): void
  /** Starts a new, unconnected visitor. */
  reset(): void
  stop(): void
}

type TelemetrySetup = {
  platform: typeof appPlatform
  sentryDsn: string
  /** Empty where usage statistics don't exist. */
  posthogKey: string
  posthogHost: string
  crash(options: CrashSinkOptions): Promise<CrashSink | null>
  analytics(project: { key: string; host: string }): Promise<AnalyticsSink | null>
  forgetInstallation(): Promise<void>
}

/** This app has no analytics client: its usage statistics end here. */
export const noAnalytics = async (): Promise<AnalyticsSink | null> => null

/** Runs crash reports and usage statistics exactly while the user's consent allows them. */
export function createTelemetry(setup: TelemetrySetup) {
  const crashes = createSinkSlot<CrashSink>()
  const analytics = createSinkSlot<AnalyticsSink>()
  let running = false
  let screen: RouteTemplate | null = null

  /** Decided by the first loaded consent; later it can only be withdrawn. */
  let nativeCrashes: boolean | null = null

  let resetOwed = false

  /** A browser doesn't know yet whose session it has; until then nothing may be told of its use. */
  let sessionUnsettled = setup.platform === 'web'
  let heldGreeting: (() => void) | null = null

  function apply(consent: TelemetryConsent, firstLoad: boolean) {
    if (nativeCrashes === null && consent.loaded) {
      nativeCrashes = nativeCrashConsent(consent)
      if (!nativeCrashes) void setup.forgetInstallation()
    }
    if (nativeCrashes && !nativeCrashConsent(consent)) nativeCrashes = false

    crashes.want(crashReportsOn(consent) && setup.sentryDsn !== '', () =>
      setup.crash({
        dsn: setup.sentryDsn,
        environment: SENTRY_ENVIRONMENT,
        release: `kavro-app@${appVersion()}`,
        dist: appDist(),
        native: nativeCrashes === true,
      }),
    )

    const statsWanted = usageStatsOn(consent) && setup.posthogKey !== ''
    if (!statsWanted) heldGreeting = null
    analytics.want(
      statsWanted,
      () => setup.analytics({ key: setup.posthogKey, host: setup.posthogHost }),
      (sink) => {
        if (resetOwed) sink.reset()
        resetOwed = false
        const greeting = () => greet(firstLoad)
        if (sessionUnsettled) heldGreeting = greeting
        else greeting()
      },
    )
  }

  function greet(firstLoad: boolean) {
    if (firstLoad) track('app_opened', { cold: true })
    else track('consent_granted')
    if (screen) track('screen_viewed', { screen })
  }

  /** Starts following the consent; returns a stop, after which the sinks stay as they are. */
  function startTelemetry(): () => void {
    if (running) return () => {}
    running = true
    let seen = telemetryConsent.get()
    const leaveConsent = telemetryConsent.subscribe(() => {
      const firstLoad = !seen.loaded
      seen = telemetryConsent.get()
      apply(seen, firstLoad)
    })
    apply(seen, true)
    const leaveForeground = subscribeAppForeground(() => track('app_opened', { cold: false }))
    return () => {
      leaveConsent()
      leaveForeground()
      running = false
    }
  }

  /** Sends a usage event, cut down to the catalog; without statistics it is dropped. */
  function track(event: EventName, props: EventProps = {}): void {
    const sink = analytics.sink()
    if (!sink || sessionUnsettled) return
    const common = {
      platform: setup.platform,
      app_version: appVersion(),
      locale: localeOf(i18n.language),
    }
    const allowed = sanitizeProps(event, { ...props, ...common })
    if (allowed) sink.capture(event, allowed)
  }

  /** Notes which screen is open, by its template. */
  function noteRoute(path: string): void {
    const next = routeTemplate(path)
    if (next === screen) return
    crashes.sink()?.navigation(screen ?? 'other', next)
    screen = next
    track('screen_viewed', { screen })
  }

  /** Reports an error that broke the drawing of a screen. */
  function reportRenderError(error: unknown): void {
    crashes.sink()?.captureException(error)
  }

  /** Cuts the tie between past and future events, now or as soon as there are any. */
  function resetTelemetry(): void {
    const sink = analytics.sink()
    if (sink) sink.reset()
    else resetOwed = true
  }

  /** Says that a browser knows by now whose session it has, or that there is none any more. */
  function settleTelemetrySession(signedOut: boolean): void {
    if (signedOut) resetTelemetry()
    sessionUnsettled = false
    const greeting = heldGreeting
    heldGreeting = null
    if (analytics.sink()) greeting?.()
  }

  return {
    startTelemetry,
    track,
    noteRoute,
    reportRenderError,
    resetTelemetry,
    settleTelemetrySession,
  }
}

export const {
  startTelemetry,
  track,
  noteRoute,
  reportRenderError,
  resetTelemetry,
  settleTelemetrySession,
} = createTelemetry({
  platform: appPlatform,
  sentryDsn: SENTRY_DSN,
  posthogKey: USAGE_ANALYTICS_ENABLED ? POSTHOG_KEY : '',
  posthogHost: POSTHOG_HOST,
  crash: createCrashSink,
  analytics: noAnalytics,
  forgetInstallation: forgetInstallationId,
})
