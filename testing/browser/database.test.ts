import { expect } from 'vitest'
import { test } from './app'

test('what was entered is there after a reload', async ({ openApp }) => {
  const { page } = await openApp({ path: '/budget' })
  await page.getByTestId('period-limit-edit').click()
  await page.getByTestId('period-limit').fill('1234.50')
  await page.getByTestId('period-limit-save').click()
  const limit = () => page.getByTestId('period-limit-value').textContent()
  expect(await limit()).toContain('1,234.50')
  await page.reload()
  expect(await limit()).toContain('1,234.50')
})
