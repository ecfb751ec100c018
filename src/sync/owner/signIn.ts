import { bootResult, publishBootOutcome } from '@/data/owner/bootOutcome'
import { foreignOwner, hasSettings, localOwner, ownerId } from '@/data/owner/owner'
import { createPlatformKv } from '@/platform/kv'
import { forgetOwnerNotes } from '@/platform/ownerNotes'
import {
  currentSession,
  hasBrowserData,
  type SignInResult,
  SYNC_ENABLED,
  sessionChangedError,
} from '@/services'
import { disconnectAndClear, startSync, stopInFlight, uploadQueueCount } from '../connection/start'
import { learnAccountEpoch } from '../erasure/epoch'
import { armRecurringTriggers } from '../recurring/triggers'
import { scheduleAccountBootstrap } from './accountBootstrap'
import {
  type AttachmentDecision,
  claimDevice,
  clearIntent,
  clearWipeMarker,
  decideAttachment,
  LocalDataUntouchedError,
  readIntent,
  readWipeMarker,
  releaseDevice,
  resolveBinding,
  writeWipeMarker,
} from './binding'
import { hasOwnData, type LocalData, localDataOf } from './localData'
import { type MigrationPlan, migrateLocalUser, planMigration, resumeMigration } from './migration'

/*
 * A sign-in stores its session first. Then one of the roads below settles what becomes of the data
 * on this device, and only at its end does the sync connect. Whoever signs out before that end takes
 * nothing of it along.
 */

const kv = createPlatformKv()

// ---- Finding the road ------------------------------------------------------------------------

/** The first step after every sign-in; "migrate" leaves the choice of a road to the plan. */
export async function prepareAttachment(userId: string): Promise<AttachmentDecision> {
  // What an earlier sign-in left undone is decided anew. The next start must not take it up.
  await clearIntent(kv)
  await clearWipeMarker(kv)
  const binding = await resolveBinding(kv)
  if (binding !== null && (await isHeldWithoutAccount(binding, userId))) {
    // Should the app end before the user has chosen, the next start must find them undecided.
    await releaseDevice(kv)
    return 'migrate'
  }
  const decision = decideAttachment(binding, userId)
  if (decision === 'migrate') return decision

  if (decision === 'attach') {
    localOwner.set(userId)
    await claimDevice(kv, userId)
    await learnAccountEpoch({ userId, restampQueue: false, hold: false })
    requireSignedIn(userId)
    await connect()
    if (bootResult.get().outcome === 'awaiting-account') scheduleAccountBootstrap(userId)
    return decision
  }

  if (!SYNC_ENABLED) throw new LocalDataUntouchedError('wipe')
  if ((await uploadQueueCount()) > 0) return 'wipe-blocked'
  await replaceWithAccount(userId)
  return decision
}

/**
 * After a sign-out that came before the account's data, someone without an account may have entered
 * theirs on a device that is still bound to the account.
 */
async function isHeldWithoutAccount(binding: string, userId?: string): Promise<boolean> {
  if ((await foreignOwner([binding])) === null) return false
  return binding === userId || !(await hasSettings(binding))
}

/** What can become of the device's data; changes nothing. */
export async function planAfterLogin({
  user,
  account,
}: Pick<SignInResult, 'user' | 'account'>): Promise<MigrationPlan> {
  const owner = localOwner.get()
  if (owner === null) {
    console.warn('[migrate] план не считается: локальный владелец неизвестен')
    return { kind: 'undecidable', reason: 'unknown-currency' }
  }
  const stranger = await foreignOwner([owner, user.id])
  if (stranger) {
    console.warn(
      `[migrate] план не считается: в базе строки ${stranger}, ` +
        `локальный владелец ${owner}, вход как ${user.id}`,
    )
    return { kind: 'undecidable', reason: 'foreign-rows' }
  }
  const { hasLocalData, mainCurrency } = await localDataOf(owner)
  return planMigration({ account, hasLocalData, localMainCurrency: mainCurrency })
}

/** What a new account could take over from this device. */
export async function localDataForRegistration(): Promise<LocalData> {
  const owner = localOwner.get()
  const isNone = owner === null || (await isHeldByAccount())
  return isNone ? { hasLocalData: false, mainCurrency: null } : localDataOf(owner)
}

/** Whether the device holds an account's data, which give way when a new account signs in. */
export async function isHeldByAccount(): Promise<boolean> {
  if (hasBrowserData()) return true
  const binding = await resolveBinding(kv)
  return binding !== null && !(await isHeldWithoutAccount(binding))
}

