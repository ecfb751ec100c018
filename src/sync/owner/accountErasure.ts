import { forgetOwner } from '@/data/owner/owner'
import { i18n } from '@/i18n'
import { NET_QUERY_DEADLINE_MS } from '@/platform/deadlines'
import { inOnePiece } from '@/platform/inOnePiece'
import { createPlatformKv } from '@/platform/kv'
import { forgetOwnerNotes } from '@/platform/ownerNotes'
import { sleep } from '@/platform/patience'
import { singleFlight } from '@/platform/singleFlight'
import {
  ApiError,
  applyNoticeLanguage,
  clearSession,
  currentSession,
  deletePersonalDataRequest,
  deleteUserAccountRequest,
  dismissAccountDeletedNotice,
  fetchPersonalEpoch,
  loadAccountDeletedNotice,
  logout,
  type ReauthProof,
  rememberNoticeLanguage,
  restoreLanguageAfterNotice,
  setDataCheck,
  signalAccountDeleted,
  signOutOfGoogle,
  subscribeAccountDeletedSignal,
} from '@/services'
import { clearDevicePush } from '@/services/push'
import { resetTelemetry, track } from '@/services/telemetry'
import { watchTables } from '../connection/connectionWatches'
import {
  disconnectAndClear,
  isSyncConnected,
  stopSync,
  uploadQueueCount,
} from '../connection/start'
import { localEpoch, rememberKnownEpoch } from '../erasure/epoch'
import { seedAfterErasure } from '../erasure/seedAfterErasure'
import { clearBinding, clearIntent, clearWipeMarker } from './binding'
import { forgetBrowserOwner } from './browserSession'
import { holdsDataOf } from './signIn'

// ---- The device of a deleted account ---------------------------------------------------------

type ErasureParts = {
  /** Calls back when the account turns out to be deleted. */
  subscribeSignal(listener: () => void): void
  /** Whether an earlier run has left its notice, and so perhaps its data. */
  loadNotice(): Promise<boolean>
  dismissNotice(): Promise<void>
  /** Removes everything of the account from the device. */
  erase(): Promise<void>
  warn(text: string, error: unknown): void
}

/**
 * Erases the device of a deleted account. The notice is stored until the user has confirmed it, and
 * each start that finds it erases again, so that an interrupted run leaves nothing behind.
 */
export function createAccountErasure(parts: ErasureParts) {
  const erase = singleFlight(() => inOnePiece(parts.erase))
  let isListening = false

  return {
    async prepare(): Promise<void> {
      if (!isListening) {
        isListening = true
        parts.subscribeSignal(() => {
          erase().catch((error: unknown) => {
            parts.warn('[account-erasure] стирание не выполнено', error)
          })
        })
      }
      if (await parts.loadNotice()) await erase()
    },

    /** The user has read the notice; it stays when anything fails. */
    async acknowledge(): Promise<void> {
      await erase()
      await parts.dismissNotice()
    },
  }
}

async function eraseDevice(): Promise<void> {
  await stopSync()
  await disconnectAndClear()
  const kv = createPlatformKv()
  await clearIntent(kv)
  await clearWipeMarker(kv)
  await clearBinding(kv)
  forgetBrowserOwner()
  await clearSession()
  forgetOwner()
  // Last, since the app may note something as long as there is an owner.
  await forgetOwnerNotes()
}

const erasure = createAccountErasure({
  subscribeSignal(listener) {
    subscribeAccountDeletedSignal(() => {
      rememberNoticeLanguage(i18n.language)
      listener()
    })
  },
  async loadNotice() {
    const shows = await loadAccountDeletedNotice()
    await applyNoticeLanguage(i18n)
    return shows
  },
  async dismissNotice() {
    await dismissAccountDeletedNotice()
    restoreLanguageAfterNotice(i18n)
  },
  erase: eraseDevice,
  warn: (text, error) => console.warn(text, error),
})

setDataCheck(holdsDataOf)

/** A step of the app's start, before it looks for the owner of the data. */
export const prepareAccountErasure = erasure.prepare
export const acknowledgeAccountDeleted = erasure.acknowledge

// ---- Erasing on the service ------------------------------------------------------------------

/** Writes wait for their upload, and would arrive after the erasure. */
export class UnsentWritesError extends Error {
  override readonly name = 'UnsentWritesError'

