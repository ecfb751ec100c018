import { createPlatformKv } from '@/platform/kv'
import { currentSession } from '../session/session'
import { warnPush } from './facility'
import { refreshPushPermission } from './permission'

/** On what occasion pushes are offered; declining one leaves the others. */
export type PushOfferReason = 'security' | 'shared' | 'recurring'

const kv = createPlatformKv()
const declinedKey = (reason: PushOfferReason) => `kavro.push-offer-declined.${reason}`

/** Whether an offer makes sense: signed in, still possible to allow, and not declined before. */
export async function shouldOfferPush(reason: PushOfferReason): Promise<boolean> {
  if (!currentSession.get()) return false
  const permission = await refreshPushPermission()
  if (permission !== 'undetermined' && permission !== 'denied') return false
  try {
    return (await kv.get(declinedKey(reason))) === null
  } catch (error) {
    warnPush('отметка отказа не прочитана', error)
    return false
  }
}

/** Remembers that the user doesn't want this offer. */
export async function declinePushOffer(reason: PushOfferReason): Promise<void> {
  await kv
    .set(declinedKey(reason), '1')
    .catch((error) => warnPush('отметка отказа не записана', error))
}
