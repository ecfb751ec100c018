import { useEffect } from 'react'
import { errorText } from '@/platform/errorText'
import { subscribeAppForeground } from '@/platform/foreground'
import { offline } from '@/platform/offline'
import { createStore, useStore } from '@/platform/store'
import { requestLeaveAll } from '../leaving/leaveGuard'

// A service worker (public/sw.js) keeps the files of one build on the device. The worker of a newer
// build fetches its own files at once, but waits to take over until the user agrees.

/** Missing in old browsers, and on pages that came over plain http. */
const workers: ServiceWorkerContainer | undefined = globalThis.navigator?.serviceWorker

/** Whether a newer build than this page's is ready. Only a reload changes that again. */
const stale = createStore(false)
let followed: ServiceWorkerRegistration | null = null

function follow(registration: ServiceWorkerRegistration): void {
  if (registration === followed) return
  // The browser itself looks for newer builds only when a page opens.
  if (!followed) subscribeAppForeground(() => followed?.update().catch(() => {}))
  followed = registration

  const look = () => {
    // The first worker waits for a moment, too, with nobody to replace.
    if (registration.active && registration.waiting) stale.set(true)
  }
  const awaitNewer = () => registration.installing?.addEventListener('statechange', look)
  registration.addEventListener('updatefound', awaitNewer)
  awaitNewer()
  look()
}

/** Whether another tab has let a newer build take over from this page's. */
let isReplaced = false

let controller = workers?.controller
workers?.addEventListener('controllerchange', () => {
  // None takes over where the site's data was deleted.
  if (controller && workers.controller) {
    isReplaced = true
    stale.set(true)
  }
  controller = workers.controller
})

/**
 * Loads a page anew whose build has been replaced, and then never settles: the newer build may have
 * changed the data in a way that this one doesn't know. What the reload brings isn't replaced yet.
 */
export async function leaveDataToNewerBuild(): Promise<void> {
  if (!isReplaced) return
  window.location.reload()
  await new Promise(() => {})
}

/** Keeps the app's own files on the device, so that it also starts without a network. */
export function useOfflineFiles(): void {
  useEffect(() => {
    if (__DEV__) return
    keepFiles()
    const ends = [subscribeAppForeground(keepFiles), offline.subscribe(keepFiles)]
    return () => ends.forEach((end) => void end())
  }, [])
}

/** A first worker is gone when one of its files was lost on the way, and has to be registered anew. */
function keepFiles(): void {
  if (followed?.active) return
  workers
    ?.register('/sw.js', { updateViaCache: 'none' })
    .then(follow)
    .catch((error: unknown) =>
      console.warn(`[offline] файлы приложения не сохранены: ${errorText(error)}`),
    )
}

/** Whether a newer build is ready to take over. */
export function useStaleBuild(): boolean {
  useEffect(() => {
    workers
      ?.getRegistration()
      .then((registration) => registration && follow(registration))
      .catch(() => {})
  }, [])
  return useStore(stale)
}

/** Loads the newest build; forms with unsaved input ask first. */
export function reloadToLatestBuild(): void {
  requestLeaveAll(async () => {
    // Without a network the page comes back as it was.
    await letNewestTakeOver().catch(() => {})
    window.location.reload()
  })
}

async function letNewestTakeOver(): Promise<void> {
  const registration = await workers?.getRegistration()
  if (registration && !registration.waiting) await registration.update()
  const newest = registration?.waiting ?? registration?.installing
  if (!newest) return
  await new Promise<void>((resolve) => {
    const look = () => {
      if (newest.state === 'installed') newest.postMessage('take-over')
      if (newest.state === 'activated' || newest.state === 'redundant') resolve()
    }
    newest.addEventListener('statechange', look)
    look()
  })
}
