import { createStore, useStore } from '@/platform/store'
import type { RecurringBlock, RecurringBlockReason } from './blocks'

/** How the last pass over the automatic templates went. */
export type RecurringHealth = {
  blocked: readonly RecurringBlock[]
  /** False when the pass did not get through all templates. */
  completed: boolean
}

const health = createStore<RecurringHealth | null>(
  null,
  (a, b) => a !== null && b !== null && signature(a) === signature(b),
)

/** What the user would notice: not when a template was found stuck, nor the log's words for it. */
function signature({ completed, blocked }: RecurringHealth): string {
  const blocks = blocked.map(({ templateId, reason, stuckAt }) =>
    [templateId, reason, stuckAt].join(':'),
  )
  return `${completed}|${blocks.sort().join()}`
}

/** Null until the first pass has ended. */
export const recurringHealthSnapshot = health.get
export const subscribeRecurringHealth = health.subscribe
export const useRecurringHealth = (): RecurringHealth | null => useStore(health)

export const publishRecurringHealth = ({ blocked, completed }: RecurringHealth): void =>
  health.set({ blocked, completed })

/** A pass failed: what is known of the templates stays. */
export const markRecurringRunInterrupted = (): void =>
  health.set({ blocked: health.get()?.blocked ?? [], completed: false })

/** From template id to what blocks it. */
export const blockedIndex = (
  value: RecurringHealth | null,
): ReadonlyMap<string, RecurringBlockReason> =>
  new Map(value?.blocked.map(({ templateId, reason }) => [templateId, reason]))
