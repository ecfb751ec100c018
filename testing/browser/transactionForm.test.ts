import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import type { DeviceOptions } from '../data/deviceFile'
import { openAndroidBack } from './androidBack'
import { asInSafari, holdAnswers, holdDatabase, isInSight, shown, test } from './app'
import { openFingers, pointOf } from './fingers'
import { WITHOUT_APP } from './storedData'

// Entering transactions, as people do several times a day.

const press = async (page: Page, ...keys: string[]) => {
  for (const key of keys) await page.getByTestId(`numpad-${key}`).click()
}

/** Types the amount of an expense, and chooses its category. */
async function enter(page: Page, category: string, ...keys: string[]) {
  await press(page, ...keys)
  await page.getByTestId('tx-amount-done').click()
  await page.getByRole('radio', { name: category }).click()
}

test.for([
  { locale: 'en', cafe: 'Cafe', amounts: ['3.50', '13.50'], left: '986.50', remove: 'Delete' },
  { locale: 'ru', cafe: 'Кафе', amounts: ['3,50', '13,50'], left: '986,50', remove: 'Удалить' },
] as const)(
  'a coffee takes a few presses, and can be corrected and deleted, in $locale',
  async ({ locale, cafe, amounts: [typed, corrected], left, remove }, { openApp }) => {
    const device = { locale, accounts: { Card: 'USD' }, totalLimit: 100_000 }
    const { page } = await openApp({ path: '/transactions', device })
    await page.getByTestId('topbar-add-transaction-list').click()
    await enter(page, cafe, '3', 'sep', '5')
    await page.getByTestId('tx-save').click()
    const coffee = page.getByRole('button', { name: cafe })
    await expect.poll(() => coffee.innerText()).toContain(typed)

    // The first key replaces the amount that the keypad opens with. What is saved keeps its type.
    await coffee.click()
    await expect.poll(() => page.getByTestId(/^type-/).count()).toBe(1)
    await page.getByTestId('tx-amount').click()
    await press(page, '1', '3', 'sep', '5')
    await page.getByTestId('tx-amount-done').click()
    await page.getByTestId('tx-save').click()
    await expect.poll(() => coffee.innerText()).toContain(corrected)
    // Opened once more, the form begins with what it has saved.
    await coffee.click()
    await expect.poll(() => page.getByTestId('tx-amount').innerText()).toContain(corrected)
    await page.goto('/budget')
    await expect.poll(() => page.getByTestId('period-free').innerText()).toContain(left)

    await page.getByTestId('nav-transactions').click()
    await coffee.click()
    await page.getByRole('button', { name: remove }).click()
    await page.getByTestId('alert-button-1').click()
    await expect.poll(() => coffee.count()).toBe(0)
  },
)

test('thumbs that overlap type every digit once, and one that scrolls types none', async ({
  openApp,
}) => {
  // Low enough for the panel to scroll.
  const viewport = { width: 375, height: 480 }
  const { page } = await openApp({ path: '/transaction/new', viewport, hasTouch: true })
  const amount = () => page.getByTestId('tx-amount').innerText()
  const key = (name: string) => pointOf(page.getByTestId(`numpad-${name}`))
  await page.getByTestId('numpad-1').scrollIntoViewIfNeeded()
  const { land, drag, lift } = await openFingers(page)
  await land(1, await key('1'))
  await land(2, await key('2'))
  await lift(1)
  await land(1, await key('5'))
  await lift(2)
  await land(2, await key('3'))
  await lift(1)
  await lift(2)
  await expect.poll(amount).toMatch(/1253$/)

  const start = await key('2')
  await land(1, start)
  await drag(1, { ...start, y: start.y - 100 })
  await lift(1)
  await expect.poll(async () => (await key('2')).y).toBeLessThan(start.y)
  await page.getByTestId('numpad-0').tap()
  await page.getByTestId('numpad-back').click()
  await page.getByTestId('numpad-00').press('Enter')
  await expect.poll(amount).toMatch(/125300$/)
})

