import { errorText } from '@/platform/errorText'
import { subscribeAppForeground } from '@/platform/foreground'
import { createPlatformKv } from '@/platform/kv'
import { createStore, type ReadonlyStore } from '@/platform/store'
import { isPlaceNoted } from './browserPlace'

const cleared = createStore(false)

/** Whether the user has deleted this site's data while the page was open. */
export const siteDataCleared: ReadonlyStore<boolean> = cleared

/** By then, all of the site's data has gone the way of its service worker. */
const CLEARING_MS = 500

let watching = false

/** Keeps an eye on the site's data, since no event tells that it was deleted. */
export function watchSiteData(): void {
  if (watching) return
  watching = true
  const look = async () => cleared.set(!(await isPlaceNoted()))
  subscribeAppForeground(look)
  // The browser's settings may stand beside the page, which then stays in sight.
  globalThis.addEventListener('focus', look)
  globalThis.navigator.serviceWorker?.addEventListener('controllerchange', () =>
    setTimeout(look, CLEARING_MS),
  )
}

/** When the browser was asked last. */
const ASKED = 'kavro.keep-asked'

const ASK_AGAIN_MS = 30 * 24 * 60 * 60 * 1000

/**
 * Asks the browser not to delete the site's data when it is short of space. Some pass the question on
 * to the user; others agree only for a site that is used a lot, so a later answer may differ.
 */
export async function keepSiteData(): Promise<void> {
  const kv = createPlatformKv()
  const now = Date.now()
  if (now - Number(await kv.get(ASKED)) < ASK_AGAIN_MS) return
  await kv.set(ASKED, String(now))
  try {
    await globalThis.navigator.storage?.persist?.()
  } catch (error) {
    console.warn(`[db] браузер не обещал хранить данные: ${errorText(error)}`)
  }
}

const PROBE = 'kavro-probe'

/** More than the start of the app writes. */
const PROBE_BYTES = 1_000_000

/** Whether a disk error was a lack of space: browsers tell how much is left only by refusing more. */
export async function isDiskFull(): Promise<boolean> {
  try {
    const folder = await globalThis.navigator.storage.getDirectory()
    const file = await folder.getFileHandle(PROBE, { create: true })
    try {
      const writer = await file.createWritable()
      await writer.write(new Uint8Array(PROBE_BYTES))
      await writer.close()
    } finally {
      await folder.removeEntry(PROBE)
    }
    return false
  } catch (error) {
    return error instanceof DOMException && error.name === 'QuotaExceededError'
  }
}
