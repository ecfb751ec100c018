import { isWebProtocolGatedPath, WEB_CLIENT_PROTOCOL, WEB_PROTOCOL_HEADER } from '@/core'
import { platformName } from '@/platform/device'
import { createStore } from '@/platform/store'

/** Adds the web client's protocol number where the service asks a browser for it. */
export function withWebProtocol(
  path: string,
  headers: Record<string, string> = {},
): Record<string, string> {
  if (platformName !== 'web' || !isWebProtocolGatedPath(path)) return headers
  return { ...headers, [WEB_PROTOCOL_HEADER]: String(WEB_CLIENT_PROTOCOL) }
}

export const clientOutdated = createStore(false)

/** The service no longer speaks with this build; true for the rest of the run. */
export function markClientOutdated(): void {
  if (clientOutdated.get()) return
  lookForNewerBuild()
  clientOutdated.set(true)
}

/** Only browsers have a service worker, and not all of them. */
function lookForNewerBuild(): void {
  const worker: ServiceWorkerContainer | undefined = globalThis.navigator?.serviceWorker
  worker
    ?.getRegistration()
    .then((registration) => registration?.update())
    .catch(() => {})
}
