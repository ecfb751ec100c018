import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { addAccount, expense, signedIn } from '../sync/household'
import { FIRST_START, test } from './app'
import { WITHOUT_APP } from './storedData'

const text = (page: Page, id: string) => page.getByTestId(id).first().innerText()

test('the home tab leads from the first start to the first expense', async ({ openApp }) => {
  const { page } = await openApp(FIRST_START)
  await page.getByTestId('consent-not-now').click()

  await page.getByTestId('home-setup-account-action').click()
  await page.getByTestId('account-name').fill('Wallet')
  await page.getByTestId('account-balance').fill('300')
  await page.getByTestId('account-save').click()
  await expect.poll(() => text(page, 'home-balance-summary')).toContain('300.00')

  await page.getByTestId('home-setup-limit-action').click()
  await page.getByTestId('period-limit-edit').click()
  await page.getByTestId('period-limit').fill('3100')
  await page.getByTestId('period-limit-save').click()
  await page.getByTestId('nav-index').click()
  await expect.poll(() => text(page, 'home-hero-free')).toContain('3,100.00')

  await page.getByTestId('home-can-i-spend').click()
  await page.getByTestId('can-i-spend-amount').fill('50')
  await page.getByRole('radio', { name: 'Groceries' }).press('Space')
  await page.getByRole('button', { name: 'Check', exact: true }).click()
  await page.getByTestId('can-i-spend-verdict').getByText('Yes').waitFor()
  await page.keyboard.press('Escape')

  await page.getByTestId('topbar-add-transaction').click()
  await page.getByTestId('tx-amount-done').waitFor()
  await page.keyboard.type('50')
  await page.keyboard.press('Enter')
  await page.getByRole('radio', { name: 'Groceries' }).click()
  await page.getByTestId('tx-save').click()
  await expect.poll(() => text(page, 'home-hero-free')).toContain('3,050.00')
  await expect.poll(() => text(page, 'home-balance-summary')).toContain('250.00')
  await page.getByText('Groceries').first().waitFor()
})

test('home stands with its saved checks from its first frame, so that nothing moves', async ({
  openApp,
}) => {
  const { page } = await openApp({
    path: WITHOUT_APP,
    device: {
      accounts: { Card: 'USD' },
      fill: (data) => data.add('quickQueries', { amount: 500, currency: 'USD' }),
    },
  })
  await page.addInitScript(() => {
    const places: number[] = []
    Object.assign(window, { places })
    new MutationObserver(() => {
      const tile = document.querySelector('[data-testid="home-balance-tile"]')
      if (tile) places.push(tile.getBoundingClientRect().top)
    }).observe(document, { childList: true, subtree: true })
  })
  await page.goto('/')
  await page.getByTestId('quick-view-all').waitFor()
  expect(new Set(await page.evaluate<number[]>('places')).size).toBe(1)
})

test('left open over the end of a month, the home tab begins the next one', async ({ openApp }) => {
  const { page } = await openApp({ path: '/budget' })
  await page.clock.install({ time: new Date(2040, 0, 31, 23, 50) })
  await page.reload()
  await page.getByTestId('period-limit-edit').click()
  await page.getByTestId('period-limit').fill('1000')
  await page.getByTestId('period-limit-save').click()
  await page.getByTestId('nav-index').click()
  await page.getByTestId('home-hero-pace').waitFor()
  await page.getByTestId('home-can-i-spend').click()
  const amount = page.getByTestId('can-i-spend-amount')
  await amount.fill('5')

  await page.clock.runFor('15:00')
  await page.getByTestId('home-hero-empty').waitFor()
  // The question outlasts the month, and a turned tablet.
  await page.setViewportSize({ width: 1100, height: 800 })
  await page.getByTestId('home-wide-parts').waitFor()
  expect(await amount.inputValue()).toBe('5')
  await page.keyboard.press('Escape')
  await page.getByRole('heading', { name: 'February' }).waitFor()
  // The button that had opened it is gone; its like in the new layout takes the keyboard.
  const ask = page.getByTestId('home-can-i-spend')
  await expect.poll(() => ask.evaluate((button) => button.matches(':focus'))).toBe(true)
})

test('what another device writes closes no question, and is told where it replaced an edit', {
  timeout: 120_000,
}, async ({ openSignedIn, service }) => {
  const email = 'ann@kavro.test'
  const { page, context } = await openSignedIn(email)
  const phone = await signedIn(service, 'phone', email)
  const cash = await addAccount(phone, 'Cash')
  const [month] = await phone.run('query', 'SELECT id FROM budget_periods')
  await phone.run('updateBudgetPeriod', String(month?.id), { totalLimit: 1000 })

  await page.goto('/')
  await page.getByTestId('home-can-i-spend').click()
  await page.getByTestId('can-i-spend-amount').fill('5')
  const { id } = await phone.run('createTransaction', expense(cash, 2000))
  await page.getByTestId('home-hero-over-limit').waitFor()
  expect(await page.getByTestId('can-i-spend-amount').inputValue()).toBe('5')
  await page.keyboard.press('Escape')

  await context.setOffline(true)
  await page.getByTestId(`tx-amount-${id}`).click()
  await page.getByTestId('tx-note').click()
  await page.getByTestId('tx-note-input').fill('Mine')
  await page.getByTestId('tx-note-done').click()
  await page.getByTestId('tx-save').click()
  await page.getByTestId('tx-save').waitFor({ state: 'detached' })
  await phone.run('updateTransaction', id, { note: 'Theirs' })
  await context.setOffline(false)
  await page.getByTestId(`tx-overwritten-${id}`).waitFor()
  await phone.close()
})

test('a long name leaves the way to a contribution in its card', async ({ openApp }) => {
  const viewport = { width: 320, height: 640 }
  const device = { locale: 'ru', space: 'Достопримечательности' } as const
  const { page } = await openApp({ viewport, device })
  const rightOf = (id: string) =>
    page.getByTestId(id).evaluate((element) => element.getBoundingClientRect().right)
  expect(await rightOf('space-contribute')).toBeLessThan(await rightOf('space-balance'))
})
