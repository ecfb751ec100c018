import { useEffect, useState } from 'react'
import type { SignInMethodsResponse } from '@/core'
import type { ApiError } from '../request/apiError'
import {
  act,
  load,
  type RemoteActionResult,
  type RemoteLoadResult,
  refusalByCode,
} from '../request/results'
import { googleServerEnabled } from './google'
import type { GoogleCredential, ReauthProof } from './reauthProof'
import { connectGoogle, fetchSignInMethods, unlinkGoogle } from './signInApi'

type MethodsChanged = { status: 'done'; methods: SignInMethodsResponse }

const unlinkRefusalOf = (error: ApiError) =>
  refusalByCode(error, {
    password_invalid: 'password',
    google_unlink_last_method: 'last-method',
    reauth_google_required: 'google-required',
  })
export type UnlinkRefusal = NonNullable<ReturnType<typeof unlinkRefusalOf>>

const connectRefusalOf = (error: ApiError) =>
  refusalByCode(error, {
    password_invalid: 'password',
    google_reauth_invalid: 'stale',
    google_nonce_expired: 'expired',
    google_already_linked: 'already-linked',
    google_subject_taken: 'taken',
    google_disabled: 'disabled',
  })
export type ConnectRefusal = NonNullable<ReturnType<typeof connectRefusalOf>>

export const loadSignInMethods = (): Promise<RemoteLoadResult<SignInMethodsResponse>> =>
  load('[sign-in-methods] способы входа не получены', fetchSignInMethods)

export const unlinkGoogleAccount = (
  proof: ReauthProof,
): Promise<RemoteActionResult<UnlinkRefusal, MethodsChanged>> =>
  act(
    '[sign-in-methods] отвязка не выполнена',
    async () => ({ status: 'done', methods: await unlinkGoogle(proof) }),
    unlinkRefusalOf,
  )

export const connectGoogleAccount = (
  credential: GoogleCredential,
  password?: string,
): Promise<RemoteActionResult<ConnectRefusal, MethodsChanged>> =>
  act(
    '[sign-in-methods] Google не привязан',
    async () => ({ status: 'done', methods: await connectGoogle(credential, password) }),
    connectRefusalOf,
  )

/** Whether there is anything to choose: the service offers Google, or the account still uses it. */
export async function signInMethodsEntryVisible(): Promise<boolean> {
  if (await googleServerEnabled()) return true
  try {
    return (await fetchSignInMethods()).google
  } catch {
    return false
  }
}

/** The same for a screen of this signed-in user; false until it is known. */
export function useSignInMethodsEntry(userId: string | null): boolean {
  const [visibleFor, setVisibleFor] = useState<string | null>(null)

  useEffect(() => {
    if (userId === null) return
    let watching = true
    void signInMethodsEntryVisible().then((visible) => {
      if (watching) setVisibleFor(visible ? userId : null)
    })
    return () => {
      watching = false
    }
  }, [userId])

  return userId !== null && visibleFor === userId
}
