import { fieldOf, isPushUrl, PUSH_DATA_URL_KEY } from '@/core'

const PUSH_HOME = '/'
const PUSH_SIGN_IN = '/login'

/**
 * The address a push carries. It stands in the notification's own data, or in what the message
 * brought when the system showed it by itself: Android and iOS each have their place for that.
 */
export function pushDataUrl(data: unknown, trigger: unknown): unknown {
  const onAndroid = fieldOf(fieldOf(trigger, 'remoteMessage'), 'data')
  const onIos = fieldOf(trigger, 'payload')
  const urls = [data, onAndroid, onIos].map((place) => fieldOf(place, PUSH_DATA_URL_KEY))
  return urls.find((url) => url !== undefined)
}

/** The screen that a tap opens: a listed one, and only for someone who is signed in. */
export function pushHref(url: unknown, signedIn: boolean): string {
  if (!signedIn) return PUSH_SIGN_IN
  return isPushUrl(url) ? url : PUSH_HOME
}
