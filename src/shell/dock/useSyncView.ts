import { useEffect, useState } from 'react'
import { powerSync } from '@/data/database'
import {
  checkpointFailure,
  contractMismatch,
  networkWatch,
  subscribeSyncHealth,
} from '@/data/signals/syncSignals'
import { clientOutdated, isAuthenticated, SYNC_ENABLED, subscribeSession } from '@/services'
import { uploadQueueCount } from '@/sync'
import type { SyncView } from './syncView'
import { type SyncSources, watchSyncView } from './watchSyncView'

const sources: SyncSources = {
  enabled: SYNC_ENABLED,
  hasSession: isAuthenticated,
  status: () => powerSync.currentStatus,
  pendingCount: uploadQueueCount,
  networkOffline: networkWatch.isOffline,
  checkpointStalled: () => checkpointFailure() !== null,
  contractMismatch: () => contractMismatch() !== null,
  clientOutdated: clientOutdated.get,
  onStatus: (listener) => powerSync.registerListener({ statusChanged: listener }),
  onNetwork: networkWatch.subscribe,
  onChange(listener) {
    const ends = [subscribeSession(listener), subscribeSyncHealth(listener)]
    return () => {
      for (const end of ends) end()
    }
  },
}

/** Whether the user's records reach the service, kept current. */
export function useSyncView(): SyncView {
  const [view, setView] = useState<SyncView>({ state: 'off', pending: 0, lastSyncedAt: undefined })
  useEffect(() => watchSyncView(sources, setView), [])
  return view
}
