import { useRef, useState } from 'react'
import type { ScrollView } from 'react-native'
import { useGone } from '@/platform/useGone'

/** What is wrong, and where in the form to say so. */
type Refusal<Place> = { place: Place; text: string }

/** What to tell when a write fails. */
type FailedText = string | ((failure: unknown) => string)

/**
 * A form's way to save: it says what was wrong, one save runs at a time, and `onSaved` closes the
 * form unless it has been left meanwhile. `failedText` is told when a write fails.
 */
export function useSaving<Place extends string = 'form'>(
  onSaved: () => void,
  failedText: FailedText,
) {
  const [refusal, setRefusal] = useState<Refusal<Place | 'form'> | null>(null)
  const scroll = useRef<ScrollView>(null)
  const running = useRef(false)
  const [busy, setBusy] = useState(false)
  const gone = useGone()

  /**
   * Tells what is wrong, and scrolls back to it: the buttons may stand far below. What is told at
   * the "end" of the form stands beside them.
   */
  function refuse(text: string, place: Place | 'form' = 'form'): void {
    setRefusal({ place, text })
    if (place !== 'end') scroll.current?.scrollTo({ y: 0 })
  }

  async function save(
    write: () => Promise<unknown>,
    { place, failed = failedText }: { place?: Place | undefined; failed?: FailedText } = {},
  ): Promise<void> {
    if (running.current) return
    running.current = true
    setBusy(true)
    setRefusal(null)
    try {
      await write()
      if (!gone.current) onSaved()
    } catch (failure) {
      refuse(typeof failed === 'string' ? failed : failed(failure), place)
    } finally {
      running.current = false
      setBusy(false)
    }
  }

  return {
    /** For the form's scroll view. */
    scroll,
    refuse,
    save,
    /** For the button of a save that takes long enough to be noticed. */
    busy,
    /** What is wrong at a place of the form, by default with the form as a whole. */
    errorAt: (place: Place | 'form' = 'form') =>
      refusal?.place === place ? refusal.text : undefined,
    /** What was found wrong may be so no longer after a change. */
    forget: () => setRefusal(null),
  }
}
