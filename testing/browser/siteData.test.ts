import type { BrowserContext, Page } from 'playwright-core'
import { expect, inject } from 'vitest'
import { test } from './app'
import { WITHOUT_APP } from './storedData'

// What the browser, or the user in its settings, does with all that it keeps for this site.

const app = (page: Page) => page.getByTestId('tabs-root').waitFor()

/** Waits until the app's files are kept as well, as they are in a tab that has been open for long. */
const hasLongBeenOpen = (page: Page) =>
  page.waitForFunction(() => navigator.serviceWorker.controller !== null)

const browserSettings = (context: BrowserContext, page: Page) => context.newCDPSession(page)

test('a page whose data was deleted under it says so, and starts anew', async ({ openApp }) => {
  const { page, context } = await openApp({ device: { accounts: { Card: 'USD' } } })
  await app(page)
  await hasLongBeenOpen(page)
  const settings = await browserSettings(context, page)
  const origin = inject('appUrl')
  await settings.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' })
  await page.getByRole('heading', { name: 'The data of this site was deleted' }).waitFor()
  // Nor does it promise a new version that keeps the changes.
  expect(await page.getByTestId('stale-build-bar').filter({ hasText: /\w/ }).count()).toBe(0)
  await page.getByRole('button', { name: 'Start anew' }).click()
  await page.getByTestId('consent-allow').click()
  await app(page)
})

test('it hears of that on its return, where no service worker tells', async ({ openApp }) => {
  const { page, context } = await openApp({ serviceWorkers: 'block' })
  await app(page)
  const settings = await browserSettings(context, page)
  const origin = inject('appUrl')
  await settings.send('Storage.clearDataForOrigin', { origin, storageTypes: 'all' })
  // The page itself sees that a little later.
  await page.waitForFunction(() => localStorage.length === 0)
  await page.evaluate(() => window.dispatchEvent(new Event('focus')))
  await page.getByTestId('boot-data-cleared').waitFor()
})

test('a full disk is told apart from lost data', async ({ openApp }) => {
  const { page, context } = await openApp({ device: { accounts: { Card: 'USD' } } })
  await app(page)
  const settings = await browserSettings(context, page)
  const origin = inject('appUrl')
  await settings.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 })
  await page.reload()
  await page.getByText(/^Your records are safe/).waitFor()
  await settings.send('Storage.overrideQuotaForOrigin', { origin })
  await page.getByRole('button', { name: 'Try again' }).click()
  await page.getByText('Card', { exact: true }).first().waitFor()
})

test('a start that runs out of space says so', async ({ openApp }) => {
  const { page, context } = await openApp({ path: WITHOUT_APP, serviceWorkers: 'block' })
  const settings = await browserSettings(context, page)
  const origin = inject('appUrl')
  // The database can be opened, but not filled.
  await settings.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 100_000 })
  await page.goto('/')
  await page.getByTestId('boot-no-space').waitFor()
  await settings.send('Storage.overrideQuotaForOrigin', { origin })
  await page.getByRole('button', { name: 'Try again' }).click()
  await app(page)
})

test('the browser is asked once to keep the data, when there is some', async ({ openApp }) => {
  const { page } = await openApp({ path: WITHOUT_APP, device: { accounts: { Card: 'USD' } } })
  await page.addInitScript(() => {
    StorageManager.prototype.persist = async () => {
      localStorage.setItem('questions', `${localStorage.getItem('questions') ?? ''}?`)
      return true
    }
  })
  const questions = () => page.evaluate(() => localStorage.getItem('questions'))
  await page.goto('/transactions')
  await page.getByTestId('topbar-add-transaction-list').waitFor()
  expect(await questions()).toBe(null)
  for (const amount of ['1', '2']) {
    await page.getByTestId('topbar-add-transaction-list').click()
    await page.getByTestId(`numpad-${amount}`).click()
    await page.getByTestId('tx-amount-done').click()
    await page.getByRole('radio', { name: 'Cafe' }).click()
    await page.getByTestId('tx-save').click()
    await page.getByTestId('tx-save').waitFor({ state: 'detached' })
    await expect.poll(questions).toBe('?')
  }
})
