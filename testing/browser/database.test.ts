import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { test } from './app'

const figures = (page: Page) =>
  page.getByTestId('first-figures').filter({ hasText: /./ }).textContent()

test('a row written in the browser is there after a reload', async ({ openApp }) => {
  const { page } = await openApp()
  const first = await figures(page)
  expect(first).toMatch(/^1 [A-Z]{3} [0-9a-f-]{36}$/)
  await page.reload()
  expect(await figures(page)).toBe(first)
})
