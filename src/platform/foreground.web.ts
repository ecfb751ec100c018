/** Calls back each time the page becomes visible again. */
export function subscribeAppForeground(callback: () => void): () => void {
  const page = globalThis.document
  if (!page) return () => {}
  const onChange = () => {
    if (page.visibilityState === 'visible') callback()
  }
  page.addEventListener('visibilitychange', onChange)
  return () => page.removeEventListener('visibilitychange', onChange)
}

/** Whether the page is visible; always so where there is no page. */
export const isAppActive = (): boolean => globalThis.document?.visibilityState !== 'hidden'
