import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { test } from './app'

// The way from a fresh start to the first answers, in both layouts and languages.

const editions = [
  {
    locale: 'en-US',
    viewport: { width: 390, height: 844 },
    groceries: 'Groceries',
    rent: 'Rent',
    ask: 'Can I spend?',
    check: 'Check',
    cancel: 'Cancel',
    left: 'Left in total\n800.00\u00a0USD',
    yes: 'Yes\n750.00\u00a0USD',
    no: 'No\n−100.00\u00a0USD',
  },
  {
    locale: 'ru-RU',
    viewport: { width: 1440, height: 900 },
    groceries: 'Продукты',
    rent: 'Аренда',
    ask: 'Можно потратить?',
    check: 'Проверить',
    cancel: 'Отмена',
    left: 'Осталось всего\n800,00\u00a0RUB',
    yes: 'Да\n750,00\u00a0RUB',
    no: 'Нет\n−100,00\u00a0RUB',
  },
]

async function setLimit(page: Page, limit: string) {
  await page.getByTestId('period-limit-edit').click()
  await page.getByTestId('period-limit').fill(limit)
  await page.getByTestId('period-limit-save').click()
  await page.getByTestId('period-limit-value').waitFor()
}

test.for(editions)(
  'a month is planned, and answers at once in $locale',
  async ({ groceries, rent, ask, check, cancel, left, yes, no, ...device }, { openApp }) => {
    const { page } = await openApp({ path: '/budget', ...device })
    const plan = async (category: string, amount: string, kind: string) => {
      await page.getByRole('button', { name: category, exact: true }).click()
      await page.getByTestId(kind).click()
      await page.getByTestId('allocation-amount').fill(amount)
      await page.getByTestId('allocation-save').click()
      await page.getByTestId('allocation-editor').waitFor({ state: 'detached' })
    }
    await setLimit(page, '1000')
    await plan(groceries, '300', 'kind-flexible')
    await plan(rent, '200', 'kind-fixed')
    await expect.poll(() => page.getByTestId('period-free').innerText()).toBe(left)

    const answer = async (amount: string) => {
      await page.getByRole('button', { name: ask }).click()
      await page.getByTestId('can-i-spend-amount').fill(amount)
      await page.getByRole('radio', { name: groceries }).click()
      await page.getByRole('button', { name: check, exact: true }).click()
      const verdict = await page.getByTestId('can-i-spend-verdict').innerText()
      await page.getByRole('button', { name: cancel }).click()
      return verdict
    }
    expect(await answer('50')).toBe(yes)
    expect(await answer('900')).toBe(no)
  },
)

test('at midnight the next month begins, without the limit of the last', async ({ openApp }) => {
  const { page } = await openApp({ path: '/budget' })
  await page.clock.install({ time: new Date(2040, 0, 31, 23, 30) })
  await page.reload()
  await page.getByText('January limit').waitFor()
  await setLimit(page, '1000')

  await page.clock.fastForward('31:00')
  await page.getByText('February limit').waitFor()
  await page.getByTestId('period-limit-edit').click()
  expect(await page.getByTestId('period-limit').inputValue()).toBe('')
})
