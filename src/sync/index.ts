/* The sync's one entry point for the app's start and its screens. */

export { startClockJumpWatch, subscribeClockJump } from './connection/clockJump'
export { requestSync, useRefreshAvailable } from './connection/refresh'
export {
  type RefreshOutcome,
  type RefreshPhase,
  refreshPhase,
} from './connection/refreshPhase'
export {
  isSyncConnected,
  startSync,
  stopSync,
  syncDue,
  uploadQueueCount,
} from './connection/start'
export { isMovable, moveTransactionScope } from './moveTransaction'
export { scheduleAccountBootstrap } from './owner/accountBootstrap'
export {
  acknowledgeAccountDeleted,
  ErasureUnclearError,
  erasePersonalData,
  eraseUserAccount,
  prepareAccountErasure,
  UnsentWritesError,
} from './owner/accountErasure'
export { LocalDataUntouchedError } from './owner/binding'
export {
  applyLocalDbPolicyOnBoot,
  eraseBrowserData,
  reloadAfterSignIn,
  sessionEnding,
} from './owner/browserSession'
export { entriesOnlyHere, watchEntries } from './owner/entriesOnlyHere'
export { completeLocalSetup } from './owner/localSetup'
export {
  type DataChoice,
  type DataQuestion,
  settleSignIn,
  signingIn,
} from './owner/settleSignIn'
export {
  isHeldByAccount,
  isSignInSettled,
  localDataForRegistration,
  resumeInterruptedOnBoot,
} from './owner/signIn'
export { signOut } from './owner/signOut'
export { armRecurringTriggers } from './recurring/triggers'
export { kindOf, type RejectionKind } from './upload/rejections'
