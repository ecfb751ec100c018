import { getUserSettings } from '@/data/access/settings'
import { ensureDatabaseReady, unopenedDatabase } from '@/data/database'
import {
  type BootDetail,
  type BootOutcome,
  bootResult,
  publishBootOutcome,
} from '@/data/owner/bootOutcome'
import { AmbiguousLocalOwnerError, ensureOwner, foreignOwner, localOwner } from '@/data/owner/owner'
import { restoreScopeOnBoot } from '@/data/spaces/openSpace'
import { platformName } from '@/platform/device'
import { currentSession, initAuth, settleBrowserSession } from '@/services'
import {
  applyLocalDbPolicyOnBoot,
  armRecurringTriggers,
  completeLocalSetup,
  isSignInSettled,
  prepareAccountErasure,
  resumeInterruptedOnBoot,
  scheduleAccountBootstrap,
  signingIn,
  signOut,
  startClockJumpWatch,
  startSync,
} from '@/sync'
import { leaveDataToNewerBuild } from '../dock/staleBuild'
import { giveWayWhenAsked } from '../gates/giveWay'
import { tabLock } from '../gates/tabLock'

/**
 * Brings the device to where screens may read and write. Every step tolerates a repeat, so a failed
 * start is simply run again.
 */
export async function bootstrapData(): Promise<BootOutcome> {
  // For another text size or language Android builds the window anew, and the code runs on. A sign-in
  // under way settles by itself whose data this is: here it would look like one that was abandoned.
  const { outcome: known } = bootResult.get()
  if (known !== null && signingIn.get()) return known

  startClockJumpWatch()
  await settleBrowser()
  await ensureDatabaseReady()
  await initAuth()
  await tolerate('стирание удалённого аккаунта не выполнено', prepareAccountErasure)

  const policy = await applyLocalDbPolicyOnBoot(currentSession.get() !== null)
  if (policy === 'signed-out') return 'awaiting-account'

  await tolerate('прерванная работа не завершена', resumeInterruptedOnBoot)
  const { outcome, detail } = await bootstrapLocalData()
  if (outcome === 'local') {
    await tolerate('область не восстановлена, открыта личная', restoreScopeOnBoot)
  }

  publishBootOutcome(outcome, detail)
  if (outcome === 'unresolved') {
    console.warn('[bootstrap] владелец данных не определён, синхронизация не запущена')
    return outcome
  }
  if (outcome === 'local') armRecurringTriggers()
  await tolerate('синхронизация не подключена', () => connect(outcome))
  return outcome
}

/** A browser lets one tab work, and learns whose data it holds before it opens any. */
async function settleBrowser(): Promise<void> {
  if (platformName !== 'web') return
  await tabLock.acquire()
  // The user may have updated the app in another tab while this one stood in line.
  await leaveDataToNewerBuild()
  giveWayWhenAsked()
  await settleBrowserSession(unopenedDatabase)
}

async function connect(outcome: BootOutcome): Promise<void> {
  const session = currentSession.get()
  await startSync()
  if (outcome === 'awaiting-account' && session) scheduleAccountBootstrap(session.userId)
}

/** Runs a step without which the app can still start. */
async function tolerate(failure: string, step: () => Promise<unknown>): Promise<void> {
  try {
    await step()
  } catch (error) {
    console.error(`[bootstrap] ${failure}`, error)
  }
}

type LocalData = { outcome: BootOutcome; detail?: BootDetail }

/** Finds out whose data the device holds, and readies it for the screens. */
async function bootstrapLocalData(): Promise<LocalData> {
  const session = currentSession.get()
  if (!session) return openLocalOwner()

  const foreign = await foreignOwner([session.userId])
  if (foreign === null) return openAccount(session.userId)
  if (await isSignInSettled(session.userId)) {
    console.warn(`[bootstrap] вход как ${session.userId}, но в базе строки ${foreign}`)
    return { outcome: 'unresolved', detail: { reason: 'foreign-rows', owners: [foreign] } }
  }
  console.warn('[bootstrap] вход не был доведён до конца, продолжаем без аккаунта')
  await signOut()
  return openLocalOwner()
}

async function openLocalOwner(): Promise<LocalData> {
  try {
    const { settings } = await ensureOwner()
    await completeLocalSetup(settings.locale)
    return { outcome: 'local' }
  } catch (error) {
    if (!(error instanceof AmbiguousLocalOwnerError)) throw error
    const { owners } = error
    console.warn(`[bootstrap] владелец данных неоднозначен: ${owners.join(', ')}`)
    return { outcome: 'unresolved', detail: { reason: 'ambiguous-owner', owners } }
  }
}

async function openAccount(userId: string): Promise<LocalData> {
  localOwner.set(userId)
  const settings = await getUserSettings()
  if (!settings) return { outcome: 'awaiting-account' }
  await completeLocalSetup(settings.locale)
  return { outcome: 'local' }
}
