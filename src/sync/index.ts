/* The sync's one entry point for the app's start and its screens. */

export { accountDeletedNotice, hasBrowserData } from '@/services'
export { startClockJumpWatch } from './connection/clockJump'
export { requestSync, useRefreshAvailable } from './connection/refresh'
export {
  type RefreshOutcome,
  type RefreshPhase,
  refreshPhase,
  type UploadErrorReason,
} from './connection/refreshPhase'
export {
  isSyncConnected,
  type StartSyncResult,
  startSync,
  stopSync,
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
export { type AttachmentDecision, LocalDataUntouchedError } from './owner/binding'
export {
  applyLocalDbPolicyOnBoot,
  endSessionAndLeave,
  eraseBrowserData,
  reloadAfterSignIn,
  reloadPage,
  sessionEnding,
} from './owner/browserSession'
export { completeLocalSetup } from './owner/localSetup'
export type { MigrationPlan } from './owner/migration'
export {
  discardAutoseedAndConnect,
  discardForeignQueueAndConnect,
  isHeldByAccount,
  isSignInSettled,
  localDataForRegistration,
  migrateAndConnect,
  planAfterLogin,
  prepareAttachment,
  replaceLocalAndConnect,
  resumeInterruptedOnBoot,
} from './owner/signIn'
export { signOut } from './owner/signOut'
export { kindOf, type RejectionKind } from './upload/rejections'
