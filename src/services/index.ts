/* The service client's one entry point for the folders that build on it. */

export {
  API_BASE_URL,
  GOOGLE_WEB_CLIENT_ID,
  MCP_UI_ENABLED,
  SYNC_ENABLED,
  SYNC_SERVICE_URL,
} from '@/platform/buildSettings'
export * from './api/connectedAiApi'
export * from './api/connectedAiResults'
export * from './api/dataApi'
export * from './api/google'
export * from './api/reportsApi'
export * from './api/sessionResults'
export * from './api/signInApi'
export * from './api/signInMethodsResults'
export * from './api/spacesApi'
export { ApiError, sessionChangedError } from './request/apiError'
export { clientOutdated } from './request/clientOutdated'
export { clockSkewAlert, resetClockSkew, serviceNowMs } from './request/clockSkew'
export {
  type ProofRefusal,
  proofRefusalOf,
  type RemoteActionResult,
  type RemoteLoadResult,
  withSecondLook,
} from './request/results'
export { authRuntime, isWebTransport } from './request/runtime'
export * from './session/accountDeletedNotice'
export { WebOfflineError } from './session/browserBoot'
export {
  type AuthSession,
  clearSession,
  currentSession,
  isAuthenticated,
} from './session/session'
export * from './session/signedOutNotice'
export { initAuth, initStandaloneAuth, settleBrowserSession } from './session/start'
export { useRemoteLoad } from './useRemoteLoad'
export { createDbLock, type DbLock, withRecurringLock } from './web/locks'
