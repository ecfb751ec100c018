import type { Localizer } from '@/i18n'
import { createListeners } from '@/platform/listeners'
import { createStore } from '@/platform/store'
import { setSignedOutIntent } from '../web/browserState'
import { isNoticeStored, noticeStorage, unawaited } from './noticeStorage'

/*
 * While this notice is stored, every start erases the device. It is therefore gone only when its
 * removal has really succeeded; until then it stays on screen.
 */
const FLAG_KEY = 'kavro.account-deleted'
const LANGUAGE_KEY = 'kavro.account-deleted-language'

export const accountDeletedNotice = createStore(false)
const signalListeners = createListeners()
let signalled = false
let timesRaised = 0
let languageBefore: string | null = null

/** Tells the user, also after a restart, that the account is gone. */
export function showAccountDeletedNotice(): void {
  timesRaised++
  accountDeletedNotice.set(true)
  unawaited(noticeStorage.set(FLAG_KEY, '1'))
}

/** Shows the notice and has the device erased, once until the notice is dismissed. */
export function signalAccountDeleted(): void {
  showAccountDeletedNotice()
  if (signalled) return
  signalled = true
  signalListeners.tell()
}

export const subscribeAccountDeletedSignal = signalListeners.add

/** Brings back a notice that an earlier run left; gives whether it shows. */
export async function loadAccountDeletedNotice(): Promise<boolean> {
  if (await isNoticeStored(FLAG_KEY)) accountDeletedNotice.set(true)
  return accountDeletedNotice.get()
}

/**
 * Takes the notice away for good. Rejects when the device refuses, and the notice then stays: the
 * next start would erase whatever the user enters from here on.
 */
export async function dismissAccountDeletedNotice(): Promise<void> {
  // A browser's cookie still names the account, and would bring the notice back with every load.
  if (accountDeletedNotice.get()) setSignedOutIntent()
  const raisedBefore = timesRaised
  await noticeStorage.remove(FLAG_KEY)
  unawaited(noticeStorage.remove(LANGUAGE_KEY))
  // Another deletion was reported meanwhile, and its own notice is stored by now.
  if (timesRaised !== raisedBefore) return
  signalled = false
  accountDeletedNotice.set(false)
}

/** Keeps the language of the deleted account for its notice. */
export function rememberNoticeLanguage(language: string): void {
  if (language) unawaited(noticeStorage.set(LANGUAGE_KEY, language))
}

/** Switches to the deleted account's language while its notice shows. */
export async function applyNoticeLanguage(localizer: Localizer): Promise<void> {
  if (!accountDeletedNotice.get()) return
  const language = await noticeStorage.get(LANGUAGE_KEY).catch(() => null)
  if (!language || language === localizer.language) return
  languageBefore ??= localizer.language
  await localizer.changeLanguage(language).catch(() => {})
}

/** Gives the device its own language back once the notice is dismissed. */
export function restoreLanguageAfterNotice(localizer: Localizer): void {
  const language = languageBefore
  languageBefore = null
  if (language && language !== localizer.language) {
    localizer.changeLanguage(language).catch(() => {})
  }
}
