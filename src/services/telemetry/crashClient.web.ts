/*
 * Runs crash reporting in the browser: the library is loaded on the first call, and its reports
 * and breadcrumbs pass through the scrubbing before they are kept or sent.
 */
import type { CrashClient } from './crashClient.ts'
import type { CrashSinkOptions } from './crashSink'
import { scrubBreadcrumb, scrubSentryEvent } from './scrub'

export type { CrashClient } from './crashClient.ts'

export async function startCrashClient({
  dsn,
  environment,
  release,
}: CrashSinkOptions): Promise<CrashClient> {
  const Sentry = await import('@sentry/browser')
  Sentry.init({
    dsn,
    environment,
    release,
    sendDefaultPii: false,
    attachStacktrace: true,
    maxBreadcrumbs: 30,
    enableLogs: false,
    sendClientReports: false,
    // This one would report every visit.
    integrations: (defaults) => defaults.filter(({ name }) => name !== 'BrowserSession'),
    // No stack parser is needed here: frames still name their own files at this point, so
    // `scrubException` can drop those that aren't code.
    beforeSend: (event) => scrubSentryEvent(event),
    beforeBreadcrumb: (crumb) => scrubBreadcrumb(crumb),
  })
  return Sentry
}

/** The browser's client gives itself no id. */
export const deleteInstallation = async (): Promise<void> => {}
