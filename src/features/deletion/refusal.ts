import type { Translate } from '@/i18n'
import { ApiError, type ProofRefusal, proofRefusalOf } from '@/services'
import { ErasureUnclearError, UnsentWritesError } from '@/sync'
import { proofNotice } from '../identity/proof'

/** Why nothing was erased, or "unclear" when nobody can tell whether it was. */
export type ErasureRefusal =
  { status: 'unsent'; count: number } | { status: 'offline' | 'unclear' | 'failed' } | ProofRefusal

export function erasureRefusalOf(error: unknown): ErasureRefusal {
  if (error instanceof UnsentWritesError) return { status: 'unsent', count: error.count }
  if (error instanceof ErasureUnclearError) return { status: 'unclear' }
  if (error instanceof ApiError && error.code === 'network') return { status: 'offline' }
  return proofRefusalOf(error) ?? { status: 'failed' }
}

/** The refusal in words; null when it shows where the proof is given. */
export function refusalNotice(refusal: ErasureRefusal, t: Translate): string | null {
  switch (refusal.status) {
    case 'unsent':
      return t('deletion.personal.unsent', { count: refusal.count })
    case 'unclear':
      return t('auth.errors.network')
    case 'offline':
    case 'failed':
      return t(`deletion.${refusal.status}`)
    default:
      return proofNotice(refusal, t)
  }
}
