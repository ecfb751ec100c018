import type { Notifications } from './notifications.ts'

export type { Notifications, PermissionAnswer, TapResponse } from './notifications.ts'

/** The browser edition has no push. */
export const findNotifications = (): Notifications | null => null
