import { followMainCurrency } from '@/data/access/settings'
import {
  agreementCheckpoint,
  agreementTriggerReady,
} from '@/data/contributions/agreementCheckpoint'
import { reconcileContributionAgreements } from '@/data/contributions/agreementReconcile'
import { powerSync } from '@/data/database'
import { localOwner } from '@/data/owner/owner'
import { TABLES, type TableHandle } from '@/data/schema/tables'
import { notifyRecurringRetry } from '@/data/signals/recurringRetry'

// What the app does by itself while the sync is connected, beside the sync.

type Unsubscribe = () => void

let watches: Unsubscribe[] = []

/** Begins to follow a new connection; `isCurrent` tells whether it is still the latest. */
export function watchConnection(isCurrent: () => boolean): void {
  unwatchConnection()
  watches = [
    watchUploads(),
    watchRates(),
    watchMemberships(),
    watchMainCurrency(),
    followAgreements(isCurrent),
  ]
}

/** Ends with the connection; agreements then wait for the first download of the next one. */
export function unwatchConnection(): void {
  for (const end of watches) end()
  watches = []
  agreementCheckpoint.set(false)
}

/** Calls back when rows of these tables have changed, by whomever. */
export function watchTables(
  handles: readonly TableHandle[],
  throttleMs: number,
  onChange: () => void,
): Unsubscribe {
  const tables = handles.map((handle) => TABLES[handle].name)
  return powerSync.onChange({ onChange }, { tables, throttleMs })
}

/** A repeat that waited for the upload of its edit may post once the upload is through. */
function watchUploads(): Unsubscribe {
  let wasUploading = false
  return powerSync.registerListener({
    statusChanged({ uploading }) {
      if (wasUploading && !uploading) notifyRecurringRetry('upload')
      wasUploading = uploading
    },
  })
}

const watchRates = (): Unsubscribe =>
  watchTables(['fxRates', 'fxRatesCache', 'fxRateOverrides'], 1000, () =>
    notifyRecurringRetry('rates'),
  )

/** Whoever has come back to a space sees its repeats at once, with the days away still due. */
const watchMemberships = (): Unsubscribe =>
  watchTables(['spaceMembers'], 500, () => notifyRecurringRetry('templates'))

/** The device may have begun the month before it heard of another main currency. */
function watchMainCurrency(): Unsubscribe {
  const follow = async () => {
    if (localOwner.get() === null) return
    try {
      await followMainCurrency()
    } catch (error) {
      console.warn('[sync] месяц не переведён в основную валюту', error)
    }
  }
  void follow()
  return watchTables(['userSettings', 'budgetPeriods'], 500, follow)
}

/** From the first download on, agreements follow their terms. */
function followAgreements(isCurrent: () => boolean): Unsubscribe {
  const before = powerSync.currentStatus.lastSyncedAt
  let unwatchTables: Unsubscribe | null = null

  async function reconcile(): Promise<void> {
    if (!isCurrent()) return
    try {
      await reconcileContributionAgreements()
    } catch (error) {
      console.warn('[agreement] согласование договорённого взноса не выполнено', error)
    }
  }

  const unlisten = powerSync.registerListener({
    statusChanged(status) {
      if (unwatchTables || !agreementTriggerReady(status, before)) return
      agreementCheckpoint.set(true)
      unwatchTables = watchTables(
        ['spaceMembers', 'recurringTransactions', 'spaces'],
        500,
        reconcile,
      )
      void reconcile()
    },
  })
  return () => {
    unlisten()
    unwatchTables?.()
  }
}