test('a thumb on "Done" is heard while that of the last digit is still down', async ({
  openApp,
}) => {
  const { page } = await openApp({ path: '/transaction/new', hasTouch: true, isMobile: true })
  const { land, drag, lift } = await openFingers(page)
  const seven = await pointOf(page.getByTestId('numpad-7'))
  const done = await pointOf(page.getByTestId('tx-amount-done'))
  await land(1, seven)
  await land(2, done)
  // A thumb that slips off the button presses nothing.
  await drag(2, { ...done, y: done.y - 100 })
  await lift(2)
  await land(2, done)
  await lift(2)
  await page.getByTestId('numpad').waitFor({ state: 'hidden' })
  await lift(1)
  await expect.poll(() => page.getByTestId('tx-amount').innerText()).toMatch(/7$/)
})

test('the calendar of an iPhone opens by a tap, and stays until it is closed', async ({
  openApp,
}) => {
  const { page, context } = await openApp({ path: WITHOUT_APP, hasTouch: true, isMobile: true })
  await asInSafari(context, 'iPhone')
  // There this call opens no calendar.
  await page.addInitScript(() => {
    HTMLInputElement.prototype.showPicker = () => {}
  })
  await page.goto('/transaction/new')
  await page.getByTestId('bottom-panel-close').tap()
  const date = page.getByTestId('tx-date')
  const today = await date.innerText()
  const calendar = page.locator('input[type=date]')
  const isOpen = () => calendar.evaluate((input) => input.matches(':focus'))
  await date.tap()
  await expect.poll(isOpen).toBe(true)
  // Closed as it was, it leaves the field to type in.
  await calendar.blur()
  await page.getByTestId('date-picker-input').waitFor()
  const { x, y } = await pointOf(page.getByTestId('date-picker-calendar'))
  await page.touchscreen.tap(x, y)
  await expect.poll(isOpen).toBe(true)

  await calendar.fill('2026-03-01')
  await calendar.fill('2026-03-25')
  expect(await date.innerText()).toBe(today)
  await calendar.blur()
  await expect.poll(() => date.innerText()).toContain('25/03/2026')
  expect(await calendar.count()).toBe(0)

  // After a look at the calendar, a press elsewhere ends it all.
  await date.tap()
  await expect.poll(isOpen).toBe(true)
  await calendar.blur()
  await page.getByTestId('tx-note').tap()
  await expect.poll(() => calendar.count()).toBe(0)
})

test('a day chosen in a Mac’s calendar is taken at once', async ({ openApp }) => {
  const { page, context } = await openApp({ path: WITHOUT_APP })
  await asInSafari(context, 'Mac')
  await page.goto('/transaction/new')
  await page.getByTestId('tx-date').click()
  await page.locator('input[type=date]').fill('2026-03-25')
  await expect.poll(() => page.getByTestId('tx-date').innerText()).toContain('25/03/2026')
})

test('the icon of the calendar opens it once more after it was dismissed', async ({ openApp }) => {
  const phone = { hasTouch: true, isMobile: true }
  const { page } = await openApp({ path: WITHOUT_APP, ...phone })
  // Firefox on Android takes a tap on the field to open its calendar, or to close the open one.
  await page.addInitScript(() => {
    const turn = (field: HTMLInputElement, open: boolean) => field.toggleAttribute('open', open)
    HTMLInputElement.prototype.showPicker = function () {
      turn(this, true)
    }
    window.addEventListener('click', ({ target, defaultPrevented }) => {
      if (!(target instanceof HTMLInputElement) || target.type !== 'date') return
      if (!defaultPrevented) turn(target, !target.hasAttribute('open'))
    })
  })
  await page.goto('/transaction/new')
  await page.getByTestId('bottom-panel-close').tap()
  await page.getByTestId('tx-date').tap()
  const calendar = page.locator('input[type=date]')
  const isOpen = () => calendar.evaluate((field) => field.hasAttribute('open'))
  await expect.poll(isOpen).toBe(true)
  await calendar.evaluate((field) => field.removeAttribute('open'))
  await calendar.tap()
  expect(await isOpen()).toBe(true)
})

