import { Alert } from 'react-native'

export interface AlertButton {
  readonly text: string
  readonly style?: 'default' | 'cancel' | 'destructive'
  readonly onPress?: () => unknown
}

export interface AlertOptions {
  /** Whether the question may be closed without pressing one of its buttons. */
  readonly cancelable?: boolean
}

/** Asks through the system's own dialog. */
export function showAlert(
  title: string,
  message: string | undefined,
  buttons: readonly AlertButton[],
  options?: AlertOptions,
): void {
  Alert.alert(
    title,
    message,
    buttons.map((button) => ({ ...button })),
    { ...options },
  )
}

/** Draws the questions where the system draws none; a phone needs nothing here. */
export const WebAlertHost = () => null
