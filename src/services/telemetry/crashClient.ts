import type { ReactNativeOptions } from '@sentry/react-native'
import { Directory, File, Paths } from 'expo-file-system'
import type { CrashSinkOptions } from './crashSink'
import { isOfCode, scrubBreadcrumb, scrubSentryEvent } from './scrub'

/** What we use of a crash-reporting library. */
export type CrashClient = {
  captureException(error: unknown): void
  addBreadcrumb(crumb: { category: string; data: Record<string, string> }): void
  close(): PromiseLike<unknown>
}

/** Loads the library, which must not happen before consent allows it. */
export async function startCrashClient(options: CrashSinkOptions): Promise<CrashClient> {
  const Sentry = await import('@sentry/react-native')
  Sentry.init({ ...nativeCrashOptions(options), stackParser: await codeLineParsers() })
  return Sentry
}

/**
 * Reads the lines of a stack that are code. By the time of `beforeSend` it is too late to tell: this
 * library writes the app's bundle into every frame, whatever file that named.
 */
async function codeLineParsers() {
  const { defaultStackLineParsers } = await import('@sentry/browser')
  return defaultStackLineParsers.map(
    ([priority, parse]): (typeof defaultStackLineParsers)[number] => [
      priority,
      (line) => {
        const frame = parse(line)
        return isOfCode(frame) ? frame : undefined
      },
    ],
  )
}

/** Deletes the id of this installation, and the unsent reports that bear it. */
export async function deleteInstallation(): Promise<void> {
  const { cache, document } = Paths
  const onAndroid = [new File(document, 'INSTALLATION'), new Directory(cache, 'sentry')]
  const onIos = [new File(cache, 'INSTALLATION'), new Directory(cache, 'io.sentry')]
  for (const place of [...onAndroid, ...onIos]) if (place.exists) place.delete()
}

/** Nothing is collected that the scrubbing would have to remove, as far as the library lets us. */
const nativeCrashOptions = ({
  dsn,
  environment,
  release,
  dist,
  native,
}: CrashSinkOptions): ReactNativeOptions => ({
  dsn,
  environment,
  release,
  ...(dist && { dist }),
  sendDefaultPii: false,
  enableNative: native,
  enableNativeCrashHandling: native,
  attachScreenshot: false,
  attachViewHierarchy: false,
  attachThreads: false,
  attachStacktrace: true,
  // The system layer reports its crashes past our scrubbing, so nothing may lie ready for it.
  maxBreadcrumbs: native ? 0 : 30,
  enableNdkScopeSync: false,
  enableLogs: false,
  enableAppHangTracking: false,
  enableUserInteractionTracing: false,
  sendClientReports: false,
  enableAutoSessionTracking: false,
  enableCaptureFailedRequests: false,
  beforeSend: (event) => scrubSentryEvent(event),
  beforeBreadcrumb: (crumb) => scrubBreadcrumb(crumb),
})
