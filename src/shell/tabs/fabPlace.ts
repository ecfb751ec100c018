import { config } from '@/ui/theme/kitConfig'
import { borderWidth, controlSize, textStyles } from '@/ui/theme/tokens'

const { space } = config.tokens

/** The tab bar's height without the safe area, as its parts add up; stands in until it is measured. */
const NAV_BAR_HEIGHT =
  space.sm + controlSize.pillH + space.xs + textStyles.label.lineHeight + space.sm

export const navBarHeightOf = (measured: number): number =>
  measured > 0 ? measured : NAV_BAR_HEIGHT

/** The room between the add button and whatever lies below it. */
export const FAB_BOTTOM_GAP = space.lg

/** How far the add button stands above the edge of the screen: over the tab bar and the status dock. */
export function fabBottom(bottomInset: number, tabDockHeight = 0, navBarHeight = 0): number {
  const dock = tabDockHeight > 0 ? Math.ceil(borderWidth.hairline) + tabDockHeight : 0
  return navBarHeightOf(navBarHeight) + bottomInset + dock + FAB_BOTTOM_GAP
}
