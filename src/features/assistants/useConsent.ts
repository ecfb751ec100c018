import { useCallback, useEffect, useRef, useState } from 'react'
import { useGone } from '@/platform/useGone'
import {
  decideOAuthConsent,
  loadOAuthConsent,
  type ProofRefusal,
  type ReauthProof,
  useRemoteLoad,
  withSecondLook,
} from '@/services'
import { forgetConsent } from '@/shell/consent/pendingConsent'
import { safeClientRedirect } from './clientRedirect'

/**
 * How the decision ended; "left": the user has come back from the assistant; "answer-lost": it was
 * saved, but the service's word of where to go with it never came.
 */
type End = 'leaving' | 'left' | 'bad-redirect' | 'answer-lost'

type Decision =
  Awaited<ReturnType<typeof decideOAuthConsent>> | { status: 'answer-lost' | 'unclear' }

/** A request takes one decision: once it can't be read any more, the decision has arrived. */
const send = (...decision: Parameters<typeof decideOAuthConsent>): Promise<Decision> =>
  withSecondLook<Decision>(decideOAuthConsent(...decision), async () => {
    const found = await loadOAuthConsent(decision[0])
    if (found.status === 'ready') return null
    if (found.status !== 'refused') return { status: 'unclear' }
    return found.reason === 'unavailable' ? found : { status: 'answer-lost' }
  })

/** An assistant's request for access, and the user's one decision about it. */
export function useConsent(request: string) {
  const read = useCallback(() => loadOAuthConsent(request), [request])
  const { load, reload, show } = useRemoteLoad(read)
  const [busy, setBusy] = useState<'approve' | 'deny' | null>(null)
  const [refusal, setRefusal] = useState<ProofRefusal | null>(null)
  const [failure, setFailure] = useState<'offline' | 'failed' | 'unclear' | null>(null)
  const [end, setEnd] = useState<End | null>(null)

  // Whatever the reason, a refused request is over; only a service that is out may answer it later.
  const isOver = load.status === 'refused' && load.reason !== 'unavailable'
  useEffect(() => {
    if (isOver) forgetConsent()
  }, [isOver])

  useEffect(() => {
    const comeBack = () => setEnd((current) => (current === 'leaving' ? 'left' : current))
    window.addEventListener('pageshow', comeBack)
    return () => window.removeEventListener('pageshow', comeBack)
  }, [])

  const gone = useGone()
  // A Google window may bring its proof after the user has denied.
  const deciding = useRef(false)
  async function decide(approve: boolean, write: boolean, proof: ReauthProof | null) {
    if (deciding.current) return
    deciding.current = true
    setBusy(approve ? 'approve' : 'deny')
    clearRefusal()
    const result = await send(request, approve, write, proof)
    if (result.status === 'redirect') return follow(result.redirectTo)
    deciding.current = false
    setBusy(null)
    switch (result.status) {
      case 'refused':
        return show(result)
      case 'answer-lost':
        forgetConsent()
        return setEnd('answer-lost')
      case 'offline':
      case 'failed':
      case 'unclear':
        return setFailure(result.status)
      default:
        return setRefusal(result)
    }
  }

  function clearRefusal(): void {
    setRefusal(null)
    setFailure(null)
  }

  function follow(redirectTo: string): void {
    forgetConsent()
    // Whoever has turned away meanwhile stays where they are.
    if (gone.current) return
    const address = safeClientRedirect(redirectTo)
    setEnd(address ? 'leaving' : 'bad-redirect')
    if (address) window.location.assign(address)
    else console.warn('[mcp-consent] адрес возврата отвергнут')
  }

  return {
    load,
    reload,
    busy,
    refusal,
    failure,
    end,
    approve: (write: boolean, proof: ReauthProof) => decide(true, write, proof),
    deny: () => decide(false, false, null),
    clearRefusal,
  }
}
