import {
  API_PATHS,
  CLIENT_INFO_HEADER,
  formatClientInfo,
  ROTATION_ATTEMPT_HEADER,
  WEB_CSRF_HEADER,
  WEB_CSRF_VALUE,
} from '@/core'
import { type RawResponse, rawFetch } from '../request/rawFetch'
import { beginRotationAttempt, endRotationAttempt } from '../request/rotationAttempt'
import { setCookieLogoutOwed } from './browserState'
import { withRefreshLock } from './locks'

/*
 * In a browser the refresh token lives in a cookie that no script can read. These calls carry it;
 * the header against forged requests tells the service that our own page sends them.
 */

const HEADERS = {
  [WEB_CSRF_HEADER]: WEB_CSRF_VALUE,
  [CLIENT_INFO_HEADER]: formatClientInfo({
    platform: 'web',
    osVersion: null,
    appVersion: null,
    deviceModel: null,
  }),
}

const post = (path: string, body: object, headers?: Record<string, string>): Promise<RawResponse> =>
  rawFetch(path, {
    method: 'POST',
    body,
    credentials: 'include',
    headers: { ...HEADERS, ...headers },
  })

/** An answer that only tells of a mailed code brings no cookie yet. */
const CODE_SENT = 202

/** A sign-in waits its turn, or a refresh answered late would put the former user's cookie back. */
const signIn = (path: string) => (body: object) =>
  withRefreshLock(async () => {
    const response = await post(path, body)
    // The cookie that was to be logged out has given way to this one.
    if (response.ok && response.status !== CODE_SENT) setCookieLogoutOwed(false)
    return response
  })

export const webLoginRequest = signIn(API_PATHS.webLogin)
export const webRegisterRequest = signIn(API_PATHS.webRegister)
export const webRegisterConfirmRequest = signIn(API_PATHS.webRegisterConfirm)
export const webGoogleSignInRequest = signIn(API_PATHS.webGoogle)
export const webGoogleLinkRequest = signIn(API_PATHS.webGoogleLink)
export const webGoogleSignupRequest = signIn(API_PATHS.webGoogleSignup)
export const webGoogleConfirmRequest = signIn(API_PATHS.webGoogleConfirm)
export const webLogoutRequest = () => post(API_PATHS.webLogout, {})

/** Rotates the cookie; the next tab waits, so that it sends the cookie this one got. */
export const webRefreshRequest = (): Promise<RawResponse> =>
  withRefreshLock(async () => {
    const attempt = await beginRotationAttempt()
    const response = await post(API_PATHS.webRefresh, {}, { [ROTATION_ATTEMPT_HEADER]: attempt })
    if (response.ok) await endRotationAttempt()
    return response
  })
