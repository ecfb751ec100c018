import { clearLocalDatabase, wipeFailed } from '@/data/database'
import { OWNED_TABLES } from '@/data/schema/tableGroups'
import { errorName } from '@/platform/errorText'
import { forgetOwnerNotes } from '@/platform/ownerNotes'
import { createStore, type ReadonlyStore } from '@/platform/store'
import { clearSession, currentSession, isWebTransport, logOutCookie } from '@/services'
import {
  clearOwnerData,
  clearSignedOutIntent,
  forgetDbOwner,
  noteUser,
  setCookieLogoutOwed,
  writeDbOwner,
} from '@/services/web/browserState'
import { watchTables } from '../connection/connectionWatches'
import { armRecurringTriggers, disarmRecurringTriggers } from '../recurring/triggers'
import { lastQueuedId } from '../upload/uploadQueue'

const ending = createStore(false)

export const applyLocalDbPolicyOnBoot = async (
  hasSession: boolean,
): Promise<'continue' | 'signed-out'> =>
  isWebTransport() && !hasSession ? 'signed-out' : 'continue'

export const sessionEnding: ReadonlyStore<boolean> = ending

export async function endBrowserSession(): Promise<void> {
  // Whatever becomes of this page, the next start erases what it finds.
  forgetDbOwner()
  try {
    await logOutCookie()
  } catch (error) {
    await stayIfUsed().catch((cause) =>
      console.warn('[auth] записи не отслежены', errorName(cause)),
    )
    throw error
  }
  // First, or the sign-in form would show although the data is still there.
  ending.set(true)
  await clearSession()
  await eraseBrowserData()
}

/**
 * The service could not be reached, so the page stays signed in. Whoever enters something after that
 * means to stay, and the next start must not erase it.
 */
async function stayIfUsed(): Promise<void> {
  const session = currentSession.get()
  if (!session) return
  // What the app posts by itself would pass for theirs.
  disarmRecurringTriggers()
  const queued = await lastQueuedId()
  const unwatch = watchTables(OWNED_TABLES, 0, async () => {
    if ((await lastQueuedId()) <= queued) return
    unwatch()
    setCookieLogoutOwed(false)
    clearSignedOutIntent()
    writeDbOwner(session.userId)
    noteUser(session)
    armRecurringTriggers()
  })
}

export async function eraseBrowserData(): Promise<void> {
  // What one page could not erase, the next deletes before it opens anything.
  if (isWebTransport() && !wipeFailed.get()) await eraseData()
  globalThis.location.reload()
}

async function eraseData(): Promise<void> {
  ending.set(true)
  try {
    forgetBrowserOwner()
    await forgetOwnerNotes()
    await clearLocalDatabase()
  } catch (error) {
    ending.set(false)
    throw error
  }
}

export function forgetBrowserOwner(): void {
  if (isWebTransport()) clearOwnerData()
}

export function reloadAfterSignIn(path: string): void {
  clearSignedOutIntent()
  globalThis.location.replace(path)
}
