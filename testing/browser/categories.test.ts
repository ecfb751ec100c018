import { expect } from 'vitest'
import { test } from './app'

test('a category is made with an icon, and changed', async ({ openApp }) => {
  const { page } = await openApp({ path: '/category', locale: 'ru-RU' })
  await page.getByTestId('categories-add').click()
  await page.getByTestId('category-name').fill('Пицца')
  const description = page.getByTestId('category-description')
  await description.focus()
  for (const key of ['1', 'Enter', '2']) await page.keyboard.press(key)
  expect(await description.inputValue()).toBe('1\n2')
  await page.getByTestId('category-icon-row').click()
  await page.getByRole('button', { name: 'Фастфуд' }).click()
  await page.getByTestId('category-save').click()

  await page.getByRole('button', { name: 'Пицца' }).click()
  await page.getByRole('button', { name: 'Значок: Фастфуд' }).waitFor()
  await page.getByRole('radio', { name: 'Доход' }).click()
  await page.getByTestId('category-save').click()
  // A press in the moment in which the row changes its section would go nowhere.
  const income = page.locator('div', { has: page.getByRole('heading', { name: 'Доход' }) }).last()
  await income.getByRole('button', { name: 'Пицца' }).click()
  await page.getByRole('radio', { name: 'Доход', checked: true }).waitFor()
})

test('in a narrow window the buttons of a list go below its title', async ({ openSignedIn }) => {
  const { page } = await openSignedIn('anna@kavro.test')
  await page.setViewportSize({ width: 320, height: 568 })
  await page.goto('/category')
  await page.getByTestId('categories-refresh').waitFor()
  const end = await page
    .getByTestId('categories-add')
    .evaluate((button) => button.getBoundingClientRect().right)
  expect(end).toBeLessThanOrEqual(320)
})
