import type { Translate } from '@/i18n'
import { errorName } from '@/platform/errorText'
import { logout, type SignInResult } from '@/services'
import { pathAfterSignIn } from '@/shell/pathAfterSignIn'
import {
  discardAutoseedAndConnect,
  discardForeignQueueAndConnect,
  isSignInSettled,
  type MigrationPlan,
  migrateAndConnect,
  planAfterLogin,
  prepareAttachment,
  reloadAfterSignIn,
  replaceLocalAndConnect,
  signOut,
  uploadQueueCount,
} from '@/sync'
import { type AlertButton, showAlert } from '@/ui/layers/alert'
import { showConfirm } from '@/ui/layers/confirmStore'

/*
 * The device may hold data already: its user's own from before they had an account, or somebody
 * else's. A sign-in isn't over until it is settled what becomes of them, if need be by asking.
 */

/** "leaving": a fresh page takes over. "signed-out": the user would rather keep the data. */
type SignInOutcome = 'signed-in' | 'signed-out' | 'leaving'

export async function settleSignIn(result: SignInResult, t: Translate): Promise<SignInOutcome> {
  if (result.foreignOwner && !(await mayDropQueue(await uploadQueueCount(), t))) {
    // Not `signOut`, which would erase what was to be kept.
    await logout()
    return 'signed-out'
  }
  if (reloadAfterSignIn(pathAfterSignIn())) return 'leaving'
  try {
    return await settleLocalData(result, t)
  } catch (error) {
    await leaveUnsettled(result.user.id)
    throw error
  }
}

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

async function settleLocalData(result: SignInResult, t: Translate): Promise<SignInOutcome> {
  const userId = result.user.id
  switch (await prepareAttachment(userId)) {
    case 'attach':
    case 'wipe':
      return 'signed-in'
    case 'wipe-blocked': {
      const count = await uploadQueueCount()
      if (await mayDropQueue(count, t)) {
        await discardForeignQueueAndConnect(userId, count)
        return 'signed-in'
      }
      await signOut()
      return 'signed-out'
    }
    case 'migrate':
      return followPlan(await planAfterLogin(result), userId, t)
  }
}

async function followPlan(
  plan: MigrationPlan,
  userId: string,
  t: Translate,
): Promise<SignInOutcome> {
  const keep: Answer = {
    text: t('auth.migrate.keepLocal'),
    act: () => migrateAndConnect(userId, true),
    outcome: 'signed-in',
  }
  const replace: Answer = {
    text: t('auth.migrate.useAccount'),
    act: () => replaceLocalAndConnect(userId),
    outcome: 'signed-in',
    style: 'destructive',
  }
  const leave: Answer = {
    text: t('auth.migrate.leaveAsIs'),
    act: signOut,
    outcome: 'signed-out',
  }
  switch (plan.kind) {
    case 'nothing-to-migrate':
      await discardAutoseedAndConnect(userId)
      return 'signed-in'
    case 'migrate':
      await migrateAndConnect(userId)
      return 'signed-in'
    case 'choice':
      return ask(t('auth.migrate.choiceTitle'), t('auth.migrate.choiceBody'), [keep, replace])
    case 'replace-only': {
      const currencies = { account: plan.accountCurrency, local: plan.localCurrency }
      return ask(
        t('auth.migrate.currencyMismatchTitle'),
        t('auth.migrate.currencyMismatchBody', currencies),
        [replace, leave],
      )
    }
    case 'undecidable':
      return ask(
        t('auth.migrate.undecidableTitle'),
        plan.reason === 'foreign-rows'
          ? t('auth.migrate.undecidableForeignBody')
          : t('auth.migrate.undecidableCurrencyBody'),
        [leave],
      )
  }
}

type Answer = Pick<AlertButton, 'text' | 'style'> & {
  act: () => Promise<void>
  outcome: SignInOutcome
}

/** Asks what can't be left open, and ends once the chosen action has. */
const ask = (title: string, message: string, answers: readonly Answer[]): Promise<SignInOutcome> =>
  new Promise((resolve, reject) => {
    const buttons = answers.map(({ act, outcome, ...button }) => ({
      ...button,
      onPress: () => act().then(() => resolve(outcome), reject),
    }))
    showAlert(title, message, buttons, { cancelable: false })
  })

/** Whether another account's unsent writes may go; without an answer they stay. */
function mayDropQueue(count: number, t: Translate): Promise<boolean> {
  if (count === 0) return Promise.resolve(true)
  return new Promise((resolve) => {
    const keep = () => resolve(false)
    showConfirm({
      testID: 'foreign-queue',
      title: t('auth.migrate.foreignQueueTitle', { count }),
      message: t('auth.migrate.foreignQueueBody'),
      buttons: [
        {
          text: t('auth.migrate.foreignQueueCancel'),
          tone: 'primary',
          role: 'cancel',
          onPress: keep,
        },
        {
          text: t('auth.migrate.foreignQueueWipe'),
          tone: 'danger',
          onPress: () => resolve(true),
        },
      ],
      onDropped: keep,
    })
  })
}
