import { type ReactNode, useEffect, useEffectEvent, useState } from 'react'
import {
  AccessibilityInfo,
  Animated,
  Platform,
  type StyleProp,
  useWindowDimensions,
  type ViewStyle,
} from 'react-native'
import { createStore } from '@/platform/store'

/** The spring that marks a selection. */
const SPRING = {
  damping: 20,
  stiffness: 260,
  mass: 1,
  useNativeDriver: Platform.OS !== 'web',
} as const

/**
 * What holds buttons isn't left to the phone's own driver: React Native would hear only at the end
 * where they are, and take a finger that moves a little for one beside the button.
 */
const PANEL = { useNativeDriver: false } as const

/** The spring of bottom panels: critically damped, so that they settle without overshooting. */
const SHEET_SPRING = {
  ...SPRING,
  ...PANEL,
  damping: 2 * Math.sqrt(SPRING.stiffness * SPRING.mass),
  // The last half point can't be seen.
  restDisplacementThreshold: 0.5,
  restSpeedThreshold: 10,
} as const

const EXIT_MS = 180

/** Whether the system asks for less motion; then only the end of each animation shows. */
const reducedMotion = createStore(false)
AccessibilityInfo.isReduceMotionEnabled().then(reducedMotion.set)
AccessibilityInfo.addEventListener('reduceMotionChanged', reducedMotion.set)

function settle(
  value: Animated.Value,
  toValue: number,
  spring: typeof SHEET_SPRING | typeof SPRING,
) {
  return reducedMotion.get()
    ? Animated.timing(value, { toValue, duration: 0, useNativeDriver: spring.useNativeDriver })
    : Animated.spring(value, { toValue, ...spring })
}

/** Grows its content into place when it appears; it goes without a movement. */
export function ZoomIn({ style, children }: { style: StyleProp<ViewStyle>; children: ReactNode }) {
  const [scale] = useState(() => new Animated.Value(reducedMotion.get() ? 1 : 0))
  useEffect(() => settle(scale, 1, SPRING).start(), [scale])
  return <Animated.View style={[style, { transform: [{ scale }] }]}>{children}</Animated.View>
}

/** Brings a bottom panel up into its place; `offset` is how far it lies below it. */
const sheetEntering = (offset: Animated.Value) => settle(offset, 0, SHEET_SPRING)

/** Sends a bottom panel down again, out of the screen. */
const sheetExiting = (offset: Animated.Value, toValue: number) =>
  Animated.timing(offset, { toValue, duration: reducedMotion.get() ? 0 : EXIT_MS, ...PANEL })

/** Brings its content up into place when it appears; it goes without a movement. */
export function SlideIn({ style, children }: { style: StyleProp<ViewStyle>; children: ReactNode }) {
  const { height } = useWindowDimensions()
  const [offset] = useState(() => new Animated.Value(reducedMotion.get() ? 0 : height))
  useEffect(() => sheetEntering(offset).start(), [offset])
  return (
    <Animated.View style={[style, { transform: [{ translateY: offset }] }]}>
      {children}
    </Animated.View>
  )
}

/**
 * Holds a bottom panel: it slides in when `open` is set, and is gone once it has slid out. One that
 * is open from the start stands in its place at once.
 */
export function SlidingPanel({
  open,
  style,
  children,
}: {
  open: boolean
  style?: StyleProp<ViewStyle>
  children: ReactNode
}) {
  const { height } = useWindowDimensions()
  const [offset] = useState(() => new Animated.Value(open ? 0 : height))
  const [drawn, setDrawn] = useState(open)
  if (open && !drawn) setDrawn(true)

  const slide = useEffectEvent((up: boolean) => {
    if (up) sheetEntering(offset).start()
    else sheetExiting(offset, height).start(({ finished }) => finished && setDrawn(false))
  })
  useEffect(() => slide(open), [open])

  if (!drawn) return null
  return (
    <Animated.View style={[style, { transform: [{ translateY: offset }] }]}>
      {children}
    </Animated.View>
  )
}
