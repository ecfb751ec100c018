import { subscribeAppForeground } from '@/platform/foreground'
import { createListeners } from '@/platform/listeners'
import { appNow } from './clock'
import { dayBeginMs } from './localDays'

/** Timers may fire a little early; a second past midnight is surely the new day. */
const AFTER_MIDNIGHT_MS = 1000

/** Timers stand still while a computer sleeps, so one that is set for midnight may come hours late. */
const MAX_WAIT_MS = 60_000

/** Milliseconds to the next local midnight; a day with a clock change has 23 or 25 hours. */
export function msUntilNextDay(moment: Date): number {
  const midnight = new Date(moment.getFullYear(), moment.getMonth(), moment.getDate() + 1)
  return midnight.getTime() - moment.getTime()
}

/** Tells its listeners, with the moment it was noticed, that the day is another one. */
type DayChangeSource = { subscribe(listener: (now: Date) => void): () => void }

type Dependencies<Timer> = {
  now(): Date
  dayKey(moment: Date): number
  msUntilNextDay(moment: Date): number
  setTimer(callback: () => void, ms: number): Timer
  clearTimer(timer: Timer): void
  /** Events after which the day may be another one though no timer fired. */
  subscribeWake(callback: () => void): () => void
}

/** A source that keeps a timer only while someone listens. */
export function createDayChangeSource<Timer>(deps: Dependencies<Timer>): DayChangeSource {
  const listeners = createListeners<[now: Date]>()
  let watch: { day: number; timer: Timer; endWake: () => void } | null = null

  const timerFrom = (now: Date) =>
    deps.setTimer(check, Math.min(deps.msUntilNextDay(now) + AFTER_MIDNIGHT_MS, MAX_WAIT_MS))

  function check() {
    if (!watch) return
    const now = deps.now()
    const day = deps.dayKey(now)
    deps.clearTimer(watch.timer)
    watch.timer = timerFrom(now)
    if (day === watch.day) return
    watch.day = day
    listeners.tell(now)
  }

  function arm() {
    const now = deps.now()
    watch = { day: deps.dayKey(now), timer: timerFrom(now), endWake: deps.subscribeWake(check) }
  }

  function disarm() {
    if (!watch) return
    deps.clearTimer(watch.timer)
    watch.endWake()
    watch = null
  }

  return {
    subscribe(listener) {
      const remove = listeners.add(listener)
      if (!watch) arm()
      return () => {
        remove()
        if (listeners.count() === 0) disarm()
      }
    },
  }
}

const dayChanges = createDayChangeSource({
  now: appNow,
  dayKey: dayBeginMs,
  msUntilNextDay,
  setTimer: (callback, ms) => setTimeout(callback, ms),
  clearTimer: (timer) => clearTimeout(timer),
  subscribeWake: subscribeAppForeground,
})

/**
 * Calls back whenever the user's calendar day has changed, be it only that it begins at another
 * moment after a flight; returns the unsubscribe.
 */
export const subscribeDayChange = dayChanges.subscribe
