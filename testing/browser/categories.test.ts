import { test } from './app'

test('a category is made with an icon, and changed', async ({ openApp }) => {
  const { page } = await openApp({ path: '/category', locale: 'ru-RU' })
  await page.getByTestId('categories-add').click()
  await page.getByTestId('category-name').fill('Пицца')
  await page.getByTestId('category-icon-row').click()
  await page.getByRole('button', { name: 'Фастфуд' }).click()
  await page.getByTestId('category-save').click()

  await page.getByRole('button', { name: 'Пицца' }).click()
  await page.getByRole('button', { name: 'Значок: Фастфуд' }).waitFor()
  await page.getByRole('radio', { name: 'Доход' }).click()
  await page.getByTestId('category-save').click()
  await page.getByRole('button', { name: 'Пицца' }).click()
  await page.getByRole('radio', { name: 'Доход', checked: true }).waitFor()
})
