/* The service client's one entry point for the folders that build on it. */

export {
  API_BASE_URL,
  GOOGLE_WEB_CLIENT_ID,
  MCP_UI_ENABLED,
  SYNC_ENABLED,
  SYNC_SERVICE_URL,
} from '@/platform/buildSettings'
export {
  createMcpKey,
  decideOAuthConsent,
  type KeyRefusal,
  loadMcpGrants,
  loadOAuthConsent,
  revokeMcpGrant,
} from './api/connectedAiResults'
export {
  CRUD_CAPABILITIES,
  deletePersonalDataRequest,
  deleteUserAccountRequest,
  fetchFxRatesOn,
  fetchPersonalEpoch,
  fetchPowerSyncToken,
  LEGACY_QUEUE_CAPABILITIES,
  PRE_AGREEMENT_CAPABILITIES,
  PRE_RECURRING_CURRENCY_CAPABILITIES,
  postCrudBatch,
} from './api/dataApi'
export {
  type GoogleFailure,
  getGoogleIdToken,
  googleProviderSupported,
  signOutOfGoogle,
  useGoogleServerEnabled,
} from './api/google'
export { unsubscribeReport } from './api/reportsApi'
export {
  endOtherSessions,
  endSession,
  loadSessions,
  type SessionRefusal,
} from './api/sessionResults'
export {
  confirmPasswordReset,
  confirmRegistration,
  type GoogleCredential,
  googleConfirm,
  googleLink,
  googleSignIn,
  googleSignup,
  hasBrowserData,
  login,
  logout,
  type ReauthProof,
  register,
  requestPasswordReset,
  resendRegistrationCode,
  type SignInResult,
  type SignInStep,
} from './api/signInApi'
export {
  type ConnectRefusal,
  connectGoogleAccount,
  loadSignInMethods,
  type UnlinkRefusal,
  unlinkGoogleAccount,
  useSignInMethodsEntry,
} from './api/signInMethodsResults'
export {
  acceptInvite,
  createInvite,
  createSpace,
  deleteSpace,
  leaveSpace,
  putSpaceContribution,
  renameSpace,
  revokeInvites,
  revokeMember,
} from './api/spacesApi'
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
export {
  accountDeletedNotice,
  applyNoticeLanguage,
  dismissAccountDeletedNotice,
  loadAccountDeletedNotice,
  rememberNoticeLanguage,
  restoreLanguageAfterNotice,
  signalAccountDeleted,
  subscribeAccountDeletedSignal,
} from './session/accountDeletedNotice'
export { WebOfflineError } from './session/browserBoot'
export { logOutCookie } from './session/cookieLogout'
export { subscribeSignOutElsewhere } from './session/otherTabs'
export { setDataCheck } from './session/refresh'
export {
  type AuthSession,
  clearSession,
  currentSession,
  isAuthenticated,
} from './session/session'
export {
  dismissSignedOutNotice,
  loadSignedOutNotice,
  signedOutNotice,
} from './session/signedOutNotice'
export { initAuth, initStandaloneAuth, settleBrowserSession } from './session/start'
export { useRemoteAction } from './useRemoteAction'
export { useRemoteLoad } from './useRemoteLoad'
export { createDbLock, type DbLock, withRecurringLock } from './web/locks'
