import { useEffect, useRef, useState } from 'react'

/** How long a live region stays empty before the same text is put into it once more. */
export const REARM_MS = 150

// Kept for as long as the app runs: what the user has been told of is no news to a new bar.
let known: ReadonlySet<string> | null = null
let lastList: string | null = null

/** Counts the ids that were not there before; the first list holds no news. */
export function observeRejections(
  before: ReadonlySet<string> | null,
  ids: readonly string[],
): { known: ReadonlySet<string>; fresh: number } {
  const fresh = before ? ids.filter((id) => !before.has(id)).length : 0
  return { known: new Set(ids), fresh }
}

/**
 * Whether the bar's text stands in its live region: from the arrival of new refusals until the list
 * changes without any. `ids` is null while the journal is not loaded.
 */
export function useRejectionAnnouncement(ids: readonly string[] | null): boolean {
  const [announced, setAnnounced] = useState(false)
  const announcedCount = useRef<number | null>(null)
  const list = ids && [...ids].sort().join('|')

  useEffect(() => {
    if (list === null || list === lastList) return
    lastList = list
    const current = list === '' ? [] : list.split('|')
    const seen = observeRejections(known, current)
    known = seen.known

    const announce = (count: number | null) => {
      announcedCount.current = count
      setAnnounced(count !== null)
    }
    if (seen.fresh === 0) return announce(null)
    if (announcedCount.current !== current.length) return announce(current.length)

    // One entry left and another came: the text is the same, and only a change is read out.
    announce(null)
    const timer = setTimeout(() => announce(current.length), REARM_MS)
    return () => clearTimeout(timer)
  }, [list])

  return announced
}
