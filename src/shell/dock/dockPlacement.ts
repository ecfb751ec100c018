import { config } from '@/ui/theme/kitConfig'
import { borderWidth, controlSize } from '@/ui/theme/tokens'
import { navBarHeightOf } from '../tabs/fabPlace'

// Where the status dock stands, and how much room it takes from everything else at the bottom of
// the screen. All lengths are measured from the screen's edges.

/** The room around the dock where it floats as a card. */
const CARD_GAP = config.tokens.space.lg
const HAIRLINE = Math.ceil(borderWidth.hairline)

interface DockSurroundings {
  /** The wide browser layout. */
  readonly wide: boolean
  readonly onTabs: boolean
  readonly insetBottom: number
  readonly windowWidth: number
  /** The tab bar's measured height; 0 until it has been laid out. */
  readonly navHeight: number
  /** Whether the side navigation stands beside the current stack screen. */
  readonly stackNav?: boolean | undefined
  /** The column width of the current stack screen. */
  readonly stackColumn?: number | undefined
}

interface DockPlacement {
  readonly bottom: number
  readonly left: number
  /** Null where the dock reaches to the right edge. */
  readonly width: number | null
  /** The dock floats as a card. */
  readonly card: boolean
}

/** On the tab bar, on the safe-area edge of other screens, or over the column of a wide window. */
export function dockPlacement(around: DockSurroundings): DockPlacement {
  const { wide, onTabs, insetBottom, windowWidth, navHeight } = around
  if (!wide) {
    const tabBar = onTabs ? navBarHeightOf(navHeight) + HAIRLINE : 0
    return { bottom: insetBottom + tabBar, left: 0, width: null, card: false }
  }
  const { stackNav = false, stackColumn = controlSize.formMax } = around
  const side = onTabs || stackNav ? controlSize.sideNav : 0
  const usable = Math.max(0, windowWidth - side)
  const column = Math.min(onTabs ? controlSize.contentMax : stackColumn, usable)
  return {
    bottom: CARD_GAP,
    left: side + (usable - column) / 2 + CARD_GAP,
    width: column - 2 * CARD_GAP,
    card: true,
  }
}

/** Raises the dock over an open bottom panel whose top edge lies `panelTop` above the safe area. */
export function dockOverPanel(
  placement: DockPlacement,
  panelTop: number,
  insetBottom: number,
): DockPlacement {
  if (panelTop <= 0) return placement
  const overPanel = insetBottom + panelTop + (placement.card ? CARD_GAP : 0)
  return { ...placement, bottom: Math.max(placement.bottom, overPanel) }
}

/** How high above the safe area a bottom panel has to stand to clear the dock. */
export function panelLift(
  { bottom }: DockPlacement,
  dockHeight: number,
  insetBottom: number,
): number {
  return dockHeight <= 0 ? 0 : Math.max(0, bottom - insetBottom) + dockHeight
}

/** The room that scrolling content leaves for the dock at its end. */
export function contentReserve(
  { wide, onTabs, insetBottom, navHeight }: DockSurroundings,
  { bottom }: DockPlacement,
  dockHeight: number,
): number {
  if (dockHeight <= 0) return 0
  if (wide) return bottom + dockHeight
  const contentEdge = insetBottom + (onTabs ? navBarHeightOf(navHeight) : 0)
  return Math.max(0, bottom - contentEdge) + dockHeight
}
