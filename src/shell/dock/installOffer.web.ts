import { PLAY_STORE_URL } from '@/platform/buildSettings'
import { isInstalledPage, onHomeScreen, onIPhone } from '@/platform/device.web'
import { createPlatformKv } from '@/platform/kv'
import { createStore, useStore } from '@/platform/store'
import { entriesOnlyHere } from '@/sync'
import type { InstallOffer } from './installOffer.ts'

export type { InstallOffer } from './installOffer.ts'

/** The browser's offer to install the page, kept until the user wants it. */
type InstallEvent = Event & { prompt(): Promise<unknown> }

const isInstallEvent = (event: Event): event is InstallEvent => 'prompt' in event

const page = globalThis.window

function firstOffer(): InstallOffer {
  if (!page || isInstalledPage()) return 'none'
  if (onIPhone()) return 'ios-hint'
  return PLAY_STORE_URL && /android/i.test(page.navigator.userAgent) ? 'play' : 'none'
}

const offer = createStore<InstallOffer>(firstOffer())
let question: InstallEvent | null = null

page?.addEventListener('beforeinstallprompt', (event) => {
  if (!isInstallEvent(event) || offer.get() === 'play') return
  // Else the browser would ask by itself.
  event.preventDefault()
  question = event
  offer.set('prompt')
})
page?.addEventListener('appinstalled', () => offer.set('none'))

/** A banner that the user closes for good. */
function closableBanner(key: string) {
  const kv = createPlatformKv()
  /** Closed until the device has said otherwise. */
  const open = createStore(false)
  void kv.get(key).then((closed) => open.set(closed === null))
  return {
    useOpen: () => useStore(open),
    close() {
      open.set(false)
      void kv.set(key, '1')
    },
  }
}

const installBanner = closableBanner('kavro.install-banner-closed')
const iosHint = closableBanner('kavro.ios-hint-closed')

export function useInstallOffer(): InstallOffer {
  const kind = useStore(offer)
  const wouldLose = useStore(entriesOnlyHere) !== false
  // An app on an iPhone's Home Screen begins with an empty store of its own.
  return kind === 'ios-hint' && wouldLose ? 'none' : kind
}

export function useInstallBannerShown(): boolean {
  const kind = useInstallOffer()
  return installBanner.useOpen() && (kind === 'prompt' || kind === 'play')
}

export function useIosHintShown(): boolean {
  const kind = useInstallOffer()
  return iosHint.useOpen() && kind === 'ios-hint'
}

export function runInstall(): void {
  if (offer.get() === 'play') page?.open(PLAY_STORE_URL, '_blank', 'noopener')
  if (!question) return
  // The browser lets a page ask once for each of its offers.
  question.prompt().catch(() => {})
  question = null
  offer.set('none')
}

export const dismissInstallBanner = installBanner.close
export const dismissIosHint = iosHint.close

export const googleHiddenInInstalledIos = onHomeScreen
