import type { Page } from 'playwright-core'
import { describe, expect } from 'vitest'
import type { DeviceOptions } from '../data/deviceFile'
import { shown, test } from './app'

// A row that the service should never have taken is missing itself, and takes nothing else along.

/** Expects the note of a screen, whose parts may be read one after the other. */
const expectLeftOut = (page: Page, told: RegExp) =>
  expect.poll(() => shown(page, 'excluded-rows-note').textContent()).toMatch(told)

const addChecks: DeviceOptions['fill'] = async (data) => {
  await data.add('quickQueries', { amount: 50_000, currency: 'USD', label: 'Sound' })
  await data.add('quickQueries', { amount: 70_000, currency: 'USD', label: 'Damaged' })
}

describe('screens do without damaged rows, and say so', () => {
  const device: DeviceOptions = {
    totalLimit: 100_000,
    accounts: { Wallet: 'USD' },
    expenses: 1,
    perUsd: { EUR: '0.9', RUB: '90' },
    fill: addChecks,
    damage: [
      "update quick_queries set currency = null where label = 'Damaged'",
      "update accounts set currency = null where name = 'Card'",
      "update fx_rates set currency = null where currency = 'EUR'",
      "update fx_rates set per_usd = null where currency = 'RUB'",
      `insert into budget_allocations
         (id, user_id, budget_period_id, category_id, kind, carry_over, created_at, updated_at)
       select '00000000-0000-4000-8000-000000000001', month.user_id, month.id, category.id,
         'of a newer version', 1, month.created_at, month.updated_at
       from budget_periods month, categories category where category.type = 'expense' limit 1`,
    ],
  }

  test('checks, plans and rates', async ({ openApp }) => {
    const { page } = await openApp({ path: '/quick', device })
    await page.getByRole('button', { name: /^Sound, .* Yes / }).waitFor()
    await expectLeftOut(page, /^1 record is left out/)
    await page.goto('/budget')
    await page.getByRole('button', { name: 'Groceries' }).waitFor()
    await expectLeftOut(page, /^1 record is left out/)
    await page.goto('/fx-rates')
    await page.getByTestId('fx-rates-add').waitFor()
    await expectLeftOut(page, /^1 record is left out/)
  })

  test('an account, whose entries can still be opened', async ({ openApp }) => {
    const { page } = await openApp({ device })
    await page.getByTestId('home-balance-tile').waitFor()
    // The account and the plan.
    await expectLeftOut(page, /^2 records are left out/)
    await page
      .getByTestId(/^tx-account-/)
      .getByText('Card')
      .waitFor()
    await page.getByRole('button', { name: /0\.01/ }).click()
    await page.getByTestId('tx-save').click()
    await page.getByText('Select an account').waitFor()
    await expectLeftOut(page, /^1 record is left out/)
    await page.goBack()
    await page.getByTestId('tx-save').waitFor({ state: 'detached' })
  })
})

test('a damaged month holds up neither the saved checks nor the home tab', async ({ openApp }) => {
  const damage = ['update budget_periods set currency = null']
  const device = { accounts: { Wallet: 'USD' }, fill: addChecks, damage }
  const { page } = await openApp({ path: '/quick', device })
  await page.getByRole('button', { name: 'Try again' }).waitFor()
  // Nobody can tell whether it has a limit.
  await page.getByRole('button', { name: /^Sound, .*Nothing to compute this from yet/ }).click()
  await page.getByTestId('quick-delete').waitFor()
  await page.goto('/')
  await page.getByTestId('home-balance-tile').waitFor()
})
