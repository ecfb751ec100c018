import { useEffect, useState } from 'react'

/** How long a live region stays empty before the same text is put into it once more. */
export const REARM_MS = 150

// Kept for as long as the app runs: what the user has been told of is no news to a new bar.
let known: ReadonlySet<string> | null = null
let lastList: string | null = null

/** Counts the ids that were not there before; the first list holds no news. */
function observeRejections(
  before: ReadonlySet<string> | null,
  ids: readonly string[],
): { known: ReadonlySet<string>; fresh: number } {
  const fresh = before ? ids.filter((id) => !before.has(id)).length : 0
  return { known: new Set(ids), fresh }
}

const listOf = (ids: readonly string[]): string => [...ids].sort().join('|')
const idsIn = (list: string): string[] => (list === '' ? [] : list.split('|'))

/** Decides for one bar, list by list, whether its text is announced. */
export function createAnnouncer(setAnnounced: (announced: boolean) => void) {
  /** The number in the text that was announced last. */
  let told: number | null = null

  function tell(count: number | null): void {
    told = count
    setAnnounced(count !== null)
  }

  /** Takes in the next list; returns what to do before another one. */
  return (list: string): (() => void) | undefined => {
    if (list === lastList) return
    lastList = list
    const ids = idsIn(list)
    const seen = observeRejections(known, ids)
    known = seen.known

    if (seen.fresh === 0) tell(null)
    else if (told !== ids.length) tell(ids.length)
    else {
      // One entry left and another came: the text is the same, and only a change is read out.
      tell(null)
      const timer = setTimeout(() => tell(ids.length), REARM_MS)
      return () => clearTimeout(timer)
    }
  }
}

/**
 * Whether the bar's text stands in its live region: from the arrival of new refusals until the list
 * changes without any. `ids` is null while the journal is not loaded.
 */
export function useRejectionAnnouncement(ids: readonly string[] | null): boolean {
  const [announced, setAnnounced] = useState(false)
  const [take] = useState(() => createAnnouncer(setAnnounced))
  const list = ids && listOf(ids)
  useEffect(() => (list === null ? undefined : take(list)), [list, take])
  return announced
}
