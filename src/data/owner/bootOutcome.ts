import { createStore } from '@/platform/store'

/** What the start of the app found: data to show, an account still to download, or a riddle. */
export type BootOutcome = 'local' | 'awaiting-account' | 'unresolved'

/** Why the start could not tell whose data this is. */
export type BootDetail = { reason: 'ambiguous-owner' | 'foreign-rows'; owners: string[] }

type Boot = { outcome: BootOutcome | null; detail: BootDetail | null }

/** What the last start found; no outcome while it runs. */
export const bootResult = createStore<Boot>(
  { outcome: null, detail: null },
  (a, b) => a.outcome === b.outcome && sameDetail(a.detail, b.detail),
)

export function publishBootOutcome(outcome: BootOutcome, detail: BootDetail | null = null): void {
  bootResult.set({ outcome, detail })
}

function sameDetail(a: BootDetail | null, b: BootDetail | null): boolean {
  if (a === null || b === null) return a === b
  return a.reason === b.reason && a.owners.join() === b.owners.join()
}
