import { NavigationBar } from 'expo-navigation-bar'
import { DarkTheme, DefaultTheme, ThemeProvider } from 'expo-router'
import { StatusBar } from 'expo-status-bar'
import { setBackgroundColorAsync } from 'expo-system-ui'
import { type ReactNode, useEffect, useLayoutEffect, useMemo } from 'react'
import { isDark, KitProvider, useTheme } from '@/ui/layer'
import { useNativeColorSchemeSync } from '@/ui/theme/nativeScheme'
import { type ColorScheme, useAppColorScheme } from '@/ui/theme/themePreference'
import { darkTheme, lightTheme } from '@/ui/theme/tokens'

/** Draws the app, and the page it may stand in, in the scheme that the user sees. */
export function AppTheme({ children }: { children: ReactNode }) {
  const scheme = useAppColorScheme()
  useNativeColorSchemeSync()
  useLayoutEffect(() => {
    const { document }: { document?: Document } = globalThis
    if (!document) return
    document.documentElement.classList.remove('t_light', 't_dark')
    document.documentElement.classList.add(`t_${scheme}`)
    applyBrowserBar(document, scheme)
  }, [scheme])
  return <KitProvider scheme={scheme}>{children}</KitProvider>
}

/** Gives the browser's own bar the colour of the app's background. */
function applyBrowserBar(page: Document, scheme: ColorScheme): void {
  const { background } = scheme === 'dark' ? darkTheme : lightTheme
  for (const meta of page.querySelectorAll('meta[name="theme-color"]')) {
    meta.setAttribute('content', background)
  }
}

/** Gives the navigators' own backgrounds and headers the colours of the app. */
export function NavigationTheme({ children }: { children: ReactNode }) {
  const theme = useTheme()
  const value = useMemo(() => {
    const dark = isDark(theme)
    const { brand, background, surface, color, borderColor, dangerText } = theme
    return {
      ...(dark ? DarkTheme : DefaultTheme),
      dark,
      colors: {
        primary: brand,
        background,
        card: surface,
        text: color,
        border: borderColor,
        notification: dangerText,
      },
    }
  }, [theme])
  return <ThemeProvider value={value}>{children}</ThemeProvider>
}

/** Fits the phone's own bars, and what shows behind the app, to the scheme. */
export function SystemBars() {
  const theme = useTheme()
  useEffect(() => {
    // Only a look: where the system refuses, the former colour stays.
    setBackgroundColorAsync(theme.background).catch(() => {})
  }, [theme.background])
  const style = isDark(theme) ? 'light' : 'dark'
  return (
    <>
      <StatusBar style={style} />
      <NavigationBar style={style} />
    </>
  )
}
