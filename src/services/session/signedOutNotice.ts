import { createStore, useStore } from '@/platform/store'
import { isNoticeStored, noticeStorage, unawaited } from './noticeStorage'

const KEY = 'kavro.signed-out-notice'

const shown = createStore(false)

/** Tells the user, also after a restart, that the session ended without them. */
export function markSignedOut(): void {
  shown.set(true)
  unawaited(noticeStorage.set(KEY, '1'))
}

export function dismissSignedOutNotice(): void {
  shown.set(false)
  unawaited(noticeStorage.remove(KEY))
}

/** Brings back a notice that an earlier run left. */
export async function loadSignedOutNotice(): Promise<void> {
  if (await isNoticeStored(KEY)) shown.set(true)
}

export const signedOutNoticeSnapshot = shown.get
export const subscribeSignedOutNotice = shown.subscribe
export const useSignedOutNotice = (): boolean => useStore(shown)
