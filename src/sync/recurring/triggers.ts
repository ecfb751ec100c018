import { bootResult } from '@/data/owner/bootOutcome'
import { localOwner } from '@/data/owner/owner'
import type { RecurringBlockReason } from '@/data/recurring/blocks'
import { recurringHealth } from '@/data/recurring/health'
import { runRecurringCatchUpOnce } from '@/data/recurring/runner'
import { type RecurringRetry, subscribeRecurringRetry } from '@/data/signals/recurringRetry'
import { subscribeDayChange } from '@/i18n'
import { isAppActive, subscribeAppForeground } from '@/platform/foreground'
import { currentSession } from '@/services'

/** How often a missing rate is looked for while the app is in front. */
const NO_RATE_RETRY_MS = 15 * 60 * 1000

/** Which blocked templates each retry may help. */
const HELPED_BY: Record<RecurringRetry, RecurringBlockReason | 'any'> = {
  upload: 'pending-edit',
  rates: 'no-rate',
  // Rare, and the pass that would find a template blocked may still be under way.
  'own-rates': 'any',
  templates: 'any',
}

type Reason = 'foreground' | 'day-change' | RecurringRetry | 'no-rate-timer'
type Unsubscribe = () => void

type Dependencies<Timer> = {
  run(): Promise<unknown>
  hasBlockedReason(reason: RecurringBlockReason): boolean
  canRun(): boolean
  isForeground(): boolean
  subscribeForeground(listener: () => void): Unsubscribe
  subscribeDayChange(listener: () => void): Unsubscribe
  subscribeRetry(listener: (retry: RecurringRetry) => void): Unsubscribe
  subscribeHealth(listener: () => void): Unsubscribe
  setTimer(callback: () => void, ms: number): Timer
  clearTimer(timer: Timer): void
  log(text: string, error: unknown): void
}

/** Starts passes on its own whenever one may post something new. */
export function createRecurringTriggers<Timer>(deps: Dependencies<Timer>) {
  let subscriptions: Unsubscribe[] | null = null
  let retry: { timer: Timer } | null = null

  const armed = () => subscriptions !== null

  async function fire(reason: Reason): Promise<void> {
    if (!armed() || !deps.canRun()) return
    try {
      await deps.run()
    } catch (error) {
      deps.log(`[recurring] догон по поводу ${reason} не выполнен`, error)
    }
    scheduleRetry()
  }

  /** Keeps a timer while a template lacks a rate. In the background it lapses. */
  function scheduleRetry(): void {
    if (!armed()) return
    if (!deps.hasBlockedReason('no-rate')) cancelRetry()
    else retry ??= { timer: deps.setTimer(retryRates, NO_RATE_RETRY_MS) }
  }

  function retryRates(): void {
    retry = null
    if (deps.hasBlockedReason('no-rate') && deps.isForeground()) void fire('no-rate-timer')
  }

  function cancelRetry(): void {
    if (retry) deps.clearTimer(retry.timer)
    retry = null
  }

  return {
    armed,

    arm(): void {
      if (armed()) return
      subscriptions = [
        deps.subscribeForeground(() => void fire('foreground')),
        deps.subscribeDayChange(() => void fire('day-change')),
        deps.subscribeRetry((event) => {
          const helped = HELPED_BY[event]
          if (helped === 'any' || deps.hasBlockedReason(helped)) void fire(event)
        }),
        deps.subscribeHealth(scheduleRetry),
      ]
      scheduleRetry()
    },

    disarm(): void {
      const ended = subscriptions ?? []
      subscriptions = null
      cancelRetry()
      for (const unsubscribe of ended) unsubscribe()
    },
  }
}

const triggers = createRecurringTriggers({
  run: () => runRecurringCatchUpOnce(),
  hasBlockedReason: (reason) =>
    recurringHealth.get()?.blocked.some((block) => block.reason === reason) ?? false,
  canRun: ownerIsAtHome,
  isForeground: isAppActive,
  subscribeForeground: subscribeAppForeground,
  subscribeDayChange,
  subscribeRetry: subscribeRecurringRetry,
  subscribeHealth: recurringHealth.subscribe,
  setTimer: (callback, ms) => setTimeout(callback, ms),
  clearTimer: (timer) => clearTimeout(timer),
  log: (text, error) => console.warn(text, error),
})

/** Whether the data is here and nobody but its owner is signed in. */
function ownerIsAtHome(): boolean {
  const owner = localOwner.get()
  const session = currentSession.get()
  return (
    owner !== null &&
    bootResult.get().outcome === 'local' &&
    (session === null || session.userId === owner)
  )
}

let endSessionWatch: Unsubscribe | null = null

/** Lets the app post on its own until its user signs out or another signs in. */
export function armRecurringTriggers(): void {
  triggers.arm()
  if (endSessionWatch) return
  let userId = currentSession.get()?.userId
  endSessionWatch = currentSession.subscribe(() => {
    const nextUserId = currentSession.get()?.userId
    if (userId === undefined || userId === nextUserId) userId = nextUserId
    else disarmRecurringTriggers()
  })
}

export function disarmRecurringTriggers(): void {
  triggers.disarm()
  endSessionWatch?.()
  endSessionWatch = null
}
