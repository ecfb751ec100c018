import { type BrowserContextOptions, chromium, type Page } from 'playwright-core'
import { findChromium } from '../../testing/browser/chromium'
import { WITHOUT_APP } from '../../testing/browser/storedData'

/**
 * A profile on the disk, as users have, whose user has answered the first start's question: a
 * private one makes every read of the database slow. Its page doesn't run the app yet.
 */
export async function newProfile(url: string, options?: BrowserContextOptions): Promise<Page> {
  const context = await chromium.launchPersistentContext('', {
    executablePath: findChromium(),
    baseURL: url,
    locale: 'en-US',
    // Else the first caught error of a page takes 60 ms, though only under a debugger like this.
    args: ['--js-flags=--no-enable-lazy-source-positions'],
    ...options,
  })
  const [page = await context.newPage()] = context.pages()
  await page.goto(WITHOUT_APP)
  await page.evaluate(() => localStorage.setItem('kavro.usage-stats-consent', 'denied'))
  return page
}
