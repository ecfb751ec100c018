import { createContext, type ReactNode, useContext } from 'react'
import type { ViewStyle } from 'react-native'
import type { ColorScheme } from './themePreference'
import { controlSize } from './tokens'
import { useWideWeb } from './useWideWeb'
import { webStyle } from './webStyle'

const DenseContext = createContext(false)

/** Sets or lifts the dense sizes of the wide web layout for everything below. */
export function WebDense({ on, children }: { on: boolean; children: ReactNode }) {
  return <DenseContext value={on}>{children}</DenseContext>
}

/** Whether controls here take their dense size. */
export function useWebDense(): boolean {
  return useContext(DenseContext)
}

/** The centred column of a stack route in the wide layout. */
interface WideEdge {
  /** The side padding that centres the column. */
  readonly pad: number
  readonly scheme: ColorScheme
}

interface WideFrame {
  /** Whether the side navigation stands beside the stack. */
  readonly nav: boolean
  readonly edge: WideEdge | null
}

/** The frame of the wide layout; neutral on the phone and in narrow windows. */
export const WideFrameContext = createContext<WideFrame>({ nav: false, edge: null })

export function useWideFrame(): WideFrame {
  return useContext(WideFrameContext)
}

/** A thin scrollbar that keeps its place when there is nothing to scroll. */
export const WIDE_GUTTER = webStyle({ scrollbarWidth: 'thin', scrollbarGutter: 'stable' })

/** The side padding that centres a column of at most `max` in `width`. */
function columnPad(width: number, max: number): number {
  return Math.max(0, (width - max) / 2)
}

/** How the root stack lays out a route in the wide layout. */
export function stackLayout<Tab extends string>({
  wide,
  top,
  route,
  windowWidth,
}: {
  wide: boolean
  /** The first segment of the route; tabs and sign-in pages have frames of their own. */
  top: string | undefined
  route: { readonly tab: Tab | null; readonly width: 'form' | 'content' }
  windowWidth: number
}): { on: boolean; navTab: Tab | null; pad: number } {
  const on = wide && top !== undefined && top !== '(tabs)' && top !== '(auth)'
  const navTab = on ? route.tab : null
  const max = route.width === 'content' ? controlSize.contentMax : controlSize.formMax
  const available = navTab === null ? windowWidth : windowWidth - controlSize.sideNav
  return { on, navTab, pad: columnPad(available, max) }
}

/** Stretches a scroll view to the window's edges, its content staying in the column. */
export function edgeScrollStyle({ pad, scheme }: WideEdge): {
  style: ViewStyle
  contentStyle: ViewStyle
} {
  return {
    style: { marginHorizontal: -pad, ...WIDE_GUTTER, ...webStyle({ colorScheme: scheme }) },
    contentStyle: { paddingHorizontal: pad },
  }
}

/** Stretches a header's background likewise; the gutter keeps it in line with the content. */
export function edgeHeaderStyle({ pad }: WideEdge): ViewStyle {
  return {
    marginHorizontal: -pad,
    paddingHorizontal: pad,
    ...WIDE_GUTTER,
    ...webStyle({ overflowY: 'hidden' }),
  }
}

/** Whether sheets form a centred column, and how far the side navigation moves it. */
export function useSheetColumn(): { column: boolean; offset: number } {
  const column = useWideWeb()
  const { nav } = useWideFrame()
  return { column, offset: column && nav ? controlSize.sideNav : 0 }
}
