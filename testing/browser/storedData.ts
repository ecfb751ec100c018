import type { Page } from 'playwright-core'

/** A file of the site: its page has the site's storage, and doesn't start the app. */
export const WITHOUT_APP = '/metadata.json'

/** Gives a fresh profile the database of a device in use, before the app opens it. */
export async function storeDatabase(page: Page, file: string): Promise<void> {
  await page.route('**/stored.db', (route) => route.fulfill({ path: file }))
  await page.evaluate(async () => {
    const folder = await navigator.storage.getDirectory()
    const stored = await folder.getFileHandle('kavro.db', { create: true })
    const { body } = await fetch('/stored.db')
    await body?.pipeTo(await stored.createWritable())
  })
}
