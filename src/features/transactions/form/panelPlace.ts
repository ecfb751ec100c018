const CONTENT_SHARE = 0.5
const CONTENT_MIN = 96
/** What stays free above the keyboard besides the content: the panel's title and the row filled. */
const FREE_ABOVE_KEYBOARD = 160

/** How far a panel stands above the bottom edge. In its fixed place it lets the status dock rise. */
export const panelBottom = (fixedPlace: boolean, lift: number, keyboard: number): number =>
  fixedPlace ? keyboard : Math.max(lift, keyboard)

/** The height from which on a panel's content scrolls. */
export function panelContentMaxHeight(windowHeight: number, keyboard: number): number {
  const share = Math.round(windowHeight * CONTENT_SHARE)
  if (keyboard <= 0) return share
  return Math.max(CONTENT_MIN, Math.min(share, windowHeight - keyboard - FREE_ABOVE_KEYBOARD))
}
