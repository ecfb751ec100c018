import type { ReactNode } from 'react'
import { Box, Scroll, type ScrollProps } from '../layer'
import { config } from '../theme/kitConfig'
import { useAppColorScheme } from '../theme/themePreference'
import { useWideWeb } from '../theme/useWideWeb'
import { webStyle } from '../theme/webStyle'
import { edgeScrollStyle, useWideFrame, WIDE_GUTTER } from '../theme/wide'
import { useDockContentReserve, useNavBarHeight } from './dockMetrics'
import { useKeyboardMargin } from './keyboard'
import { useSyncRefreshControl } from './useSyncRefreshControl'

/** What stays free around what a browser scrolls to. */
const GAP = config.tokens.space.lg

/** Browsers scroll to what the Tab key reaches, and would leave it behind the status dock. */
export const useClearOfDock = () =>
  webStyle({
    scrollPaddingTop: GAP,
    scrollPaddingBottom: useDockContentReserve() + GAP,
  })

/** The vertical scroll view of pushed screens. */
export function ScreenScroll({ style, contentContainerStyle, ...props }: ScrollProps) {
  const { edge } = useWideFrame()
  const wide = edge && edgeScrollStyle(edge)
  const clearOfDock = useClearOfDock()
  return (
    <Scroll
      automaticallyAdjustKeyboardInsets
      {...props}
      style={[wide?.style, clearOfDock, style]}
      contentContainerStyle={[wide?.contentStyle, contentContainerStyle]}
    />
  )
}

/** Ends scrolling content, so that its last line can scroll clear of the status dock. */
export function DockSpacer() {
  return <Box testID="dock-spacer" style={{ height: useDockContentReserve() }} />
}

/**
 * The scroll view of a tab; in the wide layout its content stands in one centred column. Both are
 * built alike: what was typed outlasts a change of the window's width.
 */
export function TabScroll({ children }: { children: ReactNode }) {
  const refreshControl = useSyncRefreshControl()
  const colorScheme = useAppColorScheme()
  const { edge } = useWideFrame()
  const wide = useWideWeb()
  const stretched = edge && edgeScrollStyle(edge)
  const marginBottom = useKeyboardMargin(useNavBarHeight())
  const clearOfDock = useClearOfDock()
  return (
    <Scroll
      bg="$background"
      refreshControl={refreshControl}
      automaticallyAdjustKeyboardInsets
      style={[
        { marginBottom },
        clearOfDock,
        wide && [WIDE_GUTTER, webStyle({ colorScheme }), stretched?.style],
      ]}
      contentContainerStyle={stretched?.contentStyle}
    >
      <Box
        testID={wide ? 'wide-column' : undefined}
        width="100%"
        maxW={wide ? '$contentMax' : undefined}
        alignSelf="center"
      >
        {children}
        <DockSpacer />
      </Box>
    </Scroll>
  )
}
