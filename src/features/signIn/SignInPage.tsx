import { useNavigation } from 'expo-router'
import type { ComponentProps } from 'react'
import { platformName } from '@/platform/device'
import { isWebTransport } from '@/services'
import { useCloseScreen } from '@/shell/navigation/useCloseScreen'
import { AuthScreen } from '@/ui/page/AuthScreen'

/** The frame of the sign-in pages, with a way back to the app. */
export function SignInPage(props: Omit<ComponentProps<typeof AuthScreen>, 'onBack'>) {
  const close = useCloseScreen()
  const isAlone = !useNavigation().canGoBack()
  // Where a cookie keeps the session, there is no app without one. Phones lead back by themselves,
  // unless a link has opened the page alone.
  const leadsBack = !isWebTransport() && (platformName === 'web' || isAlone)
  return <AuthScreen {...props} onBack={leadsBack ? close : undefined} />
}
