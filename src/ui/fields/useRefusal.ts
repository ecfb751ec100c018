import { useEffect, useState } from 'react'

/**
 * What a form finds wrong. Told again it goes for one redraw and appears anew: so it is read out and
 * scrolled to once more.
 */
export function useRefusal<Refusal>() {
  const [told, setTold] = useState<{ refusal: Refusal } | null>(null)
  const [shown, setShown] = useState(told)
  useEffect(() => setShown(told), [told])
  return {
    refusal: told !== null && told === shown ? told.refusal : null,
    refuse: (refusal: Refusal) => setTold({ refusal }),
    /** What was found wrong may be so no longer after a change. */
    forget: () => setTold(null),
  }
}
