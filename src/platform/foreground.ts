import { AppState } from 'react-native'
import { rereadTimeZone } from './timeZone'

/** Calls back on every return of the app to the foreground. */
export function subscribeAppForeground(callback: () => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => {
    if (state !== 'active') return
    // Meanwhile the user may have arrived elsewhere, and `callback` may ask what day it is.
    rereadTimeZone()
    callback()
  })
  return () => subscription.remove()
}

/** Whether the app is in front right now. */
export const isAppActive = (): boolean => AppState.currentState === 'active'
