import { createStore } from '@/platform/store'

/** The service no longer speaks with this build; true for the rest of the run. */
export const clientOutdated = createStore(false)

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
