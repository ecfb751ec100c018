import { useIsFocused } from 'expo-router'
import { type ReactNode, type RefObject, useEffect, useRef, useState } from 'react'
import { useWindowDimensions, type View } from 'react-native'
import { DOUBLE_TAP_MS } from '@/platform/deadlines'
import { focusForReader } from '@/ui/a11y/a11y'
import { Box, Scroll } from '@/ui/layer'
import { SlidingPanel } from '@/ui/layers/motion'
import { SheetFooter, SheetSurface } from '@/ui/layers/SheetSurface'
import { setDockPanelTop, useDockPanelLift } from '@/ui/page/dockMetrics'
import { useEscapeLayer } from '@/ui/page/escapeLayer'
import { useKeyboardInset, useKeyboardOpen } from '@/ui/page/keyboard'
import { config } from '@/ui/theme/kitConfig'
import { controlSize } from '@/ui/theme/tokens'
import { panelBottom, panelContentMaxHeight } from './panelPlace'
import { useHardwareBackClose } from './useHardwareBackClose'

/** Where the values of a form are entered: it covers the form's lower part, and never all of it. */
export function BottomPanel({
  open,
  title,
  onClose,
  onHeight,
  fixedPlace = false,
  next,
  children,
}: {
  open: boolean
  title: string
  onClose: () => void
  /** Hears how much of the form is covered; 0 once the panel is closed. */
  onHeight: (height: number) => void
  /** Stays on the bottom edge, and lets the status dock rise above it. */
  fixedPlace?: boolean
  /** Where the keyboard and the screen reader go on once the panel is closed. */
  next: RefObject<View | null>
  children: ReactNode
}) {
  const bottom = panelBottom(fixedPlace, useDockPanelLift(), useKeyboardInset())
  // Another screen may be opened over the form; Back and the status dock are that screen's then.
  const inFront = useIsFocused()
  useHardwareBackClose(onClose, open && inFront)
  useEscapeLayer(onClose, open, 'panel')

  useEffect(() => {
    if (!open) return
    return () => focusForReader(next)
  }, [open, next])

  const [height, setHeight] = useState(0)
  const covered = open && height > 0 ? bottom + height : 0
  const dockRise = fixedPlace && inFront ? covered : 0
  useEffect(() => setDockPanelTop(dockRise), [dockRise])
  useEffect(() => () => setDockPanelTop(0), [])
  useEffect(() => onHeight(covered), [onHeight, covered])

  // On its way out the panel still shows what it held.
  const last = useRef({ title, children })
  if (open) last.current = { title, children }
  return (
    <SlidingPanel open={open} style={{ position: 'absolute', left: 0, right: 0, bottom }}>
      <Box onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
        <SheetSurface
          testID="bottom-panel"
          title={last.current.title}
          onClose={onClose}
          bottomInset={false}
        >
          <TouchGate open={open}>{last.current.children}</TouchGate>
        </SheetSurface>
      </Box>
    </SlidingPanel>
  )
}

/** Lets touches through or not. It has a native view either way: a change would take away the keyboard. */
const TouchGate = ({ open, children }: { open: boolean; children: ReactNode }) => (
  <Box collapsable={false} style={{ pointerEvents: open ? 'auto' : 'none' }}>
    {children}
  </Box>
)

const { sm, md, lg } = config.tokens.space

/**
 * What a button takes from a panel's content: its own place, and that of the screen's header, which
 * would else lie over the row that is filled.
 */
const BUTTON_SHARE = controlSize.touch + md + lg + (controlSize.chip + 2 * sm)

/** What the keyboard has to leave for the panel's title to show above a field and a button. */
const ROOM_FOR_BOTH = 296

/**
 * What a panel asks for. Unless it works `atOnce`, its first moment takes no touch: the second of a
 * double tap is meant for what stood there before.
 */
export function PanelBody({
  atOnce = false,
  button,
  children,
}: {
  atOnce?: boolean
  /** Stays in sight below the rest, which scrolls in low windows; next to none it scrolls along. */
  button?: ReactNode
  children: ReactNode
}) {
  const { height } = useWindowDimensions()
  const keyboard = useKeyboardInset()
  const low = useKeyboardOpen() && height - keyboard < ROOM_FOR_BOTH
  const below = keyboard + (button && !low ? BUTTON_SHARE : 0)
  const [ready, setReady] = useState(atOnce)
  useEffect(() => {
    const timer = setTimeout(() => setReady(true), DOUBLE_TAP_MS)
    return () => clearTimeout(timer)
  }, [])
  return (
    <TouchGate open={ready}>
      {/* Where all fits, a finger that slips still presses. */}
      <Scroll
        flexGrow={0}
        alwaysBounceVertical={false}
        style={{ maxHeight: panelContentMaxHeight(height, below) }}
      >
        <Box px="$lg" paddingTop="$xs" paddingBottom="$lg" gap="$md">
          {children}
          {low && button}
        </Box>
      </Scroll>
      {button && !low && <SheetFooter>{button}</SheetFooter>}
    </TouchGate>
  )
}
