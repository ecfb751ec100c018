import { expect } from 'vitest'
import type { DeviceOptions } from '../data/deviceFile'
import { holdDatabase, test } from './app'
import { WITHOUT_APP } from './storedData'

const PER_DAY = 6

test('a year of entries is summed up, scrolled and searched', async ({ openApp }) => {
  const year = new Date().getFullYear() - 1
  const device: DeviceOptions = {
    expenses: PER_DAY * 750,
    perDay: PER_DAY,
    fill: async (data) => {
      const date = new Date(year, 5, 10)
      await data.add('transactions', { date, note: 'Ёлка', currency: 'USD', mainCurrency: 'USD' })
      await data.add('transactions', { date, amount: 0 })
    },
  }
  const { page } = await openApp({ path: '/transactions', device })
  await page.getByTestId('tx-summary-kind-year').click()
  await page.getByTestId('tx-summary-prev').click()
  await page.getByText(`${year}`, { exact: true }).waitFor()
  const days = (Date.UTC(year + 1, 0) - Date.UTC(year, 0)) / 86_400_000
  const spent = (days * PER_DAY + 100) / 100
  const expenses = page.getByTestId('tx-summary-expense')
  // The chosen year stands there a little before its figures do.
  await expect.poll(() => expenses.innerText()).toContain(`${spent.toFixed(2)}\u00a0USD`)
  await page.getByText('1 record is left out').waitFor()

  const rows = page.getByTestId(/^tx-amount-/)
  await expect
    .poll(async () => {
      const found = await page.getByText(`December 1, ${year}`).count()
      // Never further than what is drawn, or the day could be passed by.
      if (found === 0) await rows.last().scrollIntoViewIfNeeded()
      return found
    })
    .toBe(1)
  // Only those near the screen are drawn.
  expect(await rows.count()).toBeLessThan(200)

  await page.keyboard.press('/')
  await page.keyboard.type('елка')
  await page.getByText('1 transaction found').waitFor()
  await expect.poll(() => expenses.innerText()).toContain('1.00\u00a0USD')
  await page.getByRole('button', { name: 'Ёлка' }).press('Enter')
  await page.getByTestId('tx-note').getByText('Ёлка').waitFor()

  // Back from the form the tab shows this month again, still searched.
  await page.keyboard.press('Escape')
  await page.getByText('Nothing found').waitFor()
  await page.getByTestId('tx-filter-reset').click()
  await rows.first().waitFor()
})

test('a chosen period shows at once and keeps the focus, however long its entries take', async ({
  openApp,
}) => {
  const { page } = await openApp({ path: '/transactions', device: { expenses: 2 } })
  const rows = page.getByTestId(/^tx-amount-/)
  await rows.first().waitFor()

  const answer = await holdDatabase(page)
  const year = page.getByTestId('tx-summary-kind-year')
  const choice = await year.evaluateHandle((tab) => {
    const isAmongOldEntries = new Promise<boolean>((resolve) => {
      new MutationObserver(() => {
        if (tab.ariaSelected !== 'true') return
        resolve(document.querySelector('[data-testid^="tx-amount-"]') !== null)
      }).observe(tab, { attributes: true })
    })
    return { isAmongOldEntries }
  })
  await year.press('Enter')
  expect(await choice.evaluate(({ isAmongOldEntries }) => isAmongOldEntries)).toBe(true)
  // In time the old entries go, and nothing else.
  await rows.first().waitFor({ state: 'detached' })
  expect(await page.getByTestId('tx-summary-label').innerText()).toBe(`${new Date().getFullYear()}`)
  await answer()
  await rows.first().waitFor()
  expect(await year.evaluate((place) => place.matches(':focus'))).toBe(true)
})

test('each budget has its own list and search, and a shared one tells who wrote what', async ({
  openApp,
}) => {
  const device: DeviceOptions = {
    expenses: 2,
    fill: async (data) => {
      const spaceId = await data.addSpace({ name: 'Home', currency: 'USD' })
      const ben = { spaceId, userId: 'ben' }
      await data.add('spaceMembers', { ...ben, displayName: 'Ben' })
      const { id: accountId } = await data.add('accounts', { ...ben, name: 'Joint' })
      await data.add('transactions', { ...ben, accountId, date: new Date(), note: 'Milk' })
    },
  }
  const viewport = { width: 1440, height: 900 }
  const { page } = await openApp({ path: '/transactions', device, viewport })
  const search = page.getByTestId('tx-search')
  await search.fill('card')
  await page.getByText('2 transactions found').waitFor()

  await page.getByTestId('scope-space').click()
  const row = page.getByTestId(/^tx-table-row-/).filter({ hasText: 'Ben' })
  await row.getByText('Joint').waitFor()
  await expect.poll(() => search.inputValue()).toBe('')

  // The keyboard finds its place again after a look at the entry.
  await row.press('Enter')
  await page.getByTestId('tx-note').waitFor()
  await page.keyboard.press('Escape')
  await expect.poll(() => row.evaluate((place) => place.matches(':focus'))).toBe(true)

  await page.getByTestId('scope-personal').click()
  await page.getByText('2 transactions found').waitFor()
  await expect.poll(() => search.inputValue()).toBe('card')
})

test('after a flight today and all entries have the dates of the new place', async ({
  openApp,
}) => {
  const night = new Date('2040-02-01T00:05+01:00')
  const { page, context } = await openApp({
    path: WITHOUT_APP,
    device: { fill: (data) => data.add('transactions', { date: night }) },
  })
  const device = await context.newCDPSession(page)
  const landIn = (timezoneId: string) =>
    device.send('Emulation.setTimezoneOverride', { timezoneId })
  await landIn('Europe/Berlin')
  await page.clock.install({ time: night })
  await page.goto('/transactions')
  const entry = page.getByTestId(/^tx-amount-/)
  await entry.waitFor()

  await page.clock.fastForward('18:00:00')
  await landIn('America/New_York')
  await page.clock.fastForward('02:00')
  await entry.waitFor({ state: 'detached' })
  await page.getByTestId('nav-index').click()
  await page.getByRole('heading', { name: 'February' }).waitFor()
})
