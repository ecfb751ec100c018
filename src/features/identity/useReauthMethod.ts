import { useCallback, useEffect, useState } from 'react'
import { errorName } from '@/platform/errorText'
import { fetchSignInMethods } from '@/services'
import { type ReauthMethod, reauthMethodOf } from './proof'

/**
 * How the signed-in user can prove who they are; the service is asked each time it gets `enabled`.
 * Once it has refused another proof, `requireGoogle` settles the matter.
 */
export function useReauthMethod(enabled = true): {
  method: ReauthMethod | 'checking'
  requireGoogle: () => void
} {
  const [method, setMethod] = useState<ReauthMethod | 'checking'>('checking')

  useEffect(() => {
    if (!enabled) return
    let asking = true
    setMethod('checking')
    void askService().then((found) => {
      if (asking) setMethod((current) => (current === 'google' ? current : found))
    })
    return () => {
      asking = false
    }
  }, [enabled])

  return { method, requireGoogle: useCallback(() => setMethod('google'), []) }
}

async function askService(): Promise<ReauthMethod> {
  try {
    return reauthMethodOf(await fetchSignInMethods())
  } catch (error) {
    console.warn('[reauth] способы входа не получены', errorName(error))
    return reauthMethodOf(null)
  }
}
