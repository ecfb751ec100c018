import { type ReactNode, useEffect, useState } from 'react'
import { type LayoutChangeEvent, useWindowDimensions } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { Box } from '@/ui/layer'
import { useFloatShadow } from '@/ui/layers/shadow'
import {
  setDockContentReserve,
  setDockPanelLift,
  setTabDockHeight,
  useDockPanelTop,
  useNavBarHeight,
} from '@/ui/page/dockMetrics'
import { useBarsAway } from '@/ui/page/keyboard'
import { useWideWeb } from '@/ui/theme/useWideWeb'
import { contentReserve, dockOverPanel, dockPlacement, panelLift } from './dockPlacement'

/** The height of the view that takes `onLayout`; 0 until it has been laid out. */
function useMeasuredHeight() {
  const [height, setHeight] = useState(0)
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => setHeight(nativeEvent.layout.height)
  return { height, onLayout }
}

/** Tells the rest of the screen a length for as long as the component is there. */
function usePublished(publish: (length: number) => void, length: number): void {
  useEffect(() => publish(length), [publish, length])
  useEffect(() => () => publish(0), [publish])
}

/** The strip at the bottom of the screen that stacks the status bars. */
export function StatusDock({
  onTabs,
  stackNav,
  stackColumn,
  children,
}: {
  onTabs: boolean
  stackNav?: boolean
  stackColumn?: number
  children: ReactNode
}) {
  const { height: ownHeight, onLayout } = useMeasuredHeight()
  const away = useBarsAway()
  const height = away ? 0 : ownHeight
  const { bottom: insetBottom } = useSafeAreaInsets()
  const { width: windowWidth } = useWindowDimensions()
  const boxShadow = useFloatShadow('down')
  const around = {
    wide: useWideWeb(),
    onTabs,
    insetBottom,
    windowWidth,
    navHeight: useNavBarHeight(),
    stackNav,
    stackColumn,
  }
  const placement = dockPlacement(around)
  // The dock's own rise over a panel must not move that panel in turn.
  usePublished(setDockPanelLift, panelLift(placement, height, insetBottom))
  usePublished(setDockContentReserve, contentReserve(around, placement, height))
  usePublished(setTabDockHeight, onTabs && !around.wide ? height : 0)

  const { bottom, left, width, card } = dockOverPanel(placement, useDockPanelTop(), insetBottom)
  return (
    <Box
      testID="status-dock"
      position="absolute"
      overflow="hidden"
      borderRadius={card ? '$card' : 0}
      pointerEvents={away ? 'none' : 'box-none'}
      // Screen readers still hear what it tells.
      opacity={away ? 0 : 1}
      onLayout={onLayout}
      style={[
        { bottom, left },
        width === null ? { right: 0 } : { width },
        card && height > 0 && { boxShadow },
      ]}
    >
      {children}
    </Box>
  )
}
