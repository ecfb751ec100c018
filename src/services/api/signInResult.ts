import {
  type AuthResultResponse,
  apiErrorCodeFromBody,
  apiErrorMessages,
  emailCodeSentFromBody,
  linkTicketFromBody,
  rateLimitRetryAfterSec,
  signupTicketFromBody,
  webAuthResultResponseSchema,
} from '@/core'
import { ApiError, refusalByStatus } from '../request/apiError'
import type { RawResponse } from '../request/rawFetch'
import { setSession } from '../session/session'
import { dismissSignedOutNotice } from '../session/signedOutNotice'
import {
  clearSignedOutIntent,
  readDbOwner,
  setNoRemember,
  setSignedOutIntent,
} from '../web/browserState'

export type SignInOptions = {
  /** Whether a browser stays signed in when it closes; phones always do. */
  remember: boolean
}

/** What a finished sign-in tells about the user and their account. */
export type SignInResult = Pick<AuthResultResponse, 'user' | 'account'> & {
  /** The browser's database holds another user's data, so no session was set. */
  foreignOwner?: true
}

/** A sign-in call's outcome: done, or one more step to take. */
export type SignInStep =
  | { kind: 'code-sent' }
  | { kind: 'signed-in'; result: SignInResult }
  | { kind: 'link-required'; linkTicket: string }
  | { kind: 'email-code'; email: string }
  | { kind: 'signup-required'; signupTicket: string }

/** Starts the session of a device that holds its own tokens. */
export async function finishDeviceSignIn(result: AuthResultResponse): Promise<SignInResult> {
  await setSession({ userId: result.user.id, email: result.user.email, ...result.tokens })
  dismissSignedOutNotice()
  return result
}

/** Starts the session of a browser whose cookie holds the refresh token. */
export async function finishWebSignIn(
  path: string,
  response: RawResponse,
  { remember }: SignInOptions,
): Promise<SignInResult> {
  const { ok, body } = response
  if (!ok) throw refusalByStatus(path, response, rateLimitRetryAfterSec(body))
  const { user, account, accessToken } = webAuthResultResponseSchema.parse(body)
  dismissSignedOutNotice()
  setNoRemember(!remember)

  const dbOwner = readDbOwner()
  if (dbOwner !== null && dbOwner !== user.id) {
    // Until the user decides about the other data, a reload must not sign in by the new cookie.
    setSignedOutIntent()
    return { user, account, foreignOwner: true }
  }
  clearSignedOutIntent()
  await setSession({ userId: user.id, email: user.email, accessToken })
  return { user, account }
}

/** Reads a Google answer that may ask for a further step instead of signing in. */
export async function googleStep(
  path: string,
  response: RawResponse,
  finish: (body: unknown) => Promise<SignInResult>,
): Promise<SignInStep> {
  const next = nextGoogleStep(response)
  if (next) return next
  if (!response.ok) throw googleRefusal(path, response)
  return { kind: 'signed-in', result: await finish(response.body) }
}

function nextGoogleStep({ status, body }: RawResponse): SignInStep | null {
  const linkTicket = linkTicketFromBody(status, body)
  if (linkTicket) return { kind: 'link-required', linkTicket }
  const email = emailCodeSentFromBody(status, body)
  if (email) return { kind: 'email-code', email }
  const signupTicket = signupTicketFromBody(status, body)
  return signupTicket ? { kind: 'signup-required', signupTicket } : null
}

/** A refusal of a Google call, told by the code in its body. */
export const googleRefusal = (path: string, { status, body }: RawResponse): ApiError =>
  new ApiError(
    apiErrorCodeFromBody(status, path, body),
    status,
    apiErrorMessages(body),
    rateLimitRetryAfterSec(body),
  )
