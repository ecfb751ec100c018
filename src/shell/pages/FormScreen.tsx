import type { ReactNode, Ref } from 'react'
import type { ScrollView } from 'react-native'
import { AppText } from '@/ui'
import { Box } from '@/ui/layer'
import { DockSpacer, ScreenScroll } from '@/ui/page/scroll'
import { ScopeLabel } from '@/ui/scope/ScopeLabel'
import { useDiscardGuard } from '../leaving/useDiscardGuard'
import { useCloseScreen } from '../navigation/useCloseScreen'
import { OverlayScreenHeader, overlayHeaderShown } from './overlays'

/** A screen with one form, which belongs to the active scope. */
export function FormScreen({
  title,
  scroll,
  children,
}: {
  title: string
  /** Lets the form scroll back to what it finds wrong. */
  scroll?: Ref<ScrollView>
  children: ReactNode
}) {
  return (
    <>
      {!overlayHeaderShown && <OverlayScreenHeader variant="close" />}
      <ScreenScroll ref={scroll} bg="$background">
        <Box p="$lg" gap="$lg">
          <Box gap="$xs">
            <AppText family="$heading" size="$titleL" role="heading" aria-level={1}>
              {title}
            </AppText>
            <ScopeLabel />
          </Box>
          {children}
        </Box>
        <DockSpacer />
      </ScreenScroll>
    </>
  )
}

/** The ways out of a form: `cancel` asks before changes get lost, `close` follows a save. */
export function useFormExit(changed: boolean) {
  const allowLeave = useDiscardGuard(changed)
  const cancel = useCloseScreen()
  return {
    cancel,
    close() {
      allowLeave()
      cancel()
    },
  }
}
