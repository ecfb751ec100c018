import { useLayoutEffect, useRef, useState } from 'react'
import { inOnePiece } from '@/platform/inOnePiece'
import { useGone } from '@/platform/useGone'
import { useRefusal } from './useRefusal'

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
  const { refusal, refuse: tell, forget } = useRefusal<Refusal<Place | 'form'>>()
  const running = useRef(false)
  const [run, setRun] = useState({ busy: false })
  // Not earlier: what a save closes may hear another press before it has gone.
  useLayoutEffect(() => {
    if (!run.busy) running.current = false
  }, [run])
  const gone = useGone()

  /** Tells what is wrong, at its place. */
  const refuse = (text: string, place: Place | 'form' = 'form') => tell({ place, text })

  async function save(
    write: () => Promise<unknown>,
    { place, failed = failedText }: { place?: Place | undefined; failed?: FailedText } = {},
  ): Promise<void> {
    // A question may be answered after its form has gone: another device has deleted the record.
    if (running.current || gone.current) return
    running.current = true
    setRun({ busy: true })
    forget()
    try {
      await inOnePiece(write)
      if (!gone.current) onSaved()
    } catch (failure) {
      refuse(typeof failed === 'string' ? failed : failed(failure), place)
    } finally {
      setRun({ busy: false })
    }
  }

  return {
    refuse,
    save,
    /** For the button of a save that takes long enough to be noticed. */
    busy: run.busy,
    /** What is wrong at a place of the form, by default with the form as a whole. */
    errorAt: (place: Place | 'form' = 'form') =>
      refusal?.place === place ? refusal.text : undefined,
    forget,
  }
}
