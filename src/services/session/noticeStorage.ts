import { errorName } from '@/platform/errorText'
import { createPlatformKv, type Kv } from '@/platform/kv'
import { createPromiseChain } from '@/platform/promiseChain'

const kv = createPlatformKv()
const inTurn = createPromiseChain()

/**
 * Where notices outlive a restart. Reads and writes take turns: a stored account-deleted notice
 * makes the next start erase the device, so a late write must never undo a removal.
 */
export const noticeStorage: Kv = {
  get: (key) => inTurn(() => kv.get(key)),
  set: (key, value) => inTurn(() => kv.set(key, value)),
  remove: (key) => inTurn(() => kv.remove(key)),
}

/** Lets a write run on by itself; the notice in memory holds whether or not it succeeds. */
export function unawaited(write: Promise<void>): void {
  write.catch((error: unknown) => {
    console.warn('[auth] уведомление не сохранено', errorName(error))
  })
}

/** Whether a notice is stored; an unreadable one counts as none. */
export async function isNoticeStored(key: string): Promise<boolean> {
  try {
    return (await noticeStorage.get(key)) === '1'
  } catch {
    return false
  }
}
