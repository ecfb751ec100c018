/*
 * Checks that a signed-in person can prove anew to be the account's owner. `checkProof` returns
 * nothing on success and throws a refusal otherwise, so callers must run it before they change
 * anything.
 */
import type { z } from 'zod'
import {
  PASSWORD_INVALID,
  PASSWORD_REQUIRED,
  type reauthProofSchema,
  type sessionRevokeProofSchema,
} from '@/core'
import type { Account } from './accounts'
import { refuse } from './endpoints'
import { type Google, refuseGoogle } from './google'

export type Proof = z.output<typeof reauthProofSchema> | z.output<typeof sessionRevokeProofSchema>

/** Refuses unless the proof shows that the account's owner is there: by password if it has one. */
export function checkProof(google: Google, account: Account, proof: Proof = {}): void {
  // A missing proof counts as an empty one and ends in the refusal that names the required kind.
  if (account.password === null) {
    if (!('google' in proof)) refuseGoogle('reauth_google_required')
    else if (
      google.userOf(proof.google, 'reauth', 'google_reauth_invalid').subject !==
      account.google?.subject
    ) {
      refuseGoogle('google_reauth_invalid')
    }
    return
  }
  if ('google' in proof) refuseGoogle('reauth_password_required')
  else if (proof.password === undefined) refuse(403, PASSWORD_REQUIRED)
  else if (proof.password !== account.password) refuse(403, PASSWORD_INVALID)
}
