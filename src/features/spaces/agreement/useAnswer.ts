import { useEffect, useEffectEvent, useState } from 'react'
import type { Load } from '@/data/live/load'

/**
 * The device's answer to a question that takes several reads. It is asked anew whenever `about` is
 * another object; null before the first answer, and after a failure.
 */
export function useAnswer<About extends object, Answer>(
  about: About,
  ask: (about: About) => Promise<Answer | null>,
): Answer | null {
  const [answer, setAnswer] = useState<Answer | null>(null)
  const askNow = useEffectEvent(ask)
  useEffect(() => {
    // A late answer must not take the place of a newer one.
    let wanted = true
    const settle = (found: Answer | null) => {
      if (wanted) setAnswer(found)
    }
    askNow(about).then(settle, () => settle(null))
    return () => {
      wanted = false
    }
  }, [about])
  return answer
}

/** Rows whose change is a reason to ask again; null while they load. */
export const rowsOf = <Rows>(load: Load<Rows>): Rows | null =>
  load.status === 'ready' ? load.value : null
