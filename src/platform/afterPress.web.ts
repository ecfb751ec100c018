/**
 * A browser loses a press whose button moves away before it ends: what changes the layout while
 * somebody may be pressing waits for that.
 */
export function afterPress(follow: () => void): void {
  if (!document.querySelector(':active')) {
    follow()
    return
  }
  const pressed = new AbortController()
  const end = () => {
    pressed.abort()
    follow()
  }
  const once = { capture: true, signal: pressed.signal }
  document.addEventListener('mouseup', end, once)
  // A touch that scrolls ends without the other.
  document.addEventListener('pointercancel', end, once)
}
