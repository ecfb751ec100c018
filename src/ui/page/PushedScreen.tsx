import type { ComponentProps, ReactNode } from 'react'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { Box } from '../layer'
import { ScreenHeader } from './headers'
import { useKeyboardMargin } from './keyboard'
import { DockSpacer, ScreenScroll } from './scroll'

/** A screen on top of the tabs: its header, and the content below it in one column that scrolls. */
export function PushedScreen({
  children,
  ...header
}: ComponentProps<typeof ScreenHeader> & { children: ReactNode }) {
  const { bottom } = useSafeAreaInsets()
  const marginBottom = useKeyboardMargin(-bottom)
  return (
    <ScreenScroll bg="$background" style={{ marginBottom }}>
      <Box px="$lg" paddingTop="$lg" gap="$lg" style={{ paddingBottom: bottom }}>
        <ScreenHeader {...header} />
        {children}
      </Box>
      <DockSpacer />
    </ScreenScroll>
  )
}
