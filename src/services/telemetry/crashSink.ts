import { errorText } from '@/platform/errorText'
import { deleteInstallation, startCrashClient } from './crashClient'

export type CrashSinkOptions = {
  dsn: string
  environment: string
  release: string
  dist?: string
  /** Whether crashes of the system layer are reported too. */
  native: boolean
}

/** Takes what a crash report is made of. */
export type CrashSink = {
  captureException(error: unknown): void
  /** Notes a move between two screens. */
  navigation(from: string, to: string): void
  stop(): void
}

/** Settles when the client of the previous sink is gone: two must never run at once. */
let closed = Promise.resolve()

/** Starts the crash client; null when it can't be started. */
export async function createCrashSink(options: CrashSinkOptions): Promise<CrashSink | null> {
  try {
    await closed
    const client = await startCrashClient(options)
    return {
      captureException: (error) => client.captureException(error),
      navigation: (from, to) =>
        client.addBreadcrumb({ category: 'navigation', data: { from, to } }),
      stop() {
        closed = Promise.resolve(client.close()).then(
          () => {},
          (error) => warn('отчёты о сбоях не закрылись', error),
        )
      },
    }
  } catch (error) {
    warn('отчёты о сбоях не загрузились', error)
    return null
  }
}

/** Deletes the id by which the crash client would recognise this installation. */
export async function forgetInstallationId(): Promise<void> {
  try {
    await deleteInstallation()
  } catch (error) {
    warn('файл id установки не удалён', error)
  }
}

const warn = (what: string, error: unknown) =>
  console.warn(`[telemetry] ${what}: ${errorText(error)}`)
