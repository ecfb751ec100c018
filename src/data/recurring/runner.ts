import { appNow } from '@/i18n'
import { waitAtMost } from '@/platform/patience'
import { repeatingFlight } from '@/platform/singleFlight'
import { withRecurringLock } from '@/services'
import { runRecurringCatchUp } from './catchUp'
import { markRecurringRunInterrupted, publishRecurringHealth } from './health'

/**
 * Posts what the owner's automatic templates owe: the only way to start a pass. A call during a pass
 * causes one more, since what it wants posted may have come too late for the first.
 */
export const runRecurringCatchUpOnce = repeatingFlight(async () => {
  try {
    const result = await withRecurringLock(() => runRecurringCatchUp(appNow()))
    publishRecurringHealth(result)
    return result
  } catch (error) {
    markRecurringRunInterrupted()
    throw error
  }
})

/** How long the start of the app waits for its pass. */
const START_WAIT_MS = 2_000

/**
 * The pass that belongs to the start. On a network that leads nowhere it may ask for old rates much
 * longer than anybody would wait; it then goes on beside the screens.
 */
export async function catchUpAtStart(): Promise<void> {
  const pass = runRecurringCatchUpOnce().catch((error: unknown) => {
    console.warn('[recurring] догон при старте не выполнен', error)
  })
  await waitAtMost(START_WAIT_MS, pass)
}
