import type { SessionView } from '@/core'
import type { ApiError } from '../request/apiError'
import {
  act,
  done,
  load,
  type RemoteActionResult,
  type RemoteLoadResult,
  refusalByCode,
} from '../request/results'
import { listSessions, revokeOtherSessions, revokeSession } from './dataApi'
import type { ReauthProof } from './reauthProof'

const sessionRefusalOf = (error: ApiError) =>
  refusalByCode(error, {
    password_invalid: 'password',
    reauth_google_required: 'google-required',
    google_reauth_invalid: 'google-stale',
    google_nonce_expired: 'google-expired',
  })
export type SessionRefusal = NonNullable<ReturnType<typeof sessionRefusalOf>>

export const loadSessions = (): Promise<RemoteLoadResult<SessionView[]>> =>
  load('[sessions] список не получен', listSessions)

export const endSession = (
  sessionId: string,
  proof: ReauthProof,
): Promise<RemoteActionResult<SessionRefusal>> =>
  act(NOT_ENDED, () => done(revokeSession(sessionId, proof)), sessionRefusalOf)

export const endOtherSessions = (proof: ReauthProof): Promise<RemoteActionResult<SessionRefusal>> =>
  act(NOT_ENDED, () => done(revokeOtherSessions(proof)), sessionRefusalOf)

const NOT_ENDED = '[sessions] завершение не выполнено'
