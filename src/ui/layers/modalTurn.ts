import { useEffect, useState } from 'react'
import { platformName } from '@/platform/device'
import { createStore, useStore } from '@/platform/store'

/** How long an iPhone takes to let a modal go; a layer that is gone can't be told of it. */
const DISMISSAL_MS = 600

const closing = createStore(0)

/**
 * Whether a layer may show. An iPhone refuses a modal while another is closing, and React Native
 * then takes the refused one for shown: the next one waits for its turn.
 */
export function useModalTurn(): boolean {
  const isFree = useStore(closing) === 0
  const [shown, setShown] = useState(isFree)
  if (isFree && !shown) setShown(true)
  useEffect(() => {
    if (platformName !== 'ios') return
    return () => {
      closing.set(closing.get() + 1)
      setTimeout(() => closing.set(closing.get() - 1), DISMISSAL_MS)
    }
  }, [])
  return shown
}
