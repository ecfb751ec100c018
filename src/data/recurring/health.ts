import { createStore } from '@/platform/store'
import type { RecurringBlock, RecurringBlockReason } from './blocks'

/** How the last pass over the automatic templates went. */
type RecurringHealth = {
  blocked: readonly RecurringBlock[]
  /** False when the pass did not get through all templates. */
  completed: boolean
}

/** Null until the first pass has ended. */
export const recurringHealth = createStore<RecurringHealth | null>(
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

export const publishRecurringHealth = ({ blocked, completed }: RecurringHealth): void =>
  recurringHealth.set({ blocked, completed })

/** A pass failed: what is known of the templates stays. */
export const markRecurringRunInterrupted = (): void =>
  recurringHealth.set({ blocked: recurringHealth.get()?.blocked ?? [], completed: false })

/** From template id to what blocks it. */
export const blockedIndex = (
  value: RecurringHealth | null,
): ReadonlyMap<string, RecurringBlockReason> =>
  new Map(value?.blocked.map(({ templateId, reason }) => [templateId, reason]))
