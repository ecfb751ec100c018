import type { BrowserContext, Page } from 'playwright-core'
import { expect, inject } from 'vitest'
import { asInSafari, test } from './app'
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

/** Makes a page's browser one of an iPhone, and counts how often it is asked to keep the data. */
async function countQuestions(page: Page) {
  await asInSafari(page.context(), 'iPhone')
  await page.addInitScript(() => {
    StorageManager.prototype.persist = async () => {
      localStorage.setItem('questions', `${localStorage.getItem('questions') ?? ''}?`)
      throw new Error('refused')
    }
  })
  return () => page.evaluate(() => localStorage.getItem('questions'))
}

async function addCheck(page: Page) {
  await page.getByTestId(/^quick-create/).click()
  await page.getByTestId('quick-amount').fill('5')
  await page.getByTestId('quick-save').click()
  await page.getByTestId('quick-save').waitFor({ state: 'detached' })
}

const homeScreenHint = (page: Page) =>
  page.getByTestId('ios-install-hint').filter({ hasText: 'Home Screen' })

test('entries that no account holds are kept here, and not left for the Home Screen', async ({
  openApp,
}) => {
  const { page } = await openApp({ path: WITHOUT_APP })
  const questions = await countQuestions(page)
  await page.goto('/quick')
  await homeScreenHint(page).waitFor()
  expect(await questions()).toBe(null)
  await addCheck(page)
  await expect.poll(questions).toBe('?')
  await expect.poll(() => homeScreenHint(page).count()).toBe(0)

  await addCheck(page)
  await page.goto('/more')
  await page.getByTestId('more-categories').waitFor()
  expect(await page.getByTestId('more-install').count()).toBe(0)
  expect(await questions()).toBe('?')
})

test('what an account holds can be left', async ({ openSignedIn, service }) => {
  const { page } = await openSignedIn('anna@kavro.test')
  const questions = await countQuestions(page)
  await page.goto('/quick')
  await addCheck(page)
  await expect.poll(() => service.control.rows({ table: 'quick_queries' }).length).toBe(1)
  await homeScreenHint(page).waitFor()
  expect(await questions()).toBe(null)
})
