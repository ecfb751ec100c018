/* The sync's one entry point for the app's start and its screens. */

export { hasBrowserData, useAccountDeletedNotice } from '@/services'
export { scheduleAccountBootstrap } from './accountBootstrap'
export {
  acknowledgeAccountDeleted,
  erasePersonalData,
  eraseUserAccount,
  prepareAccountErasure,
  UnsentWritesError,
} from './accountErasure'
export { type AttachmentDecision, LocalDataUntouchedError } from './binding'
export {
  applyLocalDbPolicyOnBoot,
  endSessionAndLeave,
  eraseBrowserData,
  reloadAfterSignIn,
  reloadPage,
  sessionEndingSnapshot,
  watchSessionEnding,
} from './browserSession'
export { startClockJumpWatch } from './clockJump'
export { completeLocalSetup } from './localSetup'
export type { MigrationPlan } from './migration'
export { isMovable, moveTransactionScope } from './moveTransaction'
export { requestSync, useRefreshAvailable } from './refresh'
export {
  type RefreshOutcome,
  type RefreshPhase,
  refreshPhase,
  subscribeRefreshPhase,
  type UploadErrorReason,
  useRefreshPhase,
} from './refreshPhase'
export { kindOf, type RejectionKind } from './rejections'
export {
  discardAutoseedAndConnect,
  discardForeignQueueAndConnect,
  localDataForRegistration,
  migrateAndConnect,
  planAfterLogin,
  prepareAttachment,
  replaceLocalAndConnect,
  resumeInterruptedOnBoot,
} from './signIn'
export { signOut } from './signOut'
export {
  isSyncConnected,
  type StartSyncResult,
  startSync,
  stopSync,
  uploadQueueCount,
} from './start'
