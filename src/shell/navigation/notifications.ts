import { backFrom, open } from './moves'

export const openNotifications = () => open('/notifications')
export const closeNotifications = () => backFrom('/notifications')

/** Opens the screen that a tapped notification names. */
export const openPushTarget = (path: string) => open(path)
