import { isDiskFull, NoPlaceError } from '@/data/database'
import type { BootOutcome } from '@/data/owner/bootOutcome'
import { WebOfflineError } from '@/services'
import { consentScreenNeeded, type TelemetryConsent } from '@/services/telemetry'
import type { StandalonePage } from '../pages/pageAddress'
import { BrowserUnsupportedError, OldTabError, OtherTabError } from './tabLock'

/** Why a browser tab may not work on the data. */
export type BlockedReason = 'old-tab' | 'other-tab' | 'unsupported' | 'no-place'

/** Where the start of the app stands. */
export type BootGateReason =
  'pending' | 'done' | 'owner-unknown' | 'offline' | 'no-space' | 'error' | BlockedReason

export const reasonOfOutcome = (outcome: BootOutcome): BootGateReason =>
  outcome === 'unresolved' ? 'owner-unknown' : 'done'

export async function reasonOfError(error: unknown): Promise<BootGateReason> {
  // An old tab is one of the other tabs.
  if (error instanceof OldTabError) return 'old-tab'
  if (error instanceof OtherTabError) return 'other-tab'
  if (error instanceof BrowserUnsupportedError) return 'unsupported'
  if (error instanceof NoPlaceError) return 'no-place'
  if (error instanceof WebOfflineError) return 'offline'
  return (await isOutOfSpace(error)) ? 'no-space' : 'error'
}

async function isOutOfSpace(error: unknown): Promise<boolean> {
  if (!(error instanceof Error)) return false
  // What a browser calls a full disk, and what the database says of one.
  if (error.name === 'QuotaExceededError' || /database or disk is full/.test(error.message)) {
    return true
  }
  // That is all it says when a browser cuts a write short.
  return /disk I\/O error/.test(error.message) && isDiskFull()
}

/** A screen that stands in place of the whole app. */
export type Gate =
  | StandalonePage
  | Exclude<BootGateReason, 'pending' | 'done'>
  | 'wipe-failed'
  | 'erasing'
  | 'data-cleared'
  | 'loading'
  | 'account-deleted'
  | 'consent'

type GateInputs = {
  page: StandalonePage | null
  /** A browser could not erase its data. */
  wipeFailed: boolean
  sessionEnding: boolean
  /** The user has deleted what the browser keeps for this site. */
  dataCleared: boolean
  accountDeleted: boolean
  reason: BootGateReason
  consent: TelemetryConsent
}

/** The gate that shows now; null lets the user into the app. */
export function chooseGate(inputs: GateInputs): Gate | null {
  const { page, reason } = inputs
  if (page) return page
  if (inputs.wipeFailed) return 'wipe-failed'
  if (inputs.sessionEnding) return 'erasing'
  if (inputs.dataCleared) return 'data-cleared'
  if (inputs.accountDeleted) return 'account-deleted'
  if (reason === 'pending') return 'loading'
  if (reason !== 'done') return reason
  return consentScreenNeeded(inputs.consent) ? 'consent' : null
}
