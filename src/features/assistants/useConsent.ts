import { useCallback, useEffect, useRef, useState } from 'react'
import {
  type ConsentRefusal,
  decideOAuthConsent,
  loadOAuthConsent,
  type ProofRefusal,
  type ReauthProof,
} from '@/services'
import { useRemoteLoad } from '@/services/useRemoteLoad'
import { forgetConsent } from '@/shell/consent/pendingConsent'
import { safeClientRedirect } from './clientRedirect'

/** How the decision ended; "left": the user has come back from the assistant. */
type End = 'leaving' | 'left' | 'bad-redirect'

/** An assistant's request for access, and the user's one decision about it. */
export function useConsent(request: string) {
  const read = useCallback(() => loadOAuthConsent(request), [request])
  const { load, reload, show } = useRemoteLoad(read)
  const [busy, setBusy] = useState<'approve' | 'deny' | null>(null)
  const [refusal, setRefusal] = useState<
    ProofRefusal | { status: 'offline' } | { status: 'failed' } | null
  >(null)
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

  // A Google window may bring its proof after the user has denied.
  const deciding = useRef(false)
  async function decide(approve: boolean, write: boolean, proof: ReauthProof | null) {
    if (deciding.current) return
    deciding.current = true
    setBusy(approve ? 'approve' : 'deny')
    setRefusal(null)
    const result = await decideOAuthConsent(request, approve, write, proof)
    if (result.status === 'redirect') return follow(result.redirectTo)
    deciding.current = false
    setBusy(null)
    if (isRefused(result)) show(result)
    else setRefusal(result)
  }

  function follow(redirectTo: string): void {
    forgetConsent()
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
    end,
    approve: (write: boolean, proof: ReauthProof) => decide(true, write, proof),
    deny: () => decide(false, false, null),
    clearRefusal: () => setRefusal(null),
  }
}

const isRefused = (result: { status: string }): result is ConsentRefusal =>
  result.status === 'refused'
