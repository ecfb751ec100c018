import type { KavroPowerSyncDatabase } from '@/data/database'
import { checkpointAfterErasure } from '@/data/database/preparation'
import { createPromiseChain } from '@/platform/promiseChain'

type WatchParts = {
  /** Takes erased personal writes off the upload queue. */
  purge(): Promise<{ epoch: number; purged: number }>
  /** Removes personal content from the journal of refusals; gives the number of entries. */
  redactJournal(): Promise<number>
  /** The last epoch whose traces were removed; null for none. */
  loadScrubbed(): Promise<number | null>
  saveScrubbed(epoch: number): Promise<void>
  /** Calls back once, after the next download has been applied. */
  onNextApply(callback: () => void): void
  scrubDb: KavroPowerSyncDatabase
}

/** Cleans up after an erasure of personal data that another device has made. */
export function createEpochWatch(parts: WatchParts): { check(): Promise<void> } {
  const inTurn = createPromiseChain()

  async function run(): Promise<void> {
    const { epoch, purged } = await parts.purge()
    if (epoch > ((await parts.loadScrubbed()) ?? 0)) await removeTraces(epoch)
    // The download removes the rows themselves, and leaves them in the log once more.
    if (purged > 0) parts.onNextApply(() => void scrub())
  }

  async function removeTraces(epoch: number): Promise<void> {
    console.warn(`[sync] эпоха личных данных ${epoch}: очистка доехала, затирание журнала и -wal`)
    const redacted = await parts.redactJournal()
    if (redacted > 0) {
      console.warn(`[sync] журнал отказов: стёрто тел личных записей ${redacted}`)
    }
    if (await scrub()) await parts.saveScrubbed(epoch)
  }

  async function scrub(): Promise<boolean> {
    try {
      await checkpointAfterErasure(parts.scrubDb)
      return true
    } catch (error) {
      console.error('[db] затирание после очистки не выполнено', error)
      return false
    }
  }

  return {
    /** Runs after the runs asked for before, and never fails. */
    check: () =>
      inTurn(run).catch((error: unknown) => {
        console.error('[sync] проверка эпохи личных данных не выполнена', error)
      }),
  }
}
