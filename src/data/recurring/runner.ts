import { appNow } from '@/i18n'
import { withRecurringLock } from '@/services'
import { type CatchUpResult, runRecurringCatchUp } from './catchUp'
import { markRecurringRunInterrupted, publishRecurringHealth } from './health'

type Dependencies = {
  run(today: Date): Promise<CatchUpResult>
  publish(result: CatchUpResult): void
  markInterrupted(): void
  withLock<T>(work: () => Promise<T>): Promise<T>
  now(): Date
}

/**
 * Runs one pass at a time. Calls during a pass join it and cause exactly one more, since what they
 * want posted may have come too late for it; all of them get the last pass's result.
 */
export function createRecurringRunner(deps: Dependencies) {
  let running: Promise<CatchUpResult> | null = null
  let askedAgain = false

  async function passUntilQuiet(start: Date): Promise<CatchUpResult> {
    try {
      for (let today = start; ; today = deps.now()) {
        askedAgain = false
        const result = await pass(today)
        if (!askedAgain) return result
      }
    } finally {
      running = null
    }
  }

  async function pass(today: Date): Promise<CatchUpResult> {
    try {
      const result = await deps.withLock(() => deps.run(today))
      deps.publish(result)
      return result
    } catch (error) {
      deps.markInterrupted()
      throw error
    }
  }

  return function runOnce(today = deps.now()): Promise<CatchUpResult> {
    askedAgain = true
    running ??= passUntilQuiet(today)
    return running
  }
}

/** Posts what the owner's automatic templates owe: the only way to start a pass. */
export const runRecurringCatchUpOnce = createRecurringRunner({
  run: runRecurringCatchUp,
  publish: publishRecurringHealth,
  markInterrupted: markRecurringRunInterrupted,
  withLock: withRecurringLock,
  now: appNow,
})

/** How long the start of the app waits for its pass. */
const START_WAIT_MS = 2_000

/**
 * The pass that belongs to the start. On a network that leads nowhere it may ask for old rates much
 * longer than anybody would wait; it then goes on beside the screens.
 */
export async function catchUpAtStart(today: Date): Promise<void> {
  const pass = runRecurringCatchUpOnce(today).catch((error: unknown) => {
    console.warn('[recurring] догон при старте не выполнен', error)
  })
  let timer: ReturnType<typeof setTimeout> | undefined
  const patience = new Promise((resolve) => {
    timer = setTimeout(resolve, START_WAIT_MS)
  })
  await Promise.race([pass, patience])
  clearTimeout(timer)
}
