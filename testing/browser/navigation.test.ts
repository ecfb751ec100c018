import type { Page } from 'playwright-core'
import { describe, expect } from 'vitest'
import type { DeviceOptions } from '../data/deviceFile'
import { shown, test } from './app'

// Covered screens and visited tabs stay in the page, hidden: only what is visible counts.

const WIDE = { width: 1440, height: 900 }
const ID = '0f8fad5b-d9cb-469f-a165-70867728950e'

const pathOf = (page: Page) => new URL(page.url()).pathname
const expectPath = (page: Page, path: string) => expect.poll(() => pathOf(page)).toBe(path)

describe.concurrent('a route opens by link, and again by reload', { timeout: 120_000 }, () => {
  test.for([
    ['/', '/transactions', '/quick', '/budget', '/more'],
    ['/login', '/register', '/forgot-password', '/join#code=ABCD-EFGH'],
    ['/account/new', `/account/${ID}`, '/transaction/new', `/transaction/${ID}`],
    ['/category', '/category/new', `/category/${ID}`],
    ['/recurring', '/recurring/new', `/recurring/${ID}`],
    ['/report', '/report-settings', '/fx-rates', `/recurring/confirm?id=${ID}&day=2026-01-31`],
    ['/space', '/space/new', '/space/join', '/space/contribute'],
    ['/notifications', '/rejections', `/space/contribution/${ID}?author=${ID}`],
    ['/sessions', '/sign-in-methods', '/erase-account', '/erase-personal-data'],
  ])('%s', async (paths, { openApp, expect }) => {
    const { page } = await openApp()
    const expectScreen = async (path: string) => {
      await page.getByText(/\w/).filter({ visible: true }).first().waitFor()
      expect(await page.getByTestId(/^(not-found|route-error)$/).count(), path).toBe(0)
      expect(pathOf(page)).toBe(path.replace(/[?#].*/, ''))
    }
    for (const path of paths) {
      await page.goto(path)
      await expectScreen(path)
    }
    await page.reload()
    await expectScreen(paths.at(-1) ?? '')
  })
})

test('a page that this build lacks leads home, and so does a mistyped link', async ({
  openApp,
}) => {
  const { page } = await openApp()
  for (const path of ['/connected-ai', '/oauth/consent']) {
    await page.goto(path)
    await expectPath(page, '/')
  }
  await page.goto('/more')
  await page.goto('/mroe')
  await shown(page, 'not-found-home').click()
  await shown(page, 'nav-bar').waitFor()
  await expectPath(page, '/')
  await page.goBack()
  await expectPath(page, '/more')
})

test('the tab bar switches tabs, and a screen over them hides their add button', async ({
  openApp,
}) => {
  const { page } = await openApp()
  await shown(page, 'nav-transactions').click()
  await shown(page, 'nav-transactions-pill').waitFor()
  await expect.poll(() => shown(page, 'nav-index-pill').count()).toBe(0)
  await expectPath(page, '/transactions')
  const steps = () => page.evaluate(() => history.length)
  const before = await steps()
  await shown(page, 'nav-transactions').click()

  const add = shown(page, 'topbar-add-transaction-list')
  await add.click()
  await expectPath(page, '/transaction/new')
  // One for the form, none for the tab that was there already.
  expect(await steps()).toBe(before + 1)
  await expect.poll(() => add.count()).toBe(0)
  await page.goBack()
  await add.waitFor()
  await page.goBack()
  await shown(page, 'topbar-add-transaction').waitFor()
  await shown(page, 'nav-budget').click()
  await expectPath(page, '/budget')
  const addButtons = page.getByTestId(/^topbar-add/).filter({ visible: true })
  await expect.poll(() => addButtons.count()).toBe(0)
})

test('the keyboard stays with the tab that is shown', async ({ openApp }) => {
  const { page } = await openApp({ path: '/budget' })
  await page.getByText('Period report').waitFor()
  await shown(page, 'nav-more').click()
  await shown(page, 'nav-more-pill').waitFor()
  const isCovered = () =>
    page.evaluate(() => document.activeElement?.closest('[aria-hidden=true]') !== null)
  for (let step = 0; step < 8; step++) {
    await page.keyboard.press('Tab')
    expect(await isCovered()).toBe(false)
  }
})

test.for([390, 1440])(
  'after the add form the keyboard is back at "Add", %i wide',
  async (width, { openApp }) => {
    const viewport = { width, height: 900 }
    const { page } = await openApp({ device: { accounts: { Card: 'USD' } }, viewport })
    const add = shown(page, 'topbar-add-transaction')
    const isBack = () =>
      expect.poll(() => add.evaluate((place) => place.matches(':focus'))).toBe(true)
    await add.press('Enter')
    await page.getByTestId('tx-amount-done').waitFor()
    await page.keyboard.press('Escape')
    await page.getByTestId('tx-amount-done').waitFor({ state: 'detached' })
    await page.keyboard.press('Escape')
    await isBack()

    // From now on the form is there at once, and takes the focus before the address changes.
    await page.keyboard.press('Enter')
    await page.getByTestId('tx-amount-done').waitFor()
    await page.keyboard.type('5')
    await page.keyboard.press('Enter')
    await page.getByRole('radio', { name: 'Groceries' }).press('Space')
    await page.getByTestId('tx-save').press('Enter')
    await isBack()
  },
)

test('after a deletion the keyboard goes on beside what has gone', async ({ openApp }) => {
  const device: DeviceOptions = {
    async fill(data) {
      const today = { date: new Date(), currency: 'USD', mainCurrency: 'USD' }
      for (const name of ['First', 'Second', 'Third']) {
        await data.add('transactions', { ...today, note: name })
        await data.add('quickQueries', { currency: 'USD', label: name })
      }
    },
  }
  const { page } = await openApp({ path: '/transactions', device })
  const row = (name: string) => page.getByRole('button', { name }).filter({ visible: true })
  const isBeside = () =>
    expect
      .poll(() => page.evaluate(() => document.querySelector(':focus')?.textContent))
      .toMatch(/First|Third/)
  await row('Second').press('Enter')
  await row('Delete').press('Enter')
  await page.getByTestId('alert-button-1').press('Enter')
  await isBeside()
  // A sheet closes over its list.
  await shown(page, 'nav-quick').press('Enter')
  await row('Second').press('Enter')
  await page.getByTestId('quick-delete').press('Enter')
  await isBeside()
})

test('Escape and the header close what a link opened, and go where it belongs', async ({
  openApp,
}) => {
  const { page } = await openApp({ path: '/category/new' })
  await shown(page, 'overlay-header-close').waitFor()
  await page.keyboard.press('Escape')
  await expectPath(page, '/category')
  await shown(page, 'overlay-header-back').click()
  await expectPath(page, '/more')
})

test('each sign-in page leads back to the app, also when its address has opened it', async ({
  openApp,
}) => {
  const { page } = await openApp({ path: '/more' })
  await page.getByRole('button', { name: 'Create account' }).click()
  await shown(page, 'auth-back').click()
  await expectPath(page, '/more')
  for (const path of ['/login', '/register', '/forgot-password']) {
    await page.goto(path)
    await shown(page, 'auth-back').waitFor()
    await page.keyboard.press('Escape')
    await expectPath(page, '/')
  }
})

test('the side navigation leads back to the one set of tabs, and asks for unsaved input', async ({
  openApp,
}) => {
  const { page } = await openApp({ viewport: WIDE, path: '/sessions' })
  await page.getByRole('navigation').getByTestId('side-nav-more-active').waitFor()
  await shown(page, 'side-nav-index').click()
  await shown(page, 'topbar-add-transaction').click()
  await shown(page, 'side-nav-index-active').waitFor()
  await shown(page, 'numpad-1').click()

  await shown(page, 'side-nav-budget').click()
  await page.getByTestId('discard-confirm-button-0').click()
  await expectPath(page, '/transaction/new')
  await shown(page, 'side-nav-budget').click()
  await page.getByTestId('discard-confirm-button-1').click()
  await shown(page, 'side-nav-budget-active').waitFor()
  await expectPath(page, '/budget')
  expect(await page.getByTestId('tabs-root').count()).toBe(1)
})

test('a tab takes away a form that a link has opened alone, and what stands on it', async ({
  openApp,
}) => {
  const { page } = await openApp({ viewport: WIDE, path: '/more' })
  await page.goto('/transaction/new')
  await page.getByTestId('bottom-panel-close').click()
  await page.getByTestId('tx-account').click()
  await page.getByTestId('select-create').click()
  await shown(page, 'account-save').waitFor()
  await shown(page, 'side-nav-budget').click()
  await shown(page, 'side-nav-budget-active').waitFor()
  await expect.poll(() => page.getByTestId('tx-save').count()).toBe(0)
  await expectPath(page, '/budget')
  await page.goBack()
  await shown(page, 'side-nav-more-active').waitFor()
})

// Older browsers don't tell the place in the tab's history.
describe.for([true, false])('a form with unsaved input, history places told: %s', (told) => {
  /** The add form on top of home, with something typed into it. */
  async function typeSomething(page: Page) {
    if (!told) {
      await page.addInitScript(() =>
        Object.defineProperty(window, 'navigation', { value: undefined }),
      )
      await page.reload()
    }
    await shown(page, 'topbar-add-transaction').click()
    await shown(page, 'numpad-1').click()
    await shown(page, 'bottom-panel-close').click()
    return page.getByTestId('tx-amount')
  }

  test('asks whichever way it is left; Stay keeps it, Discard leaves', async ({ openApp }) => {
    const { page } = await openApp()
    const amount = await typeSomething(page)
    const [stay, discard] = [0, 1].map((button) =>
      page.getByTestId(`discard-confirm-button-${button}`),
    )
    const ways = {
      header: () => shown(page, 'overlay-header-close').click(),
      escape: () => page.keyboard.press('Escape'),
      back: () => page.goBack(),
    }
    for (const leave of Object.values(ways)) {
      await leave()
      await stay?.click()
      await expectPath(page, '/transaction/new')
      await expect.poll(() => amount.innerText()).toMatch(/1$/)
    }
    await ways.back()
    await discard?.click()
    await shown(page, 'topbar-add-transaction').waitFor()
    await expectPath(page, '/')
  })

  test('a step back means Stay while it is asked about', async ({ openApp }) => {
    const { page } = await openApp()
    const amount = await typeSomething(page)
    for (let time = 0; time < 2; time++) {
      await page.goBack()
      await page.getByTestId('discard-confirm').waitFor()
      await page.waitForURL('**/transaction/new')
      await page.goBack()
      await page.getByTestId('discard-confirm').waitFor({ state: 'detached' })
      await page.waitForURL('**/transaction/new')
      expect(await amount.innerText()).toMatch(/1$/)
    }
  })
})

test('the browser asks before unsaved input goes with the page', async ({ openApp }) => {
  const { page } = await openApp({ path: '/category/new' })
  const field = page.getByRole('textbox').filter({ visible: true }).first()
  await field.fill('Trips')
  const asked = page.waitForEvent('dialog')
  const reload = page.reload({ timeout: 2000 }).catch(() => 'kept')
  const dialog = await asked
  expect(dialog.type()).toBe('beforeunload')
  await dialog.dismiss()
  expect(await reload).toBe('kept')
  expect(await field.inputValue()).toBe('Trips')
})
