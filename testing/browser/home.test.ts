import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { FIRST_START, test } from './app'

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
  expect(await text(page, 'home-balance-summary')).toContain('250.00')
  await page.getByText('Groceries').first().waitFor()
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

  await page.clock.runFor('15:00')
  await page.getByTestId('home-hero-empty').waitFor()
  await page.getByRole('heading', { name: 'February' }).waitFor()
  await page.getByTestId('home-can-i-spend').click()
  await page.getByTestId('can-i-spend').waitFor()
})
