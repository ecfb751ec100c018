import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import {
  accountDeletedNotice,
  applyNoticeLanguage,
  dismissAccountDeletedNotice,
  loadAccountDeletedNotice,
  rememberNoticeLanguage,
  restoreLanguageAfterNotice,
  signalAccountDeleted,
  subscribeAccountDeletedSignal,
} from './accountDeletedNotice'
import { noticeStorage } from './noticeStorage'
import { dismissSignedOutNotice, loadSignedOutNotice, markSignedOut } from './signedOutNotice'

const FLAG = 'kavro.account-deleted'

beforeEach(dismissAccountDeletedNotice)

afterEach(() => {
  vi.restoreAllMocks()
})

it('signals a deleted account once until the notice is dismissed', async () => {
  const listener = vi.fn()
  const leave = subscribeAccountDeletedSignal(listener)
  signalAccountDeleted()
  signalAccountDeleted()
  expect(listener).toHaveBeenCalledTimes(1)
  expect(await noticeStorage.get(FLAG)).toBe('1')

  await dismissAccountDeletedNotice()
  expect(await noticeStorage.get(FLAG)).toBeNull()
  expect(await loadAccountDeletedNotice()).toBe(false)
  signalAccountDeleted()
  expect(listener).toHaveBeenCalledTimes(2)
  leave()
})

it('keeps the notice when the device does not let go of it', async () => {
  signalAccountDeleted()
  vi.spyOn(noticeStorage, 'remove').mockRejectedValueOnce(new Error('keystore locked'))
  await expect(dismissAccountDeletedNotice()).rejects.toThrow('keystore locked')
  expect(accountDeletedNotice.get()).toBe(true)
})

it('keeps a notice that is raised again while the old one is being dismissed', async () => {
  signalAccountDeleted()
  const dismissal = dismissAccountDeletedNotice()
  signalAccountDeleted()
  await dismissal
  expect([accountDeletedNotice.get(), await noticeStorage.get(FLAG)]).toEqual([true, '1'])
})

it('speaks the deleted account’s language until it is dismissed', async () => {
  const localizer = {
    language: 'en',
    async changeLanguage(language: string) {
      localizer.language = language
    },
  }
  signalAccountDeleted()
  rememberNoticeLanguage('ru')
  await applyNoticeLanguage(localizer)
  await applyNoticeLanguage(localizer)
  expect(localizer.language).toBe('ru')
  restoreLanguageAfterNotice(localizer)
  expect(localizer.language).toBe('en')
})

it('stores the signed-out notice until the next sign-in', async () => {
  markSignedOut()
  expect(await noticeStorage.get('kavro.signed-out-notice')).toBe('1')
  dismissSignedOutNotice()
  await loadSignedOutNotice()
  expect(await noticeStorage.get('kavro.signed-out-notice')).toBeNull()
})