  constructor(readonly count: number) {
    super(`personal data deletion: ${count} unsent writes`)
  }
}

/** The answer was lost, and the service can't be asked whether it has erased anything. */
export class ErasureUnclearError extends Error {
  override readonly name = 'ErasureUnclearError'
}

/** Deletes the account; this device erases itself beside the steps that follow. */
export async function eraseUserAccount(proof: ReauthProof): Promise<void> {
  const userId = currentSession.get()?.userId
  await orUntilHeardOf(eraseForSure(() => deleteUserAccountRequest(proof), isAccountDeleted))
  // The device may be somebody else's by now.
  const next = currentSession.get()
  if (next && next.userId !== userId) return
  track('user_account_deleted', {})
  resetTelemetry()
  signalAccountDeleted()
  await logout().catch((error: unknown) => {
    console.warn('[account] выход после удаления аккаунта не выполнен', error)
  })
  await clearDevicePush()
  await signOutOfGoogle()
}

/** The sync, too, may hear of the deletion, and sooner than whoever has lost its answer. */
async function orUntilHeardOf(deletion: Promise<void>): Promise<void> {
  let stopListening = () => {}
  const heard = new Promise<void>((resolve) => {
    stopListening = subscribeAccountDeletedSignal(resolve)
  })
  await Promise.race([deletion, heard]).finally(stopListening)
}

/** Deletes the user's personal budget; the device follows through the sync. */
export async function erasePersonalData(proof: ReauthProof): Promise<void> {
  const count = await uploadQueueCount()
  if (count > 0) throw new UnsentWritesError(count)
  const session = currentSession.get()
  const before = await fetchPersonalEpoch()
  await eraseForSure(
    () => deletePersonalDataRequest(proof),
    async () => (await fetchPersonalEpoch()) > before,
  )
  // Usually the next one, but browsers repeat a call whose connection breaks.
  const epoch = await fetchPersonalEpoch().catch(() => before + 1)
  if (!session || currentSession.get()?.userId !== session.userId) return
  // Until the sync tells it, writes made from here on would count as older than the erasure.
  await rememberKnownEpoch(epoch, session.userId).catch((error: unknown) => {
    console.error('[account] эпоха после очистки не запомнена, штамп - из синхронизации', error)
  })
  if (!isSyncConnected()) return
  await erasureArrival(epoch)
  await seedAfterErasure()
}

/** A connection that has lost an answer is mostly back within seconds. */
const ASK_AGAIN_MS = 3000

/** Asks the service what it has done when its answer gets lost, since nothing brings the data back. */
async function eraseForSure(
  erase: () => Promise<void>,
  isErased: () => Promise<boolean>,
): Promise<void> {
  try {
    await erase()
  } catch (error) {
    const isUnclear = error instanceof ApiError && ['network', 'server'].includes(error.code)
    if (!isUnclear) throw error
    if (!(await answerOf(isErased))) throw error
  }
}

async function answerOf(isErased: () => Promise<boolean>): Promise<boolean> {
  const deadline = performance.now() + NET_QUERY_DEADLINE_MS
  for (;;) {
    try {
      return await isErased()
    } catch (cause) {
      const isOver = performance.now() > deadline || !currentSession.get()
      if (isOver) throw new ErasureUnclearError(undefined, { cause })
    }
    await sleep(ASK_AGAIN_MS)
  }
}

/** A deleted account is refused whatever it asks. */
async function isAccountDeleted(): Promise<boolean> {
  try {
    await fetchPersonalEpoch()
    return false
  } catch (error) {
    if (error instanceof ApiError && error.code === 'account_deleted') return true
    throw error
  }
}

/**
 * Waits until the erased rows have left this device, or for as long as a user would. Whatever they
 * add to such a row in the meantime would be refused.
 */
function erasureArrival(epoch: number): Promise<void> {
  return new Promise((resolve) => {
    async function check(): Promise<void> {
      if ((await localEpoch()) >= epoch) end()
    }
    function end(): void {
      unwatch()
      clearTimeout(deadline)
      resolve()
    }
    const unwatch = watchTables(['userSettings'], 100, () => void check().catch(end))
    const deadline = setTimeout(end, NET_QUERY_DEADLINE_MS)
    check().catch(end)
  })
}
