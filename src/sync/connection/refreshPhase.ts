import { createStore } from '@/platform/store'

/** Why an upload that the user asked for failed. */
export type UploadErrorReason = 'contract' | 'too-large' | 'rate-limited' | 'server'

/** How a refresh ended. "stalled": sent, but changes from elsewhere are held back. */
export type RefreshOutcome =
  | { kind: 'disabled' | 'signed-out' | 'offline' | 'outdated' | 'unavailable' }
  | { kind: 'not-connected' | 'stream-down' | 'timeout' }
  | { kind: 'upload-error'; reason: UploadErrorReason }
  | { kind: 'synced' | 'stalled' }

export type RefreshPhase =
  { kind: 'idle' } | { kind: 'running' } | { kind: 'done'; outcome: RefreshOutcome }

/** How long screens show the outcome. */
export const REFRESH_RESULT_MS = 4000

export const refreshPhase = createStore<RefreshPhase>({ kind: 'idle' })

type Outcome = Promise<RefreshOutcome>
let tracked: { refresh: Outcome; result: Outcome } | null = null
let returnToIdle: ReturnType<typeof setTimeout> | undefined

/** Shows a refresh to all screens; whoever joins it shares its phases. The result never fails. */
export function trackRefresh(refresh: Outcome): Outcome {
  if (tracked?.refresh === refresh) return tracked.result
  clearTimeout(returnToIdle)
  refreshPhase.set({ kind: 'running' })
  const result = follow(refresh)
  tracked = { refresh, result }
  return result
}

async function follow(refresh: Outcome): Outcome {
  const outcome = await refresh.catch((error: unknown): RefreshOutcome => {
    console.warn('[sync] синхронизация по запросу', error)
    return { kind: 'timeout' }
  })
  if (tracked?.refresh === refresh) {
    tracked = null
    refreshPhase.set({ kind: 'done', outcome })
    returnToIdle = setTimeout(() => refreshPhase.set({ kind: 'idle' }), REFRESH_RESULT_MS)
  }
  return outcome
}