test('"Save" is heard while the date is still being typed', async ({ openApp }) => {
  const device = { accounts: { Card: 'USD' } }
  const { page } = await openApp({ path: '/transaction/new', device })
  await enter(page, 'Cafe', '5')
  await page.getByTestId('tx-date').click()
  await page.getByTestId('date-picker-input').fill(`01/02/${new Date().getFullYear()}`)
  await page.getByTestId('tx-save').click()
  await page.waitForURL('**/transactions')
  await page.getByText('Year').click()
  await page.getByText('February 1').waitFor()
})

test.for([
  { width: 390, height: 664, keys: true },
  { width: 1366, height: 650, keys: true },
  { width: 375, height: 480, keys: false },
])('an amount can be finished at $width×$height', async ({ keys, ...viewport }, { openApp }) => {
  const { page } = await openApp({ path: '/transaction/new', viewport })
  const bottomOf = async (id: string) => {
    const box = await page.getByTestId(id).boundingBox()
    return box ? box.y + box.height : Number.NaN
  }
  await expect.poll(() => bottomOf('tx-amount-done')).toBeLessThan(viewport.height)
  const done = await page.getByTestId('tx-amount-done').boundingBox()
  if (keys) expect(await bottomOf('numpad-back')).toBeLessThan(done?.y ?? 0)
  // What is typed stays in sight as well.
  await expect.poll(() => page.getByTestId('tx-amount').evaluate(isInSight)).toBe(true)
})

test('a hotel abroad is paid at a rate or by what the bank took, and loses nothing on the way', async ({
  openApp,
}) => {
  const device = { accounts: { Card: 'USD' }, space: 'Home' }
  const { page } = await openApp({ path: '/transaction/new', device })
  await page.getByTestId('tx-cur-EUR').click()
  await enter(page, 'Travel', '1', '00')

  // Without a published rate nothing can be saved yet.
  await page.getByTestId('tx-cross-rate-input').waitFor()
  await page.keyboard.press('Escape')
  await page.getByTestId('tx-save').click()
  await page.getByTestId('tx-cross-error').waitFor()
  await page.getByTestId('tx-no-rate-debited').click()
  await page.getByTestId('tx-cross-debited-input').fill('108')
  await page.getByTestId('tx-cross-done').click()

  // A look at the other budget, where the rate is the same, keeps what was typed.
  await page.getByTestId('tx-scope-space').click()
  await page.getByText('Joint USD').waitFor()
  await page.getByTestId('tx-scope-personal').click()
  await page.getByText('Card USD').waitFor()
  await page.getByTestId('tx-save').click()
  const hotel = page.getByRole('button', { name: 'Travel' })
  await expect.poll(() => hotel.innerText()).toMatch(/100\.00\sEUR.*108\.00\sUSD/s)
})

test('a transfer between two currencies is typed at a desk', async ({ openApp }) => {
  const device = { accounts: { Card: 'USD', Wallet: 'EUR' } }
  const { page } = await openApp({ path: '/transaction/new', device })
  const typed = async (text: string, next: string) => {
    await page.keyboard.type(text)
    await page.keyboard.press('Enter')
    await page.getByTestId('bottom-panel-title').getByText(next, { exact: true }).waitFor()
  }
  await page.getByTestId('type-transfer').click()
  await typed('50', 'Account')
  await typed('', 'To account')
  await page.keyboard.press('Enter')
  await page.getByTestId('tx-transfer-rate-input').fill('0.9')
  await page.keyboard.press('Enter')
  const credited = page.getByTestId('tx-transfer-receives')
  await expect.poll(() => credited.innerText()).toBe('45.00\u00a0EUR')
  await page.keyboard.press('Enter')
  await page.waitForURL('**/transactions')
  await page
    .getByTestId(/^tx-amount-/)
    .filter({ hasText: '50.00' })
    .waitFor()
})

