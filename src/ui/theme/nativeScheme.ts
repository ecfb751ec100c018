import { useEffect } from 'react'
import { Appearance } from 'react-native'
import { useStore } from '@/platform/store'
import { nativeColorSchemeFor, themePreference } from './themePreference'

/** Draws the platform's own views, such as pickers, in the scheme the user chose. */
export function useNativeColorSchemeSync(): void {
  const preference = useStore(themePreference)
  useEffect(() => {
    Appearance.setColorScheme(nativeColorSchemeFor(preference))
  }, [preference])
}
