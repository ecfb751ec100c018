import { codeInAddress } from './codeInAddress'

/** The page's address brings them, and the screen reads it: `useLinkInAddress`. */
export function followJoinLinks(): void {
  // A link opened where the last one was changes the address without loading the page.
  globalThis.window?.addEventListener('popstate', (event) => {
    // Where the router has been, it has left its mark.
    if (window.history.state !== null || !codeInAddress()) return
    event.stopImmediatePropagation()
    window.location.reload()
  })
}

export function readLaunchLink(): void {}