/**
 * Whether a road was taken for this user. If the app was closed at the question, or failed before
 * it, nothing was decided, and the data still belongs to its old owner.
 */
export async function isSignInSettled(userId: string): Promise<boolean> {
  if (await isClaimedBy(userId)) return true
  return (await readWipeMarker(kv)) !== null || (await readIntent(kv)) !== null
}

/** Whether the device's data is this user's, and not still that of who had it before their sign-in. */
export const holdsDataOf = async (userId: string): Promise<boolean> =>
  (await foreignOwner([userId])) === null || isClaimedBy(userId)

async function isClaimedBy(userId: string): Promise<boolean> {
  const binding = await resolveBinding(kv)
  return binding === userId && !(await isHeldWithoutAccount(binding))
}

// ---- The roads -------------------------------------------------------------------------------

/** Keeps the local data and moves it into the account. */
export async function migrateAndConnect(userId: string, accountHasData = false): Promise<void> {
  const from = ownerId()
  const moves = from !== userId
  // What is queued was written without an account, so no erasure of its data can have meant it.
  await learnAccountEpoch({ userId, restampQueue: moves, hold: moves })
  requireSignedIn(userId)
  if (moves) {
    const intent = { from, to: userId, ...(accountHasData && { accountHasData }) }
    await migrateLocalUser(kv, intent, () => requireSignedIn(userId))
  }
  await claimDevice(kv, userId)
  await connect()
}

/** Gives the local data up for the account's. */
export async function replaceLocalAndConnect(userId: string): Promise<void> {
  if (!SYNC_ENABLED) throw new LocalDataUntouchedError('replace')
  await replaceWithAccount(userId)
}

/** Takes the account's data in place of what every new owner starts with. */
export async function discardAutoseedAndConnect(userId: string): Promise<void> {
  const owner = localOwner.get()
  if (owner === null || !(await hasOwnData(owner))) return replaceLocalAndConnect(userId)
  console.warn(
    `[migrate] отмена стирания: план сказал, что данных нет, но у ${owner} есть строки, переносим`,
  )
  await migrateAndConnect(userId)
}

/** Drops another account's unsent writes; the user has agreed to lose `shownCount` of them. */
export async function discardForeignQueueAndConnect(
  userId: string,
  shownCount: number,
): Promise<void> {
  const count = await uploadQueueCount()
  if (count !== shownCount) {
    console.warn(`[migrate] чужая очередь: показано ${shownCount}, стирается ${count}`)
  }
  await replaceLocalAndConnect(userId)
}

/** Finishes what an end of the app has interrupted, before anybody can sign in. */
export async function resumeInterruptedOnBoot(): Promise<void> {
  const userId = currentSession.get()?.userId
  const wipeFor = await readWipeMarker(kv)
  const moveTo = (await readIntent(kv))?.to
  if (userId && userId === wipeFor) return wipeAndClaim(userId)
  // The user of a change that failed has left since: now it would take what others have entered.
  if (wipeFor !== null) await clearWipeMarker(kv)
  if (userId && userId === moveTo) await resumeMigration(kv)
  else await clearIntent(kv)
}

// ---- Their common steps ----------------------------------------------------------------------

function requireSignedIn(userId: string): void {
  if (currentSession.get()?.userId !== userId) throw sessionChangedError()
}

async function replaceWithAccount(userId: string): Promise<void> {
  requireSignedIn(userId)
  await wipeAndClaim(userId)
  await connect()
  scheduleAccountBootstrap(userId)
}

/** The marker comes first and goes last, so that the next start repeats an interrupted run. */
async function wipeAndClaim(userId: string): Promise<void> {
  await writeWipeMarker(kv, userId)
  await disconnectAndClear()
  // Until the account's data is here, screens must not take its user for a newcomer.
  publishBootOutcome('awaiting-account')
  localOwner.set(userId)
  await forgetOwnerNotes()
  await claimDevice(kv, userId)
  await learnAccountEpoch({ userId, restampQueue: false })
  await clearIntent(kv)
  await clearWipeMarker(kv)
}

/** A start during a stop would take the connection that is ending for its own. */
async function connect(): Promise<void> {
  await stopInFlight()
  await startSync()
  // What had come due before the sign-in is posted once the device has heard of the others.
  armRecurringTriggers()
}
