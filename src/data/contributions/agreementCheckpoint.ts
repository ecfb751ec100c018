import { createStore } from '@/platform/store'

/*
 * A device that has just connected may lack the newest memberships and templates. What the app does
 * by itself about agreements waits until the first download after the connect is through.
 */

/** Whether that download is through. */
export const agreementCheckpoint = createStore(false)

/** What the checkpoint needs to know of the sync. */
type DownloadStatus = { hasSynced?: boolean; lastSyncedAt?: Date; downloading: boolean }

/** Whether a download has been completed since the sync connected at this moment. */
export function agreementTriggerReady(status: DownloadStatus, connectedAtMs: number): boolean {
  const { hasSynced, lastSyncedAt, downloading } = status
  if (!hasSynced || !lastSyncedAt || downloading) return false
  // The sync client keeps whole seconds only.
  return lastSyncedAt.getTime() >= Math.floor(connectedAtMs / 1000) * 1000
}