test('an account made on the way belongs to the budget that is written to', async ({ openApp }) => {
  const { page } = await openApp({ path: '/transactions', device: { space: 'Home' } })
  await page.getByTestId('scope-space').click()
  await page.getByTestId('topbar-add-transaction-list').click()
  await page.getByTestId('tx-scope-personal').click()
  await press(page, '5')
  await page.keyboard.press('Escape')
  await page.getByTestId('tx-account').click()
  await page.getByTestId('select-create').click()
  await page.getByTestId('account-name').fill('Mine')
  await page.getByTestId('currency-EUR').click()
  await page.getByTestId('account-save').click()
  await page.getByText('Mine EUR').waitFor()

  await page.getByTestId('tx-no-rate-custom').click()
  await page.getByTestId('fx-custom-rate-input').fill('1.1')
  await page.keyboard.press('Enter')
  await expect.poll(() => page.getByTestId('tx-rate-line').innerText()).toContain('5.50')
})

test('a rate is asked for only where there is none, and saved with the form', async ({
  openApp,
}) => {
  const device = { accounts: { Card: 'USD', Wallet: 'EUR', Home: 'GBP' }, perUsd: { EUR: '0.8' } }
  const { page } = await openApp({ path: '/transaction/new', device })
  const panel = page.getByTestId('bottom-panel-title').filter({ visible: true })
  const choose = async (account: string) => {
    await page.getByTestId('tx-account').click()
    await page.getByRole('radio', { name: account }).click()
  }
  await enter(page, 'Cafe', '8')
  await page.getByRole('radio', { name: 'Card' }).click()
  await choose('Wallet')
  await expect.poll(() => page.getByTestId('tx-cross').innerText()).toContain('6.40\u00a0EUR')
  await expect.poll(() => panel.count()).toBe(0)
  await choose('Home')
  await page.getByTestId('tx-cross-rate-input').fill('0.75')
  await page.getByTestId('tx-cross-done').click()

  // Without an account no connection would help.
  await page.getByText(/^No GBP -> USD rate for \S+\. Set your own rate\.$/).waitFor()
  await page.getByTestId('tx-no-rate-custom').click()
  await page.getByTestId('fx-custom-rate-input').fill('0')
  await page.getByTestId('tx-save').click()
  await page.getByText('Enter a valid rate').waitFor()
  await page.getByTestId('fx-custom-rate-input').fill('1.5')
  await page.getByTestId('tx-save').click()
  await page.waitForURL('**/transactions')
  await page.getByRole('button', { name: 'Cafe' }).click()
  await expect.poll(() => page.getByTestId('tx-cross').innerText()).toContain('6.00\u00a0GBP')
})

test('the account that the form has chosen may be chosen again without a change', async ({
  openApp,
}) => {
  const { page } = await openApp({
    path: '/transaction/new',
    device: { accounts: { Card: 'USD' } },
  })
  await page.getByTestId('bottom-panel-close').click()
  await page.getByTestId('tx-account').click()
  await page.getByRole('radio', { name: 'Card' }).click()
  await page.getByTestId('overlay-header-close').click()
  await page.waitForURL('**/transactions')
})

/** Gives the owner of a new account one in dollars, while their main currency is the euro. */
async function addDollars(page: Page) {
  await page.goto('/account/new')
  await page.getByTestId('account-name').fill('Travel')
  await page.getByTestId('currency-USD').click()
  await page.getByTestId('account-save').click()
  await page.waitForURL('**/more')
}

