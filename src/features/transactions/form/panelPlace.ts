const CONTENT_SHARE = 0.5
const CONTENT_MIN = 96
/** What stays free besides the content: the panel's title and the row filled. */
const FREE = 160

/** How far a panel stands above the bottom edge. In its fixed place it lets the status dock rise. */
export const panelBottom = (fixedPlace: boolean, lift: number, keyboard: number): number =>
  fixedPlace ? keyboard : Math.max(lift, keyboard)

/** The height from which on a panel's content scrolls; `below` it stand keyboard and button. */
export function panelContentMaxHeight(windowHeight: number, below: number): number {
  const share = Math.round(windowHeight * CONTENT_SHARE)
  if (below <= 0) return share
  return Math.max(CONTENT_MIN, Math.min(share, windowHeight - below - FREE))
}
