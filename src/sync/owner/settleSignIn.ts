import { errorName } from '@/platform/errorText'
import { createStore } from '@/platform/store'
import { currentSession, isWebTransport, logout, type SignInResult } from '@/services'
import { uploadQueueCount } from '../connection/start'
import type { MigrationPlan } from './migration'
import {
  discardAutoseedAndConnect,
  discardForeignQueueAndConnect,
  isSignInSettled,
  migrateAndConnect,
  planAfterLogin,
  prepareAttachment,
  replaceLocalAndConnect,
} from './signIn'
import { oneOwnerAtATime, signOut } from './signOut'

/*
 * The device may hold data already: its user's own from before they had an account, or somebody
 * else's. A sign-in isn't over until it is settled what becomes of them, if need be by asking.
 */

/**
 * Whether a sign-in runs, from the first call to the end of its road: its form may be left, and
 * another opened, before it is over.
 */
export const signingIn = createStore(false)

/** What the user may do with the device's data; "leave" keeps it and signs them out again. */
export type DataChoice = 'keep' | 'replace' | 'leave'

/** What only the user can decide, and what they may choose; "unsent" writes are someone else's. */
export type DataQuestion = (
  | { kind: 'unsent'; count: number }
  | Extract<MigrationPlan, { kind: 'choice' | 'replace-only' | 'undecidable' }>
) & { choices: readonly [DataChoice, ...DataChoice[]] }

type Choose = (question: DataQuestion) => Promise<DataChoice>

/** "reload": a fresh page has to take over. "signed-out": the user would rather keep the data. */
type SignInOutcome = 'signed-in' | 'signed-out' | 'reload'

/** Settles what becomes of the device's data after any sign-in, and connects the sync. */
export async function settleSignIn(result: SignInResult, choose: Choose): Promise<SignInOutcome> {
  if (isWebTransport()) return settleBrowser(result, choose)
  const userId = result.user.id
  // They may sign out, or lose their session, before it is settled.
  const hasLeft = () => currentSession.get()?.userId !== userId
  try {
    const outcome = await oneOwnerAtATime(() => settleDevice(result, choose))
    if (hasLeft()) return 'signed-out'
    if (outcome === 'signed-out') await signOut()
    return outcome
  } catch (error) {
    if (hasLeft()) return 'signed-out'
    await leaveUnsettled(userId)
    throw error
  }
}

/** The start of the next page finds whose data the browser may hold, and erases all other. */
async function settleBrowser(
  { foreignOwner }: SignInResult,
  choose: Choose,
): Promise<SignInOutcome> {
  const count = foreignOwner ? await uploadQueueCount() : 0
  if (count === 0 || (await choose(aboutUnsent(count))) === 'replace') return 'reload'
  // Not `signOut`, which would erase what was to be kept.
  await logout()
  return 'signed-out'
}

async function settleDevice(result: SignInResult, choose: Choose): Promise<SignInOutcome> {
  const userId = result.user.id
  switch (await prepareAttachment(userId)) {
    case 'attach':
    case 'wipe':
      return 'signed-in'
    case 'wipe-blocked': {
      const count = await uploadQueueCount()
      if ((await choose(aboutUnsent(count))) === 'leave') return 'signed-out'
      await discardForeignQueueAndConnect(userId, count)
      return 'signed-in'
    }
    case 'migrate':
      return followPlan(await planAfterLogin(result), userId, choose)
  }
}

async function followPlan(
  plan: MigrationPlan,
  userId: string,
  choose: Choose,
): Promise<SignInOutcome> {
  switch (plan.kind) {
    case 'nothing-to-migrate':
      await discardAutoseedAndConnect(userId)
      return 'signed-in'
    case 'migrate':
      await migrateAndConnect(userId)
      return 'signed-in'
  }
  switch (await choose({ ...plan, choices: CHOICES[plan.kind] })) {
    case 'keep':
      await migrateAndConnect(userId, true)
      return 'signed-in'
    case 'replace':
      await replaceLocalAndConnect(userId)
      return 'signed-in'
    case 'leave':
      return 'signed-out'
  }
}

const CHOICES = {
  choice: ['keep', 'replace'],
  'replace-only': ['replace', 'leave'],
  undecidable: ['leave'],
} as const satisfies Partial<Record<DataQuestion['kind'], DataQuestion['choices']>>

const aboutUnsent = (count: number): DataQuestion => ({
  kind: 'unsent',
  count,
  choices: ['leave', 'replace'],
})

/** Without a decision, the data still belongs to its old owner, and so does the device. */
async function leaveUnsettled(userId: string): Promise<void> {
  try {
    if (!(await isSignInSettled(userId))) await signOut()
  } catch (error) {
    console.error(
      '[auth] незавершённый вход не отменён, его завершит следующий запуск',
      errorName(error),
    )
  }
}
