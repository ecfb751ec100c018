import { errorName } from '@/platform/errorText'
import { findNotifications, type Notifications } from '@/platform/notifications'

let found: { notifications: Notifications | null } | null = null

/** The device's push service; null in a build without it, where every push operation does nothing. */
export function loadNotifications(): Notifications | null {
  found ??= { notifications: findOrWarn() }
  return found.notifications
}

export const pushSupported = (): boolean => loadNotifications() !== null

function findOrWarn(): Notifications | null {
  try {
    const notifications = findNotifications()
    if (!notifications) {
      console.warn('[push] нативного модуля уведомлений нет в этой сборке, пуши выключены')
    }
    return notifications
  } catch (error) {
    warnPush('библиотека уведомлений не загрузилась, пуши выключены', error)
    return null
  }
}

/** Logs a failure by its name alone: the messages of push errors can quote the device's token. */
export function warnPush(what: string, error: unknown): void {
  console.warn(`[push] ${what}`, errorName(error))
}
