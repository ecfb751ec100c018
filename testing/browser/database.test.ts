import { expect } from 'vitest'
import { test } from './app'

test('a row written in the browser is there after a reload', async ({ openApp }) => {
  const { page } = await openApp()
  // The first start writes an owner with an id of its own making.
  const owner = () => page.getByTestId('owner').filter({ hasText: /./ }).textContent()
  const first = await owner()
  expect(first).toMatch(/^[0-9a-f-]{36}$/)
  await page.reload()
  expect(await owner()).toBe(first)
})
