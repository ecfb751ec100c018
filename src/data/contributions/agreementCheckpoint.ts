import { createStore } from '@/platform/store'

/*
 * A device that has just connected may lack the newest memberships and templates. What the app does
 * by itself about agreements waits until the first download after the connect is through: posting
 * what they owe, too. What other repeats post before that is noted, and may be taken back.
 */

/** Whether that download is through. */
export const agreementCheckpoint = createStore(false)

/** What the checkpoint needs to know of the sync. */
type DownloadStatus = { hasSynced?: boolean; lastSyncedAt?: Date; downloading: boolean }

/**
 * Whether a download has been completed since the sync connected, when this was the time of the last
 * one. It need not be a later time: the device's clock may have been set back.
 */
export function agreementTriggerReady(status: DownloadStatus, before: Date | undefined): boolean {
  const { hasSynced, lastSyncedAt, downloading } = status
  if (!hasSynced || !lastSyncedAt || downloading) return false
  return lastSyncedAt.getTime() !== before?.getTime()
}
