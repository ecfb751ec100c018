import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { test } from './app'
import { WITHOUT_APP } from './storedData'

// The screens are a file of their own, of which a first visit has no copy yet.

const app = (page: Page) => page.getByTestId('tabs-root').waitFor()

test('a first visit asks again for screens that were lost on their way', async ({ openApp }) => {
  const { page } = await openApp({ path: WITHOUT_APP })
  await page.route('**/registerApp-*.js', (route) => route.abort(), { times: 1 })
  await page.goto('/')
  await app(page)
  // On a weak line, a reload might end on the browser's own error page.
  expect(await page.evaluate(() => performance.getEntriesByType('navigation')[0])).toMatchObject({
    type: 'navigate',
  })
})

test('it loads the new build when the server has replaced its own', async ({ openApp }) => {
  const { page } = await openApp({ path: WITHOUT_APP })
  let isReplaced = false
  await page.route(/\/(index-\w+\.js)?$/, async (route) => {
    if (isReplaced) return route.continue()
    const response = await route.fetch()
    const body = (await response.text()).replaceAll(/registerApp-\w+/g, 'registerApp-old')
    await route.fulfill({ response, body })
  })
  await page.route('**/registerApp-old.js', (route) => {
    isReplaced = true
    // Many servers send a page in place of what they no longer have.
    return route.fulfill({ contentType: 'text/html', body: '<!-- a comment to scripts, too -->' })
  })
  await page.goto('/')
  await app(page)
  expect(isReplaced).toBe(true)
})
