import type { Page } from 'playwright-core'
import { expect, onTestFinished } from 'vitest'
import { type OpenApp, test } from './app'
import { serveBuild } from './serve'
import { WITHOUT_APP } from './storedData'

// A first visit has no copy of the app's files yet.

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

/** Opens the app from a server that has sent its page, once, in place of a file on its way there. */
async function openHalfway(openApp: OpenApp, file: string) {
  let isAsked = false
  const site = await serveBuild('dist/web', {
    lacks(path) {
      if (isAsked || !path.includes(file)) return false
      isAsked = true
      return true
    },
  })
  onTestFinished(site.close)
  const { page, context } = await openApp({ baseURL: site.url, path: WITHOUT_APP })
  // A page makes no script and no database.
  context.removeAllListeners('weberror')
  await page.goto('/')
  return page
}

test.for(['/index-', '/registerApp-'])(
  'the app starts though the browser has kept a page in place of %s',
  async (file, { openApp }) => {
    await app(await openHalfway(openApp, file))
  },
)

test.for(['/worker.js', '.wasm'])(
  'so does its database, once the user tries again: %s',
  async (file, { openApp }) => {
    const page = await openHalfway(openApp, file)
    await page.getByRole('button', { name: 'Try again' }).click()
    await app(page)
  },
)

test('a file lost on its way costs the copy for offline only until the user comes back', async ({
  openApp,
}) => {
  const { page, context } = await openApp({ path: WITHOUT_APP })
  const lost = context.waitForEvent('requestfailed')
  // Nobody but the service worker asks for it.
  await context.route('**/icons/maskable-512.png', (route) => route.abort(), { times: 1 })
  await page.goto('/')
  await lost
  await page.waitForFunction(async () => !(await navigator.serviceWorker.getRegistration()))
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null)
})
