import type { SignInMethodsResponse } from '@/core'
import type { Translate } from '@/i18n'
import type { ProofRefusal } from '@/services'
import { rateLimitText } from './errorTexts'

/*
 * Before a sensitive action the signed-in user proves who they are. Only the service judges the
 * proof; here it is asked for, and its refusal explained.
 */

export type ReauthMethod = 'password' | 'google'

/** Whoever has a password proves with it. When nobody can tell, the service will ask for Google. */
export const reauthMethodOf = (methods: SignInMethodsResponse | null): ReauthMethod =>
  methods?.google && !methods.password ? 'google' : 'password'

/** Nothing is trimmed: a password may be all spaces. */
export const passwordReady = (password: string): boolean => password !== ''

/** Whether the user has typed the name of the shared budget that they are about to delete. */
export const spaceNameConfirmed = (typed: string, name: string): boolean =>
  typed.trim() !== '' && typed.trim() === name.trim()

/** What a screen itself has to tell of a refusal; the others show where the proof is given. */
export const proofNotice = (refusal: ProofRefusal, t: Translate): string | null =>
  refusal.status === 'limited' || refusal.status === 'password-only'
    ? proofRefusalText(refusal, t)
    : null

export function proofRefusalText(refusal: ProofRefusal, t: Translate): string {
  switch (refusal.status) {
    case 'password':
      return t('sessions.passwordInvalid')
    case 'password-required':
      return t('mcp.proof.passwordRequired')
    case 'password-only':
      return t('mcp.proof.passwordOnly')
    case 'google-required':
      return t('auth.reauth.googleHint')
    case 'google-stale':
      return t('auth.reauth.googleStale')
    case 'google-expired':
      return t('auth.google.nonceExpired')
    case 'limited':
      return rateLimitText(refusal.retryAfterSec, t)
  }
}
