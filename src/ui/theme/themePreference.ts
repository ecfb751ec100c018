import { useColorScheme } from 'react-native'
import { errorText } from '@/platform/errorText'
import { createPlatformKv, type Kv } from '@/platform/kv'
import { createStore, type ReadonlyStore, useStore } from '@/platform/store'

/** The choices, in the order in which the settings offer them. */
export const THEME_PREFERENCES = ['system', 'light', 'dark'] as const

type ThemePreference = (typeof THEME_PREFERENCES)[number]
export type ColorScheme = 'light' | 'dark'

const KEY = 'kavro.theme-preference'

/** The choice of one device; the app has one, tests make their own. */
export function createThemePreference(kv: Kv) {
  const preference = createStore<ThemePreference>('system')
  let chosen = false
  return {
    preference,

    async load(): Promise<void> {
      const stored = await kv.get(KEY).catch((error: unknown) => {
        console.warn(`[theme] чтение выбора темы не удалось: ${errorText(error)}`)
        return null
      })
      // A choice made while the store was still reading is newer than what it held.
      if (chosen) return
      const known = THEME_PREFERENCES.find((name) => name === stored)
      if (known) preference.set(known)
    },

    async choose(value: ThemePreference): Promise<void> {
      chosen = true
      preference.set(value)
      await kv.set(KEY, value).catch((error: unknown) => {
        console.warn(`[theme] запись выбора темы не удалась: ${errorText(error)}`)
      })
    },
  }
}

const device = createThemePreference(createPlatformKv())

export const themePreference: ReadonlyStore<ThemePreference> = device.preference

/** Applies the stored choice, once at start; never fails. */
export const loadThemePreference = device.load

/** Redraws the app in the chosen way, then stores the choice; never fails. */
export const chooseThemePreference = device.choose

/** The scheme to draw in, from the user's choice and the system's appearance. */
export function resolveColorScheme(
  preference: ThemePreference,
  system: string | null | undefined,
): ColorScheme {
  if (preference !== 'system') return preference
  return system === 'dark' ? 'dark' : 'light'
}

/** The scheme the app is drawn in; follows the choice and the system. */
export function useAppColorScheme(): ColorScheme {
  const system = useColorScheme()
  return resolveColorScheme(useStore(themePreference), system)
}

/** What the platform is told, so that its own views match the app. */
export function nativeColorSchemeFor(preference: ThemePreference): ColorScheme | 'unspecified' {
  return preference === 'system' ? 'unspecified' : preference
}
