import type { ReactNode } from 'react'
import { ScrollView, type ScrollViewProps } from 'react-native'
import { useDockContentReserve } from './dockMetrics'
import { Box, useTheme } from './layer'
import { useAppColorScheme } from './themePreference'
import { webStyle } from './webStyle'
import { edgeScrollStyle, useWideFrame, WIDE_GUTTER } from './wide'

/** While the keyboard shows, a tap on a control acts at once and a tap beside it closes it. */
export const KEYBOARD_TAPS = { keyboardShouldPersistTaps: 'handled' } as const

/** The vertical scroll view of pushed screens. */
export function ScreenScroll({ style, contentContainerStyle, ...props }: ScrollViewProps) {
  const { edge } = useWideFrame()
  const wide = edge && edgeScrollStyle(edge)
  return (
    <ScrollView
      {...KEYBOARD_TAPS}
      {...props}
      style={[wide?.style, style]}
      contentContainerStyle={[wide?.contentStyle, contentContainerStyle]}
    />
  )
}

/** Ends scrolling content, so that its last line can scroll clear of the status dock. */
export function DockSpacer() {
  return <Box testID="dock-spacer" style={{ height: useDockContentReserve() }} />
}

/** The scroll view of a tab screen. */
export function TabScroll({ wide, children }: { wide: boolean; children: ReactNode }) {
  const { background } = useTheme()
  if (wide) return <WideScroll>{children}</WideScroll>
  return (
    <ScrollView {...KEYBOARD_TAPS} style={{ backgroundColor: background }}>
      {children}
    </ScrollView>
  )
}

/** The scroll view of a tab in the wide layout: one centred column. */
export function WideScroll({ children, testID }: { children: ReactNode; testID?: string }) {
  const { background } = useTheme()
  const colorScheme = useAppColorScheme()
  return (
    <ScrollView
      {...KEYBOARD_TAPS}
      testID={testID}
      style={[{ backgroundColor: background }, WIDE_GUTTER, webStyle({ colorScheme })]}
    >
      <Box testID="wide-column" width="100%" maxW="$contentMax" alignSelf="center">
        {children}
      </Box>
    </ScrollView>
  )
}
