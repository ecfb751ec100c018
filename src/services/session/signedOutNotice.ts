import { createStore } from '@/platform/store'
import { isNoticeStored, noticeStorage, unawaited } from './noticeStorage'

const KEY = 'kavro.signed-out-notice'

export const signedOutNotice = createStore(false)

/** Tells the user, also after a restart, that the session ended without them. */
export function markSignedOut(): void {
  signedOutNotice.set(true)
  unawaited(noticeStorage.set(KEY, '1'))
}

export function dismissSignedOutNotice(): void {
  signedOutNotice.set(false)
  unawaited(noticeStorage.remove(KEY))
}

/** Brings back a notice that an earlier run left. */
export async function loadSignedOutNotice(): Promise<void> {
  if (await isNoticeStored(KEY)) signedOutNotice.set(true)
}
