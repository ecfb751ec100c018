import {
  API_PATHS,
  CLIENT_INFO_HEADER,
  formatClientInfo,
  ROTATION_ATTEMPT_HEADER,
  WEB_CSRF_HEADER,
  WEB_CSRF_VALUE,
} from '@/core'
import { type RawResponse, rawFetch } from '../rawFetch'
import { beginRotationAttempt, endRotationAttempt } from '../rotationAttempt'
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

const poster = (path: string) => (body: object) => post(path, body)

export const webLoginRequest = poster(API_PATHS.webLogin)
export const webRegisterRequest = poster(API_PATHS.webRegister)
export const webRegisterConfirmRequest = poster(API_PATHS.webRegisterConfirm)
export const webGoogleSignInRequest = poster(API_PATHS.webGoogle)
export const webGoogleLinkRequest = poster(API_PATHS.webGoogleLink)
export const webGoogleSignupRequest = poster(API_PATHS.webGoogleSignup)
export const webGoogleConfirmRequest = poster(API_PATHS.webGoogleConfirm)
export const webLogoutRequest = () => post(API_PATHS.webLogout, {})

/** Rotates the cookie; one tab at a time, so that the next one sends the cookie this one got. */
export const webRefreshRequest = (): Promise<RawResponse> =>
  withRefreshLock(async () => {
    const attempt = await beginRotationAttempt()
    const response = await post(API_PATHS.webRefresh, {}, { [ROTATION_ATTEMPT_HEADER]: attempt })
    if (response.ok) await endRotationAttempt()
    return response
  })
