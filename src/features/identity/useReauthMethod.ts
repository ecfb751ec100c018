import { useEffect, useState } from 'react'
import { loadSignInMethods } from '@/services'
import { type ReauthMethod, reauthMethodOf } from './proof'

/** How the signed-in user can prove who they are; a `refusal` that wants Google settles the matter. */
export function useReauthMethod(refusal: { status: string } | null): ReauthMethod | 'checking' {
  const [method, setMethod] = useState<ReauthMethod | 'checking'>('checking')
  if (refusal?.status === 'google-required' && method !== 'google') setMethod('google')

  useEffect(() => {
    let asking = true
    void askService().then((found) => {
      if (asking) setMethod((current) => (current === 'google' ? current : found))
    })
    return () => {
      asking = false
    }
  }, [])

  return method
}

async function askService(): Promise<ReauthMethod> {
  const methods = await loadSignInMethods()
  if (methods.status === 'ready') return reauthMethodOf(methods.data)
  console.warn('[reauth] способы входа не получены', methods.status)
  return reauthMethodOf(null)
}
