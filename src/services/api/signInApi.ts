import type { z } from 'zod'
import {
  API_PATHS,
  authResultResponseSchema,
  googleNonceResponseSchema,
  type googleSignInSchema,
  googleStatusResponseSchema,
  type loginSchema,
  passwordResetConfirmResponseSchema,
  type registerSchema,
  registrationRetryAfterSec,
  type SignInMethodsResponse,
  signInMethodsResponseSchema,
} from '@/core'
import { nativeClientHeaders, refusalByStatus } from '../request/apiError'
import { type RawResponse, rawFetch } from '../request/rawFetch'
import { isWebTransport } from '../request/runtime'
import { logOutCookie } from '../session/cookieLogout'
import { logOutInBackground } from '../session/pendingLogout'
import { clearSession, currentSession } from '../session/session'
import { readDbOwner } from '../web/browserState'
import {
  webGoogleConfirmRequest,
  webGoogleLinkRequest,
  webGoogleSignInRequest,
  webGoogleSignupRequest,
  webLoginRequest,
  webRegisterConfirmRequest,
  webRegisterRequest,
} from '../web/cookieTransport'
import { type GoogleCredential, proofBody, type ReauthProof } from './reauthProof'
import { request } from './request'
import {
  finishDeviceSignIn,
  finishWebSignIn,
  googleRefusal,
  googleStep,
  type SignInOptions,
  type SignInResult,
  type SignInStep,
} from './signInResult'

export { type GoogleCredential, proofBody, type ReauthProof } from './reauthProof'
export type { SignInOptions, SignInResult, SignInStep } from './signInResult'

/*
 * Everything that signs a user in or out. A browser with the cookie transport takes its own paths,
 * since its answers carry no refresh token.
 */

type RegisterBody = z.input<typeof registerSchema>
type LoginBody = z.input<typeof loginSchema>
type GoogleSignInBody = z.input<typeof googleSignInSchema>
/** What a new account starts with. */
type AccountTerms = Pick<RegisterBody, 'mainCurrency' | 'locale'>

const REMEMBERED: SignInOptions = { remember: true }

// With a password.

/** Starts a registration; the service mails a code even to an address it knows. */
export async function register(body: RegisterBody, { remember } = REMEMBERED): Promise<SignInStep> {
  const web = isWebTransport()
  const path = web ? API_PATHS.webRegister : API_PATHS.register
  const response = await (web
    ? webRegisterRequest({ ...body, remember })
    : postAsDevice(path, body))
  if (response.status === 202) return { kind: 'code-sent' }
  if (web) return { kind: 'signed-in', result: await finishWebSignIn(path, response, { remember }) }
  if (!response.ok) {
    throw refusalByStatus(path, response, registrationRetryAfterSec(response.body))
  }
  return { kind: 'signed-in', result: await finishFromBody(response.body) }
}

/** Finishes a registration with the mailed code. */
export async function confirmRegistration(
  email: string,
  code: string,
  { remember } = REMEMBERED,
): Promise<SignInResult> {
  if (!isWebTransport()) return signInAsDevice(API_PATHS.registerConfirm, { email, code })
  const response = await webRegisterConfirmRequest({ email, code, remember })
  return finishWebSignIn(API_PATHS.webRegisterConfirm, response, { remember })
}

export async function resendRegistrationCode(email: string): Promise<void> {
  await request(API_PATHS.registerResend, { method: 'POST', body: { email }, auth: false })
}

export async function login(body: LoginBody, { remember } = REMEMBERED): Promise<SignInResult> {
  if (!isWebTransport()) return signInAsDevice(API_PATHS.login, body)
  const response = await webLoginRequest({ ...body, remember })
  return finishWebSignIn(API_PATHS.webLogin, response, { remember })
}

export async function requestPasswordReset(email: string): Promise<void> {
  await request(API_PATHS.passwordResetRequest, { method: 'POST', body: { email }, auth: false })
}

/** Sets a new password; gives the account's sign-in methods when the answer tells them. */
export async function confirmPasswordReset(
  token: string,
  newPassword: string,
): Promise<SignInMethodsResponse | null> {
  const answer = await request(API_PATHS.passwordResetConfirm, {
    method: 'POST',
    body: { token, newPassword },
    auth: false,
  })
  // The password is set by now, so an answer of another shape is no failure.
  return passwordResetConfirmResponseSchema.safeParse(answer).data?.signInMethods ?? null
}

// With Google.

/** A nonce for an anonymous Google sign-in. */
export const fetchGoogleNonce = (): Promise<string> => fetchNonce(API_PATHS.googleNonce, false)

/** A nonce for the signed-in user's proof of identity. */
export const fetchReauthNonce = (): Promise<string> => fetchNonce(API_PATHS.googleReauthNonce, true)

async function fetchNonce(path: string, auth: boolean): Promise<string> {
  const schema = googleNonceResponseSchema
  return (await request(path, { method: 'POST', body: {}, auth, schema })).nonce
}

