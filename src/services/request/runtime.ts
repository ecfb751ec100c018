import type { PendingLogoutStore, RotationAttemptStore, TokenStore } from './tokenStore'

/** An HTTP client with the call form of the platform's own `fetch`. */
export type FetchImpl = (url: string, init?: RequestInit) => Promise<Response>

/** Where the service lives, how to reach it and where the session is kept. */
export type AuthRuntime = {
  store: TokenStore
  fetchImpl: FetchImpl
  /** The empty text when Kavro works alone on its device: then no call ever leaves it. */
  baseUrl: string
  /** "web" keeps the refresh token in a cookie; anything else sends it itself. */
  transport?: 'native' | 'web'
  pendingLogout?: PendingLogoutStore
  rotationAttempt?: RotationAttemptStore
}

let configured: AuthRuntime | null = null

/** Sets the process's runtime. */
export function configureAuth(runtime: AuthRuntime): void {
  configured = runtime
}

export const isAuthConfigured = (): boolean => configured !== null

export function authRuntime(): AuthRuntime {
  if (!configured) {
    throw new Error('auth runtime is not configured - call initAuth() during app bootstrap')
  }
  return configured
}

/** Whether the browser's cookie carries the session. */
export const isWebTransport = (): boolean => authRuntime().transport === 'web'
