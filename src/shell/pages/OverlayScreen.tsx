import type { ReactNode } from 'react'
import { Box } from '@/ui/layer'
import { useKeyboardMargin } from '@/ui/page/keyboard'
import { DockSpacer, ScreenScroll } from '@/ui/page/scroll'
import { OverlayScreenHeader, overlayHeaderShown } from './overlays'

/** A screen that covers the tabs: its close control, and the content below it in one column that scrolls. */
export function OverlayScreen({ children }: { children: ReactNode }) {
  const marginBottom = useKeyboardMargin()
  return (
    <>
      {!overlayHeaderShown && <OverlayScreenHeader variant="close" />}
      <ScreenScroll bg="$background" style={{ marginBottom }}>
        <Box p="$lg" gap="$lg">
          {children}
        </Box>
        <DockSpacer />
      </ScreenScroll>
    </>
  )
}
