import type { ComponentProps, ReactNode } from 'react'
import { useWindowDimensions } from 'react-native'
import { Box } from '@/ui/layer'
import { useDockContentReserve } from '@/ui/page/dockMetrics'
import { useFieldReveal } from '@/ui/page/fieldReveal'
import { useKeyboardInset, useKeyboardOpen } from '@/ui/page/keyboard'
import { DockSpacer, ScreenScroll } from '@/ui/page/scroll'
import { useWideWeb } from '@/ui/theme/useWideWeb'

/** What the keyboard has to leave for a field to show above the buttons. */
const ROOM_FOR_BOTH = 360

/** Content with the buttons that it leads to: on a phone they stay in reach while it scrolls. */
export function ActionsBelow({
  actions,
  children,
  refreshControl,
}: Pick<ComponentProps<typeof ScreenScroll>, 'refreshControl'> & {
  actions: ReactNode
  children: ReactNode
}) {
  const { height } = useWindowDimensions()
  const keyboard = useKeyboardInset()
  const reveal = useFieldReveal(keyboard)
  const low = useKeyboardOpen() && height - keyboard < ROOM_FOR_BOTH
  const pinned = !useWideWeb() && !low
  const buttons = (
    <Box px="$lg" paddingBottom="$lg" gap="$sm">
      {actions}
    </Box>
  )
  // The keyboard covers the status dock as well.
  const covered = Math.max(0, keyboard - useDockContentReserve())
  return (
    <Box flex={1} bg="$background" style={{ paddingBottom: covered }}>
      <ScreenScroll
        flex={1}
        refreshControl={refreshControl}
        automaticallyAdjustKeyboardInsets={false}
        {...reveal.scroll}
      >
        <Box ref={reveal.content} px="$lg" paddingBottom="$lg" gap="$lg">
          {children}
        </Box>
        {!pinned && buttons}
      </ScreenScroll>
      {pinned && buttons}
      <DockSpacer />
    </Box>
  )
}
