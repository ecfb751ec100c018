import type { PermissionAnswer } from '@/platform/notifications'
import { createStore } from '@/platform/store'
import { loadNotifications, warnPush } from './facility'

export type PushPermission =
  | 'checking'
  | 'unsupported'
  | 'granted'
  /** The user was never asked. */
  | 'undetermined'
  /** Refused, but the system will ask again. */
  | 'denied'
  /** Refused for good; only the system's settings can change it. */
  | 'blocked'

export const pushPermission = createStore<PushPermission>('checking')

export function setPermission(value: PushPermission): PushPermission {
  pushPermission.set(value)
  return value
}

export function toPermission({ granted, status, canAskAgain }: PermissionAnswer): PushPermission {
  if (granted) return 'granted'
  if (status === 'undetermined') return 'undetermined'
  return canAskAgain ? 'denied' : 'blocked'
}

/** Reads the permission anew; one that can't be read stays as it was. */
export async function refreshPushPermission(): Promise<PushPermission> {
  const notifications = loadNotifications()
  if (!notifications) return setPermission('unsupported')
  try {
    return setPermission(toPermission(await notifications.readPermission()))
  } catch (error) {
    warnPush('статус разрешения не прочитан', error)
    return pushPermission.get()
  }
}
