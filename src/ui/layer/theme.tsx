import { createContext, type ReactNode, useContext } from 'react'
import { config, type ThemeName } from '../theme/kitConfig'
import type { ThemeColors } from '../theme/tokens'

/** The colours in force at one place of the screen, with the theme's name. */
export type KitTheme = ThemeColors & { readonly name: ThemeName }

const named = (name: ThemeName): KitTheme => ({ ...config.themes[name], name })

const THEMES: Readonly<Record<ThemeName, KitTheme>> = {
  light: named('light'),
  dark: named('dark'),
  light_hero: named('light_hero'),
  dark_hero: named('dark_hero'),
}

const ThemeContext = createContext<KitTheme>(THEMES.light)

/** Draws the whole app in one colour scheme. */
export function KitProvider({
  scheme,
  children,
}: {
  scheme: 'light' | 'dark'
  children: ReactNode
}) {
  return <ThemeContext value={THEMES[scheme]}>{children}</ThemeContext>
}

/** Nests the hero colours of the scheme around it, or inside those the page's own. */
export function Theme({ name, children }: { name: 'hero' | 'page'; children: ReactNode }) {
  const scheme = isDark(useTheme()) ? 'dark' : 'light'
  const colors = name === 'hero' ? THEMES[`${scheme}_hero`] : THEMES[scheme]
  return <ThemeContext value={colors}>{children}</ThemeContext>
}

/** The resolved colours here, for code that needs the value itself (icons, shadows). */
export function useTheme(): KitTheme {
  return useContext(ThemeContext)
}

export function isDark(theme: KitTheme): boolean {
  return theme.name.startsWith('dark')
}