/** Types a new expense of 5. */
async function typeCoffee(page: Page) {
  await page.goto('/transaction/new')
  await enter(page, 'Cafe', '5')
}

const RATES = '**/fx/rates?*'

async function setDate(page: Page, date: string) {
  await page.getByTestId('tx-date').click()
  await page.getByTestId('date-picker-input').fill(date)
  await page.getByTestId('date-picker-input').press('Enter')
}

test('a rate that is long in coming changes nothing on a screen that the user has moved on to', async ({
  openSignedIn,
  service,
}) => {
  const { page, context } = await openSignedIn('anna@kavro.test')
  await addDollars(page)
  const stored = (table: 'accounts' | 'transactions') => () =>
    service.control.rows({ table }).length
  await expect.poll(stored('accounts')).toBe(1)
  // A refused change, whose notice leads away from any screen.
  const refused = { index: 0, table: 'categories', id: 'any', code: 'validation', message: '' }
  const body = { applied: 0, skipped: [], rejected: [refused] }
  // The app may send something of its own first, whose refusal isn't told.
  service.control.fault({ path: '/crud', status: 200, body, times: 100 })
  await page.goto('/category/new')
  await page.getByRole('textbox').first().fill('Trips')
  await page.keyboard.press('Enter')
  await page.getByTestId('rejections-bar').waitFor()
  service.control.clearFaults()
  await typeCoffee(page)

  // Nobody waits for the panel that would ask for the rate.
  await page.getByTestId('tx-rate-line').waitFor()
  const sendRates = await holdAnswers(context, RATES)
  await setDate(page, '01/02/2026')
  await page.getByTestId('tx-amount').click()
  await page.getByTestId('tx-cur-EUR').click()
  await page.getByTestId('tx-amount-done').click()
  service.control.fault({ path: '/fx/rates', status: 503, times: 100 })
  sendRates()
  await page.getByTestId('tx-no-rate').waitFor()
  expect(await page.getByTestId('tx-cross-rate-input').count()).toBe(0)

  // A save closes its own form, which another one covers by then.
  service.control.clearFaults()
  const sendAgain = await holdAnswers(context, RATES)
  await page.getByTestId('tx-save').click()
  await page.getByTestId('rejections-bar').click()
  await page.waitForURL('**/rejections')
  sendAgain()
  await expect.poll(stored('transactions')).toBe(1)
  expect(new URL(page.url()).pathname).toBe('/rejections')
  await page.goBack()
  await page.waitForURL('**/transactions')
})

test('nothing is booked while the user is asked whether to discard it', async ({
  openSignedIn,
}) => {
  const { page, context } = await openSignedIn('anna@kavro.test')
  await addDollars(page)
  await typeCoffee(page)
  await page.getByTestId('tx-rate-line').waitFor()
  const sendRates = await holdAnswers(context, RATES)
  await setDate(page, '01/02/2026')
  await page.getByTestId('tx-save').click()
  await page.getByTestId('overlay-header-close').click()
  await page.getByTestId('discard-confirm').waitFor()
  sendRates()
  await page.getByTestId('tx-save-spinner').waitFor({ state: 'detached' })
  await page.getByTestId('discard-confirm-button-1').click()
  await page.getByText('No transactions yet').waitFor()
})

test('an entry goes to the budget that is chosen, also when its rate comes later', async ({
  openApp,
}) => {
  const device: DeviceOptions = {
    accounts: { Card: 'USD' },
    perUsd: { EUR: '0.8' },
    async fill(data) {
      const spaceId = await data.addSpace({ name: 'Home', currency: 'USD' })
      for (const name of ['Joint', 'Trips']) {
        await data.add('accounts', { name, currency: 'USD', spaceId })
      }
    },
  }
  const { page } = await openApp({ path: '/transaction/new', device })
  await enter(page, 'Cafe', '5')

  await page.getByTestId('tx-amount').click()
  const release = await holdDatabase(page)
  await page.getByTestId('tx-cur-EUR').click()
  await page.getByTestId('tx-amount-done').click()
  await page.getByTestId('tx-save').click()
  await page.getByTestId('tx-scope-space').click()
  await release()
  await page.getByTestId('tx-account').click()
  await page.getByRole('radio', { name: 'Joint' }).click()
  await page.getByTestId('tx-save').click()
  await page.waitForURL('**/transactions')
  await page.getByTestId('scope-space').click()
  await page.getByText('6.25').first().waitFor()
})