/** Whether the service offers Google sign-in. */
export const fetchGoogleStatus = (): Promise<{ enabled: boolean }> =>
  request(API_PATHS.googleStatus, {
    method: 'GET',
    auth: false,
    schema: googleStatusResponseSchema,
  })

export async function googleSignIn(
  body: GoogleSignInBody,
  { remember } = REMEMBERED,
): Promise<SignInStep> {
  if (!isWebTransport()) {
    const path = API_PATHS.google
    return googleStep(path, await postAsDevice(path, body), finishFromBody)
  }
  const { idToken, nonce, mainCurrency, locale } = body
  if (!nonce) throw new Error('google sign-in on web needs a nonce')
  const terms = mainCurrency && locale ? { mainCurrency, locale } : {}
  const response = await webGoogleSignInRequest({ idToken, nonce, ...terms, remember })
  return webGoogleStep(API_PATHS.webGoogle, response, remember)
}

/** Creates an account for a Google user whom the service doesn't know yet. */
export async function googleSignup(
  signupTicket: string,
  terms: AccountTerms,
  { remember } = REMEMBERED,
): Promise<SignInStep> {
  const body = { signupTicket, ...terms }
  if (!isWebTransport()) {
    const path = API_PATHS.googleSignup
    return googleStep(path, await postAsDevice(path, body), finishFromBody)
  }
  const response = await webGoogleSignupRequest({ ...body, remember })
  return webGoogleStep(API_PATHS.webGoogleSignup, response, remember)
}

/** Finishes a Google step with the mailed code. */
export async function googleConfirm(
  email: string,
  code: string,
  { remember } = REMEMBERED,
): Promise<SignInResult> {
  if (!isWebTransport()) return signInAsDevice(API_PATHS.googleConfirm, { email, code })
  const response = await webGoogleConfirmRequest({ email, code, remember })
  return finishWebGoogle(API_PATHS.webGoogleConfirm, response, remember)
}

/** Links Google to the password account that has the same address. */
export async function googleLink(
  linkTicket: string,
  password: string,
  { remember } = REMEMBERED,
): Promise<SignInResult> {
  if (!isWebTransport()) return signInAsDevice(API_PATHS.googleLink, { linkTicket, password })
  const response = await webGoogleLinkRequest({ linkTicket, password, remember })
  return finishWebGoogle(API_PATHS.webGoogleLink, response, remember)
}

// The signed-in user's ways to sign in.

export const fetchSignInMethods = (): Promise<SignInMethodsResponse> =>
  request(API_PATHS.signInMethods, {
    method: 'GET',
    auth: true,
    schema: signInMethodsResponseSchema,
  })

export const unlinkGoogle = (proof: ReauthProof): Promise<SignInMethodsResponse> =>
  request(API_PATHS.googleUnlink, {
    method: 'POST',
    body: proofBody(proof),
    auth: true,
    schema: signInMethodsResponseSchema,
  })

export const connectGoogle = (
  { idToken, nonce }: GoogleCredential,
  password?: string,
): Promise<SignInMethodsResponse> =>
  request(API_PATHS.googleConnect, {
    method: 'POST',
    body: { idToken, nonce, password },
    auth: true,
    schema: signInMethodsResponseSchema,
  })

// Signing out.

/**
 * Ends the session. A phone is signed out at once, and lets the service know when it can; a
 * browser's cookie can only be taken back by the service, so there a failure is thrown.
 */
export async function logout(): Promise<void> {
  const refreshToken = currentSession.get()?.refreshToken
  if (isWebTransport()) await logOutCookie()
  else if (refreshToken) await logOutInBackground(refreshToken)
  await clearSession()
}

/** Whether this browser's database belongs to an account; never so on a phone. */
export const hasBrowserData = (): boolean => readDbOwner() !== null

// Shared steps.

const postAsDevice = (path: string, body: object): Promise<RawResponse> =>
  rawFetch(path, { method: 'POST', body, headers: nativeClientHeaders() })

const finishFromBody = (body: unknown): Promise<SignInResult> =>
  finishDeviceSignIn(authResultResponseSchema.parse(body))

/** One pipeline call whose answer signs the device in. */
async function signInAsDevice(path: string, body: object): Promise<SignInResult> {
  const headers = nativeClientHeaders()
  const schema = authResultResponseSchema
  return finishDeviceSignIn(
    await request(path, { method: 'POST', body, auth: false, headers, schema }),
  )
}

const webGoogleStep = (path: string, response: RawResponse, remember: boolean) =>
  googleStep(path, response, () => finishWebSignIn(path, response, { remember }))

async function finishWebGoogle(
  path: string,
  response: RawResponse,
  remember: boolean,
): Promise<SignInResult> {
  if (!response.ok) throw googleRefusal(path, response)
  return finishWebSignIn(path, response, { remember })
}
