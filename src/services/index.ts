/* The service client's one entry point for the folders that build on it. */

export {
  API_BASE_URL,
  GOOGLE_WEB_CLIENT_ID,
  MCP_UI_ENABLED,
  SYNC_ENABLED,
  SYNC_SERVICE_URL,
} from '@/platform/buildSettings'
export * from './accountDeletedNotice'
export { ApiError, isSessionTerminal } from './apiError'
export {
  type ClockSkewAlert,
  clockSkewAlert,
  resetClockSkew,
  serviceNowMs,
  subscribeClockSkew,
  useClockSkewAlert,
} from './clockSkew'
export * from './connectedAiApi'
export * from './connectedAiResults'
export * from './dataApi'
export * from './google'
export * from './reportsApi'
export {
  type Limited,
  type ProofRefusal,
  proofRefusalOf,
  type RemoteActionResult,
  type RemoteLoadResult,
} from './results'
export { authRuntime } from './runtime'
export {
  type AuthSession,
  clearSession,
  getSession,
  isAuthenticated,
  subscribeSession,
} from './session'
export * from './sessionResults'
export * from './signedOutNotice'
export * from './signInApi'
export * from './signInMethodsResults'
export * from './spacesApi'
export { initAuth, initStandaloneAuth, settleBrowserSession } from './start'
export { WebOfflineError } from './web/boot'
export { createDbLock, type DbLock, DbLockTimeoutError, withRecurringLock } from './web/locks'
export { clientOutdatedSnapshot, subscribeClientOutdated, useClientOutdated } from './webSeams'
