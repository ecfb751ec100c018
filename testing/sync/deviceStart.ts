import { getUserSettings } from '@/data/access/settings'
import { ensureDatabaseReady } from '@/data/database'
import { type BootOutcome, publishBootOutcome } from '@/data/owner/bootOutcome'
import {
  AmbiguousLocalOwnerError,
  ensureCurrentUser,
  foreignOwner,
  setCurrentUserId,
} from '@/data/owner/owner'
import { armRecurringTriggers } from '@/data/recurring/triggers'
import { restoreScopeOnBoot } from '@/data/scope/activeScope'
import { getSession, initAuth } from '@/services'
import {
  completeLocalSetup,
  prepareAccountErasure,
  resumeInterruptedOnBoot,
  scheduleAccountBootstrap,
  startClockJumpWatch,
  startSync,
} from '@/sync'

/** The app's start without its screens. */
export async function startApp(): Promise<BootOutcome> {
  startClockJumpWatch()
  await ensureDatabaseReady()
  await initAuth()
  await prepareAccountErasure()
  await resumeInterruptedOnBoot()
  const outcome = await findOwner()
  if (outcome === 'local') await restoreScopeOnBoot()
  publishBootOutcome(outcome)
  if (outcome === 'local') armRecurringTriggers()
  if (outcome === 'unresolved') return outcome
  const session = getSession()
  await startSync()
  if (outcome === 'awaiting-account' && session) scheduleAccountBootstrap(session.userId)
  return outcome
}

async function findOwner(): Promise<BootOutcome> {
  const session = getSession()
  if (!session) return findLocalOwner()
  if (await foreignOwner([session.userId])) return 'unresolved'
  setCurrentUserId(session.userId)
  const settings = await getUserSettings()
  if (!settings) return 'awaiting-account'
  await completeLocalSetup(settings.locale)
  return 'local'
}

async function findLocalOwner(): Promise<BootOutcome> {
  try {
    const { settings } = await ensureCurrentUser()
    await completeLocalSetup(settings.locale)
    return 'local'
  } catch (error) {
    if (error instanceof AmbiguousLocalOwnerError) return 'unresolved'
    throw error
  }
}