test("Android's Back and Escape close a panel, and the form keeps its input", async ({
  openApp,
}) => {
  const { page } = await openApp({ device: { accounts: { Card: 'USD' } } })
  const pressBack = await openAndroidBack(page)
  await page.getByTestId('topbar-add-transaction').click()
  await press(page, '5')
  for (const close of [pressBack, () => page.keyboard.press('Escape')]) {
    await shown(page, 'bottom-panel-title').waitFor()
    await close()
    await expect.poll(() => shown(page, 'bottom-panel-title').count()).toBe(0)
    expect(await page.getByTestId('discard-confirm').count()).toBe(0)
    expect(await page.getByTestId('tx-amount').innerText()).toMatch(/5/)
    await page.getByTestId('tx-category').click()
  }
})

test('a panel that no longer applies stays closed', async ({ openApp }) => {
  const device = { accounts: { Card: 'USD' } }
  const { page } = await openApp({ path: '/transaction/new', device })
  await page.getByTestId('tx-category').click()
  await page.getByRole('radio', { name: 'Cafe' }).waitFor()
  await page.getByTestId('type-transfer').click()
  await page.getByTestId('tx-transfer-account').waitFor()
  await page.getByTestId('type-expense').click()
  await page.getByTestId('tx-category').waitFor()
  await expect.poll(() => shown(page, 'bottom-panel-title').count()).toBe(0)
})

test('a transaction that another device deletes leaves its form', {
  timeout: 120_000,
}, async ({ openApp, openSignedIn, service }) => {
  const { page } = await openSignedIn('anna@kavro.test')
  await addDollars(page)
  await typeCoffee(page)
  await page.getByTestId('tx-save').click()
  await page.waitForURL('**/transactions')
  await page.getByRole('button', { name: 'Cafe' }).click()
  // The question stays open while the form behind it goes.
  await page.getByRole('button', { name: 'Delete' }).click()

  const other = await openApp({ baseURL: service.appUrl, path: 'about:blank' })
  await service.signInAgain(other.context, 'anna@kavro.test')
  await other.page.goto('/transactions')
  await other.page.getByRole('button', { name: 'Cafe' }).click()
  await other.page.getByRole('button', { name: 'Delete' }).click()
  await other.page.getByTestId('alert-button-1').click()
  const isGone = page.getByText('This record is no longer on the device')
  await isGone.waitFor()
  await page.getByTestId('alert-button-1').click()
  await page.getByTestId('alert-button-1').waitFor({ state: 'detached' })
  expect(await isGone.isVisible()).toBe(true)
})

test('the rate of an old day is asked for again once the device is online, and by a save', async ({
  openSignedIn,
  service,
}) => {
  const { page, context } = await openSignedIn('anna@kavro.test')
  await addDollars(page)
  await typeCoffee(page)
  const rate = page.getByTestId('tx-rate-line')
  await rate.waitFor()
  await context.setOffline(true)
  await setDate(page, '01/02/2026')
  await page
    .getByTestId('tx-no-rate')
    .getByText(/Connect to the internet/)
    .waitFor()
  await context.setOffline(false)
  await rate.waitFor()

  service.control.fault({ path: '/fx/rates', status: 503 })
  await setDate(page, '01/03/2026')
  await page.getByTestId('tx-no-rate').waitFor()
  await page.getByTestId('tx-save').click()
  await page.waitForURL('**/transactions')
})
