import { agreementCheckpoint } from '@/data/contributions/agreementCheckpoint'
import { bootResult } from '@/data/owner/bootOutcome'
import { localOwner } from '@/data/owner/owner'
import type { RecurringBlockReason } from '@/data/recurring/blocks'
import { recurringHealth } from '@/data/recurring/health'
import { runRecurringCatchUpOnce } from '@/data/recurring/runner'
import { type RecurringRetry, subscribeRecurringRetry } from '@/data/signals/recurringRetry'
import { subscribeDayChange } from '@/i18n'
import { isAppActive, subscribeAppForeground } from '@/platform/foreground'
import { currentSession, isAuthenticated, isWebTransport } from '@/services'
import { listenFirst } from './listenFirst'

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

/** Nobody may have looked at the device for weeks before these, so that it has to listen first. */
type Return = 'start' | 'foreground' | 'day-change' | 'no-rate-timer'
type Reason = Return | RecurringRetry | 'download'
type Unsubscribe = () => void

type Dependencies<Timer> = {
  run(): Promise<unknown>
  /** Waits until the device knows what happened elsewhere, as long as that makes sense. */
  listenFirst(situation: { wasAway: boolean }): Promise<void>
  hasBlockedReason(reason: RecurringBlockReason): boolean
  canRun(): boolean
  /** Without one, the start of the app has posted what was due. */
  hasSession(): boolean
  isForeground(): boolean
  subscribeForeground(listener: () => void): Unsubscribe
  subscribeDayChange(listener: () => void): Unsubscribe
  subscribeRetry(listener: (retry: RecurringRetry) => void): Unsubscribe
  subscribeHealth(listener: () => void): Unsubscribe
  /** Calls back when the first download of a connection is through. */
  subscribeDownload(listener: () => void): Unsubscribe
  setTimer(callback: () => void, ms: number): Timer
  clearTimer(timer: Timer): void
  log(text: string, error: unknown): void
}

/** Starts passes on its own whenever one may post something new. */
export function createRecurringTriggers<Timer>(deps: Dependencies<Timer>) {
  let subscriptions: Unsubscribe[] | null = null
  let retry: { timer: Timer } | null = null
  /** While the device listens, everything waits for the pass that follows. */
  let listening: Promise<void> | null = null

  const armed = () => subscriptions !== null

  async function fireAfter(reason: Return): Promise<void> {
    if (!armed() || !deps.canRun()) return
    const mine = deps.listenFirst({ wasAway: reason !== 'start' }).catch(logFailure(reason))
    listening = mine
    await mine
    // Another return has made this one pointless, or the triggers were disarmed.
    if (listening !== mine) return
    listening = null
    await fire(reason)
  }

  async function fire(reason: Reason): Promise<void> {
    if (!armed() || listening || !deps.canRun()) return
    await deps.run().catch(logFailure(reason))
    scheduleRetry()
  }

  const logFailure = (reason: Reason) => (error: unknown) =>
    deps.log(`[recurring] догон по поводу ${reason} не выполнен`, error)

  /** Keeps a timer while a template lacks a rate. In the background it lapses. */
  function scheduleRetry(): void {
    if (!armed()) return
    if (!deps.hasBlockedReason('no-rate')) cancelRetry()
    else retry ??= { timer: deps.setTimer(retryRates, NO_RATE_RETRY_MS) }
  }

  function retryRates(): void {
    retry = null
    if (deps.hasBlockedReason('no-rate') && deps.isForeground()) void fireAfter('no-rate-timer')
  }

  function cancelRetry(): void {
    if (retry) deps.clearTimer(retry.timer)
    retry = null
  }

  return {
    armed,

    /** Again, it makes up for what has come due with the data of an account. */
    arm(): void {
      subscriptions ??= [
        deps.subscribeForeground(() => void fireAfter('foreground')),
        deps.subscribeDayChange(() => void fireAfter('day-change')),
        deps.subscribeRetry((event) => {
          const helped = HELPED_BY[event]
          if (helped === 'any' || deps.hasBlockedReason(helped)) void fire(event)
        }),
        deps.subscribeHealth(scheduleRetry),
        deps.subscribeDownload(() => void fire('download')),
      ]
      scheduleRetry()
      if (deps.hasSession()) void fireAfter('start')
    },

    disarm(): void {
      const ended = subscriptions ?? []
      subscriptions = null
      listening = null
      cancelRetry()
      for (const unsubscribe of ended) unsubscribe()
    },
  }
}

const triggers = createRecurringTriggers({
  run: () => runRecurringCatchUpOnce(),
  listenFirst,
  hasBlockedReason: (reason) =>
    recurringHealth.get()?.blocked.some((block) => block.reason === reason) ?? false,
  canRun: ownerIsAtHome,
  hasSession: isAuthenticated,
  isForeground: isAppActive,
  subscribeForeground: subscribeAppForeground,
  subscribeDayChange,
  subscribeRetry: subscribeRecurringRetry,
  subscribeHealth: recurringHealth.subscribe,
  subscribeDownload: (listener) =>
    agreementCheckpoint.subscribe(() => {
      if (agreementCheckpoint.get()) listener()
    }),
  setTimer: (callback, ms) => setTimeout(callback, ms),
  clearTimer: (timer) => clearTimeout(timer),
  log: (text, error) => console.warn(text, error),
})

/** Whether the data is here to stay, and nobody but its owner is signed in. */
function ownerIsAtHome(): boolean {
  const owner = localOwner.get()
  if (owner === null || bootResult.get().outcome !== 'local') return false
  const session = currentSession.get()
  // Whoever signs out leaves their data on a phone; a browser that keeps a cookie erases it.
  return session === null ? !isWebTransport() : session.userId === owner
}

/** Lets the app post by itself whenever the owner of its data is at home. */
export const armRecurringTriggers = triggers.arm
export const disarmRecurringTriggers = triggers.disarm
