import { useEffect, useEffectEvent, useState } from 'react'
import { currentEntry, holdSteps, stepsBehind, takeBack } from '@/platform/browserSteps.web'
import { focusPlaceOf, returnFocus } from '../a11y/focusPlace'
import { addEscapeLayer } from '../page/escapeLayer.web'

/**
 * Makes an open layer behave in a browser as on phones: a step back closes it and nothing else, and
 * the focus returns to what opened it.
 */
export function useBrowserLayer(onClose: (() => void) | undefined, shown: boolean): void {
  // Taken before the layer is drawn: a field in it may focus itself at once.
  const [opener] = useState(() => focusPlaceOf(document.activeElement))
  const close = useEffectEvent(() => onClose?.())
  const isWaiting = useEffectEvent(() => !shown)

  // The dialog answers the key by itself, but not before it has the focus.
  useEffect(() => {
    if (shown) return addEscapeLayer({ kind: 'panel', close: () => close() })
  }, [shown])

  useEffect(() => {
    const entry = currentEntry()
    return holdSteps(() => {
      const steps = stepsBehind(entry, true)
      if (steps === 0 || (steps < 0 && isWaiting())) return false
      takeBack(steps, entry)
      // A step forward would open another screen under it.
      if (steps > 0) close()
      return true
    })
  }, [])

  useEffect(
    () => () => {
      // The dialog lets go of the focus once it has closed. What took it meanwhile keeps it.
      if (opener) setTimeout(returnFocus, 0, opener)
    },
    [opener],
  )
}
