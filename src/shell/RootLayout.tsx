import { Stack } from 'expo-router/stack'
import { useEffect, useState } from 'react'
import { ensureDatabaseReady } from '@/data/database'
import { ensureCurrentUser } from '@/data/owner/owner'
import { initAuth } from '@/services'
import { ConfirmHost } from '@/ui/ConfirmHost'
import { KitProvider } from '@/ui/layer'
import { useAppColorScheme } from '@/ui/themePreference'
import { webFontFaceCss } from '@/ui/webFonts'
import { WebAlertHost } from './alert'

/** A first frame around the routes: opens the data, then shows them. */
export function RootLayout() {
  const scheme = useAppColorScheme()
  const [ready, setReady] = useState(false)
  useEffect(() => {
    initAuth()
      .then(ensureDatabaseReady)
      .then(ensureCurrentUser)
      .then(() => setReady(true))
  }, [])
  if (!ready) return null
  return (
    <KitProvider scheme={scheme}>
      <style>{webFontFaceCss()}</style>
      <Stack screenOptions={{ headerShown: false }}>
        <Stack.Screen name="(tabs)" />
      </Stack>
      <ConfirmHost />
      <WebAlertHost />
    </KitProvider>
  )
}
