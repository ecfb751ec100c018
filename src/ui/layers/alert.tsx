import { Alert } from 'react-native'
import { isAppActive, subscribeAppForeground } from '@/platform/foreground'

export interface AlertButton {
  readonly text: string
  readonly style?: 'default' | 'cancel' | 'destructive'
  readonly onPress?: () => unknown
}

export interface AlertOptions {
  /** Whether the question may be closed without pressing one of its buttons. */
  readonly cancelable?: boolean
}

/** Asks through the system's own dialog, once the app is in front: Android loses any that comes before. */
export function showAlert(
  title: string,
  message: string | undefined,
  buttons: readonly AlertButton[],
  options?: AlertOptions,
): void {
  const show = () =>
    Alert.alert(
      title,
      message,
      buttons.map((button) => ({ ...button })),
      { ...options, onDismiss: options?.cancelable === false ? askAgain : undefined },
    )
  // Android takes a dialog away without an answer when it builds the app's window anew.
  const askAgain = () => showAlert(title, message, buttons, options)

  if (isAppActive()) {
    show()
    return
  }
  const stopWaiting = subscribeAppForeground(() => {
    stopWaiting()
    show()
  })
}

/** Draws the questions where the system draws none; a phone needs nothing here. */
export const WebAlertHost = () => null
