import { unopenedDatabase } from '@/data/database'
import { isAppActive, subscribeAppForeground } from '@/platform/foreground'
import { offline } from '@/platform/offline'
import { singleFlight } from '@/platform/singleFlight'
import { settleBrowserSession, WebOfflineError } from '@/services'

/** A service may be back without any sign of it. */
const REPEAT_MS = 15_000

/**
 * Repeats a start's check of the sign-in whenever it may succeed and somebody looks at the page, and
 * calls back once the start can go on. Until then it changes nothing on the screen. Returns a stop.
 */
export function repeatSignInCheck(onAnswer: () => void): () => void {
  let stopped = false

  const check = singleFlight(async () => {
    try {
      await settleBrowserSession(unopenedDatabase)
    } catch (error) {
      // Any other failure is told by the start itself.
      if (error instanceof WebOfflineError) return
    }
    if (!stopped) onAnswer()
  })
  const checkIfSeen = () => {
    if (isAppActive()) void check()
  }

  const timer = setInterval(checkIfSeen, REPEAT_MS)
  const ends = [offline.subscribe(checkIfSeen), subscribeAppForeground(checkIfSeen)]
  return () => {
    stopped = true
    clearInterval(timer)
    for (const end of ends) end()
  }
}
