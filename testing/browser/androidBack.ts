import type { Page } from 'playwright-core'

/**
 * Android's Back in a page that is open: it goes to the newest close watcher, and is a step back
 * where there is none. Chromium on a desktop has no button that asks first.
 */
export async function openAndroidBack(page: Page): Promise<() => Promise<void>> {
  const watchers = await page.evaluateHandle(() => {
    const { CloseWatcher } = window
    if (!CloseWatcher) throw new Error('this browser has no close watchers')
    const active = new Set<InstanceType<typeof CloseWatcher>>()
    window.CloseWatcher = class extends CloseWatcher {
      constructor() {
        super()
        active.add(this)
        this.addEventListener('close', () => active.delete(this))
      }
      override destroy() {
        active.delete(this)
        super.destroy()
      }
    }
    return active
  })
  return async () => {
    const isHeard = await watchers.evaluate((active) => {
      const newest = [...active].at(-1)
      newest?.requestClose()
      return newest !== undefined
    })
    if (!isHeard) await page.goBack()
  }
}
