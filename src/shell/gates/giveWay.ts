import { betweenWrites } from '@/data/database'
import { errorText } from '@/platform/errorText'
import { isAppActive } from '@/platform/foreground'
import { isWorkUnderWay } from '@/platform/inOnePiece'
import { singleFlight } from '@/platform/singleFlight'
import { sessionEnding, signingIn } from '@/sync'
import { unsavedFormCount } from '../leaving/leaveGuard'
import { openTabChannel, type TabWord } from './tabLock'

let listening = false

/**
 * Lets a tab in sight have the data when it asks, unless somebody sees or needs this one. It does so
 * by loading the page anew, which then stands in line itself.
 */
export function giveWayWhenAsked(): void {
  if (listening) return
  listening = true
  const channel = openTabChannel()
  const giveWay = singleFlight(() =>
    betweenWrites(async () => {
      // Meanwhile the user may have come back.
      if (isNeeded()) return
      channel.postMessage('after you' satisfies TabWord)
      globalThis.location.reload()
      // Nothing is written any more until the page has gone.
      await new Promise(() => {})
    }),
  )
  channel.onmessage = ({ data }: MessageEvent<TabWord>) => {
    // Whoever is refused asks again.
    if (data !== 'may I' || isNeeded()) return
    giveWay().catch((error: unknown) =>
      console.warn(`[tab-lock] вкладка не уступила: ${errorText(error)}`),
    )
  }
}

const isNeeded = (): boolean =>
  isAppActive() ||
  unsavedFormCount() > 0 ||
  isWorkUnderWay() ||
  signingIn.get() ||
  sessionEnding.get()
