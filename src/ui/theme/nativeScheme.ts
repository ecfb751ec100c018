import { useEffect } from 'react'
import { Appearance } from 'react-native'
import { nativeColorSchemeFor, useThemePreference } from './themePreference'

/** Draws the platform's own views, such as pickers, in the scheme the user chose. */
export function useNativeColorSchemeSync(): void {
  const preference = useThemePreference()
  useEffect(() => {
    Appearance.setColorScheme(nativeColorSchemeFor(preference))
  }, [preference])
}
