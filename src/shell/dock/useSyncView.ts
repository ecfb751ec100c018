import { useEffect, useState } from 'react'
import { powerSync } from '@/data/database'
import { checkpointFailed, contractBroken } from '@/data/database/syncHealth'
import { afterPress } from '@/platform/afterPress'
import { offline } from '@/platform/offline'
import { clientOutdated, SYNC_ENABLED } from '@/services'
import { subscribeClockJump, syncDue, uploadQueueCount } from '@/sync'
import type { SyncView } from './syncView'
import { type SyncSources, watchSyncView } from './watchSyncView'

const sources: SyncSources = {
  enabled: SYNC_ENABLED,
  isDue: syncDue.get,
  status: () => powerSync.currentStatus,
  pendingCount: uploadQueueCount,
  networkOffline: offline.get,
  checkpointStalled: checkpointFailed.get,
  contractMismatch: contractBroken.get,
  clientOutdated: clientOutdated.get,
  onStatus: (listener) => powerSync.registerListener({ statusChanged: listener }),
  onNetwork: offline.subscribe,
  onClockJump: subscribeClockJump,
  onChange(listener) {
    const ends = [
      syncDue.subscribe(listener),
      checkpointFailed.subscribe(listener),
      contractBroken.subscribe(listener),
    ]
    return () => {
      for (const end of ends) end()
    }
  },
}

const UNKNOWN_YET: SyncView = { state: 'off', pending: 0, lastSyncedAt: undefined }

/** Whether the user's records reach the service, kept current. */
export function useSyncView(): SyncView {
  const [view, setView] = useState(UNKNOWN_YET)
  useEffect(() => {
    let latest = UNKNOWN_YET
    // The bar comes and goes by itself, and moves the buttons at the screen's end.
    return watchSyncView(sources, (found) => {
      latest = found
      afterPress(() => setView(latest))
    })
  }, [])
  return view
}
