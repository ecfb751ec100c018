import { useEffect, useEffectEvent } from 'react'
import { useCloseScreen } from '../navigation/useCloseScreen'

/**
 * Stands for pages that this build doesn't have: their links lead home. An app that runs already
 * stays where the user was.
 */
export function HomeRedirect() {
  const close = useEffectEvent(useCloseScreen())
  useEffect(() => close(), [])
  return null
}
