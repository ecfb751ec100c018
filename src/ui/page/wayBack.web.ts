const LOOK_EVERY_MS = 20
/** An address that never fits must not keep anything waiting for good. */
const LOOKS = 100

/**
 * The same in a browser, whose address and history follow the router a little later: a sheet that
 * opens before that would take the step for one of the user's, and close. `path` itself may still be
 * that of the other screen at first; call again when it changes.
 */
export function afterWayBack(path: string, follow: () => void): () => void {
  let timer: ReturnType<typeof setTimeout>
  function look(left: number): void {
    if (window.location.pathname === path || left === 0) follow()
    else timer = setTimeout(look, LOOK_EVERY_MS, left - 1)
  }
  timer = setTimeout(look, 0, LOOKS)
  return () => clearTimeout(timer)
}
