export const offline = {
  get: (): boolean => globalThis.navigator?.onLine === false,
  subscribe(listener: () => void): () => void {
    const page = globalThis.window
    if (!page) return () => {}
    page.addEventListener('online', listener)
    page.addEventListener('offline', listener)
    return () => {
      page.removeEventListener('online', listener)
      page.removeEventListener('offline', listener)
    }
  },
}
