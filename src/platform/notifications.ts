import { requireOptionalNativeModule } from 'expo'

export type PermissionAnswer = { granted: boolean; status: string; canAskAgain: boolean }

/** A tapped notification: the data it showed with, and how it came to the device. */
export type TapResponse = { data: unknown; trigger: unknown }

/** The device's push service, as far as the app uses it. */
export type Notifications = {
  readPermission(): Promise<PermissionAnswer>
  requestPermission(): Promise<PermissionAnswer>
  /** Creates or renames an Android channel; a locked screen never shows what arrives on it. */
  setChannel(id: string, channel: { name: string; importance: 'high' | 'default' }): Promise<void>
  deviceToken(): Promise<unknown>
  onDeviceToken(listener: (token: unknown) => void): () => void
  /** Asked for each notification that arrives while the app is in front. */
  showInForeground(decide: () => boolean): void
  /** The tap that launched the app, told once. */
  takeLaunchResponse(): TapResponse | null
  onTap(listener: (response: TapResponse) => void): () => void
  dismissAll(): Promise<void>
  /** Withdraws the device from push, which voids its token. */
  unregister(): Promise<void>
}

/**
 * Looks the push service up; null in a build without its native part, where the library can't even
 * be loaded. Throws when the part is there but the library fails.
 */
export function findNotifications(): Notifications | null {
  if (!requireOptionalNativeModule('ExpoPushTokenManager')) return null
  const library: typeof import('expo-notifications') = require('expo-notifications')
  type Response = import('expo-notifications').NotificationResponse
  const tapOf = ({ notification: { request } }: Response): TapResponse => ({
    data: request.content.data,
    trigger: request.trigger,
  })

  return {
    readPermission: () => library.getPermissionsAsync(),
    requestPermission: () => library.requestPermissionsAsync(),
    async setChannel(id, { name, importance }) {
      const { HIGH, DEFAULT } = library.AndroidImportance
      await library.setNotificationChannelAsync(id, {
        name,
        importance: importance === 'high' ? HIGH : DEFAULT,
        lockscreenVisibility: library.AndroidNotificationVisibility.PRIVATE,
      })
    },
    deviceToken: async () => (await library.getDevicePushTokenAsync()).data,
    onDeviceToken(listener) {
      const subscription = library.addPushTokenListener(({ data }) => listener(data))
      return () => subscription.remove()
    },
    showInForeground(decide) {
      library.setNotificationHandler({
        async handleNotification() {
          const shown = decide()
          return {
            shouldShowBanner: shown,
            shouldShowList: shown,
            shouldPlaySound: false,
            shouldSetBadge: false,
          }
        },
      })
    },
    takeLaunchResponse() {
      const response = library.getLastNotificationResponse()
      if (!response) return null
      library.clearLastNotificationResponse()
      return tapOf(response)
    },
    onTap(listener) {
      const subscription = library.addNotificationResponseReceivedListener((response) => {
        library.clearLastNotificationResponse()
        listener(tapOf(response))
      })
      return () => subscription.remove()
    },
    dismissAll: () => library.dismissAllNotificationsAsync(),
    unregister: () => library.unregisterForNotificationsAsync(),
  }
}
