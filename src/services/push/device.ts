import type { PushChannel } from '@/core'
import { platformName } from '@/platform/device'
import { createPlatformKv } from '@/platform/kv'
import { waitAtMost } from '@/platform/patience'
import { createPromiseChain } from '@/platform/promiseChain'
import { registerPushDeviceRequest, unregisterPushDeviceRequest } from '../api/dataApi'
import { currentSession } from '../session/session'
import { ensurePushChannels } from './channels'
import { loadNotifications, warnPush } from './facility'
import {
  type PushPermission,
  refreshPushPermission,
  setPermission,
  toPermission,
} from './permission'

/*
 * Whose pushes this device receives. The owner is stored before the service learns the token and
 * forgotten only after the token is void, so that an interrupted sign-out can always be finished.
 * Every step that touches the device's push state takes its turn on one queue.
 */
const OWNER_KEY = 'kavro.push.device-owner'
const RELEASE_DEADLINE_MS = 4000

const kv = createPlatformKv()
const inTurn = createPromiseChain()

/** The user and token that the service last accepted; none after a sign-out. */
let registered: string | null = null

let nameOf: (channel: PushChannel) => string = (channel) => channel

export function setChannelNames(channelName: (channel: PushChannel) => string): void {
  nameOf = channelName
}

type RegistrationResult = 'skipped' | 'failed' | 'registered'

/** Registers this device for the signed-in user, if pushes are allowed; never asks for it. */
export async function registerPushDevice(): Promise<RegistrationResult> {
  return loadNotifications() ? inTurn(register) : 'skipped'
}

async function register(): Promise<RegistrationResult> {
  const notifications = loadNotifications()
  const userId = currentSession.get()?.userId
  if (!notifications || !userId || (await refreshPushPermission()) !== 'granted') return 'skipped'
  try {
    await ensurePushChannels(notifications, nameOf)
    const token = await notifications.deviceToken()
    return typeof token === 'string' && token ? await sendToken(userId, token) : 'failed'
  } catch (error) {
    warnPush('регистрация устройства не выполнена', error)
    return 'failed'
  }
}

async function sendToken(userId: string, token: string): Promise<RegistrationResult> {
  const registration = `${userId}:${token}`
  if (registration === registered) return 'skipped'
  await kv.set(OWNER_KEY, userId).catch((error) => warnPush('владелец токена не записан', error))
  const platform = platformName === 'ios' ? 'ios' : 'android'
  await registerPushDeviceRequest({ platform, token })
  if (currentSession.get()?.userId === userId) registered = registration
  return 'registered'
}

/** Registers a token that the push service has replaced while the app runs. */
export function registerNewToken(token: unknown): void {
  const userId = currentSession.get()?.userId
  if (!userId || typeof token !== 'string') return
  inTurn(() => sendToken(userId, token)).catch((error) =>
    warnPush('новый токен не зарегистрирован', error),
  )
}

/** Asks the user to allow pushes and registers the device when they do. */
export async function enablePush(): Promise<PushPermission> {
  const notifications = loadNotifications()
  if (!notifications) return setPermission('unsupported')
  try {
    // Android asks for the permission only once there is a channel.
    await ensurePushChannels(notifications, nameOf)
    const permission = setPermission(toPermission(await notifications.requestPermission()))
    if (permission === 'granted') await registerPushDevice()
    return permission
  } catch (error) {
    warnPush('запрос разрешения не выполнен', error)
    return refreshPushPermission()
  }
}

/** Asks the service to forget this device's token, while the session still stands. */
export async function releasePushDevice(): Promise<void> {
  if (!loadNotifications() || !currentSession.get()) return
  try {
    await unregisterPushDeviceRequest(RELEASE_DEADLINE_MS)
  } catch (error) {
    warnPush('токен на сервере не снят, снимет завершение сессии', error)
  }
}

/**
 * Takes shown notifications away and voids the device's token; harmless when repeated. Where the push
 * service is slow to answer, the next user's registration waits for it, but nobody else does.
 */
export function clearDevicePush(): Promise<void> {
  registered = null
  return waitAtMost(RELEASE_DEADLINE_MS, inTurn(clear))
}

async function clear(): Promise<void> {
  registered = null
  const notifications = loadNotifications()
  if (!notifications) return
  await notifications.dismissAll().catch((error) => warnPush('уведомления не убраны', error))
  try {
    await notifications.unregister()
  } catch (error) {
    // The stored owner stays, so that a later check tries again.
    warnPush('токен FCM не сброшен', error)
    return
  }
  await kv.remove(OWNER_KEY).catch((error) => warnPush('владелец токена не снят', error))
}

/** Clears the device when its token belongs to someone who isn't signed in any more. */
export function clearStaleOwner(): Promise<void> {
  return inTurn(async () => {
    try {
      const owner = await kv.get(OWNER_KEY)
      if (owner && owner !== currentSession.get()?.userId) await clear()
    } catch (error) {
      warnPush('владелец токена не прочитан', error)
    }
  })
}
