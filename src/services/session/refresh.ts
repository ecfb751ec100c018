import {
  ACCOUNT_DELETED,
  API_PATHS,
  apiErrorMessages,
  isAccountDeletedBody,
  ROTATION_ATTEMPT_HEADER,
  tokenPairResponseSchema,
  webRefreshResultResponseSchema,
} from '@/core'
import { createListeners } from '@/platform/listeners'
import {
  ApiError,
  nativeClientHeaders,
  refusalByStatus,
  sessionChangedError,
} from '../request/apiError'
import { type RawResponse, rawFetch } from '../request/rawFetch'
import {
  attemptIsRepeated,
  beginRotationAttempt,
  endRotationAttempt,
  rotationAttemptBinding,
} from '../request/rotationAttempt'
import { isWebTransport } from '../request/runtime'
import { readDbOwner } from '../web/browserState'
import { webRefreshRequest } from '../web/cookieTransport'
import { signalAccountDeleted } from './accountDeletedNotice'
import {
  type AuthSession,
  clearSession,
  currentSession,
  sessionGeneration,
  setRotatedSession,
} from './session'
import { markSignedOut } from './signedOutNotice'

type Rotation = { generation: number; outcome: Promise<AuthSession> }

let inFlight: Rotation | null = null
/** What a browser's start has asked of the service without waiting for the answer. */
let begun: { generation: number; answer: Promise<RawResponse> } | null = null
/** The token of an answer that got lost at first. */
let lateToken: string | null = null
let holdsDataOf = async (_userId: string): Promise<boolean> => true
const foreignRefresh = createListeners()

/** Calls back when the browser's cookie turns out to belong to another user than this tab's. */
export const subscribeForeignRefresh = foreignRefresh.add

/** A working access token in place of `failedToken`; calls that fail together share one rotation. */
export async function ensureFreshAccessToken(
  failedToken: string | null,
  generation = sessionGeneration(),
): Promise<string> {
  const session = currentSession.get()
  if (!session) throw new ApiError('session_expired', 401, ['no session'])
  // Another caller has rotated meanwhile.
  if (failedToken !== null && failedToken !== session.accessToken) return session.accessToken

  const rotation =
    inFlight?.generation === generation ? inFlight : startRotation(session, generation)
  return (await rotation.outcome).accessToken
}

/** Leaves an answer that is still on its way to the session's first renewal. */
export function leaveToRenewal(answer: Promise<RawResponse>): void {
  begun = { generation: sessionGeneration(), answer }
}

/** Whether a renewed token may have expired before it arrived, so that it deserves another renewal. */
export const cameLate = (token: string | null): boolean => token !== null && token === lateToken

/** Has the app tell whether the device's data belongs to an account. */
export function setDataCheck(check: typeof holdsDataOf): void {
  holdsDataOf = check
}

/**
 * Ends the session of an account that is gone; always throws. The device's data goes with it, but
 * not what is still somebody else's because the sign-in isn't settled.
 */
export async function endDeletedAccount(body: unknown, generation: number): Promise<never> {
  const userId = currentSession.get()?.userId
  const takesData = userId === undefined || (await holdsDataOf(userId))
  if (sessionGeneration() !== generation) throw sessionChangedError()
  if (takesData) signalAccountDeleted()
  else markSignedOut()
  await clearSession()
  throw new ApiError(ACCOUNT_DELETED, 401, apiErrorMessages(body))
}

/** Ends a session that the service no longer knows, and tells the user; always throws. */
export async function endExpiredSession(body: unknown): Promise<never> {
  // First, so that whoever watches the session knows why it ends.
  markSignedOut()
  await clearSession()
  throw new ApiError('session_expired', 401, apiErrorMessages(body))
}

function startRotation(session: AuthSession, generation: number): Rotation {
  const rotation = {
    generation,
    outcome: rotate(session, generation).finally(() => {
      // A newer session's rotation may have taken the place.
      if (inFlight === rotation) inFlight = null
    }),
  }
  inFlight = rotation
  return rotation
}

async function rotate(session: AuthSession, generation: number): Promise<AuthSession> {
  const web = isWebTransport()
  const early = await takeBegun(generation)
  const response =
    early ?? (await (web ? webRefreshRequest() : sendRefreshToken(session.refreshToken)))
  if (sessionGeneration() !== generation) throw sessionChangedError()

  const { status, ok, body } = response
  if (status === 401) {
    return isAccountDeletedBody(body)
      ? endDeletedAccount(body, generation)
      : endExpiredSession(body)
  }
  if (!ok) throw refusalByStatus(web ? API_PATHS.webRefresh : API_PATHS.refresh, response)
  const isLate = early !== null || attemptIsRepeated()
  const accept = web ? acceptCookieRefresh : acceptTokenPair
  const rotated = await accept(session, body, generation)
  if (isLate) lateToken = rotated.accessToken
  return rotated
}

/** The answer that the start has left, if it has come at all. */
async function takeBegun(generation: number): Promise<RawResponse | null> {
  if (begun?.generation !== generation) return null
  const { answer } = begun
  begun = null
  const response = await answer
  return response.status === 0 ? null : response
}

async function sendRefreshToken(refreshToken: string | undefined): Promise<RawResponse> {
  if (!refreshToken) return { status: 401, ok: false, body: null }
  const attempt = await beginRotationAttempt(rotationAttemptBinding(refreshToken))
  return rawFetch(API_PATHS.refresh, {
    method: 'POST',
    body: { refreshToken },
    headers: { ...nativeClientHeaders(), [ROTATION_ATTEMPT_HEADER]: attempt },
  })
}

async function acceptTokenPair(
  session: AuthSession,
  body: unknown,
  generation: number,
): Promise<AuthSession> {
  const { accessToken, refreshToken } = tokenPairResponseSchema.parse(body)
  const rotated = { ...session, accessToken, refreshToken }
  const outcome = await setRotatedSession(generation, rotated)
  if (outcome === 'changed') throw sessionChangedError()
  // While the device still stores the old token, its next rotation must repeat this attempt.
  if (outcome === 'stored') await endRotationAttempt()
  return rotated
}

async function acceptCookieRefresh(
  session: AuthSession,
  body: unknown,
  generation: number,
): Promise<AuthSession> {
  const { user, accessToken } = webRefreshResultResponseSchema.parse(body)
  const dbOwner = readDbOwner()
  if (user.id !== session.userId || (dbOwner !== null && dbOwner !== user.id)) {
    console.warn('[auth] web refresh: другой пользователь, access отброшен')
    foreignRefresh.tell()
    throw new ApiError('session_expired', 401, ['foreign user'])
  }
  const rotated = { userId: session.userId, email: user.email, accessToken }
  if ((await setRotatedSession(generation, rotated)) === 'changed') throw sessionChangedError()
  return rotated
}
