import type { BrowserContext, Page } from 'playwright-core'
import { expect } from 'vitest'
import { holdAnswers, holdDatabase, letTabsHide, outOfSight, test } from './app'
import { filesAreKept, serveTwoBuilds } from './twoBuilds'

// Only one tab works on the data, and the others stand in line.

const works = (page: Page) => page.getByTestId('tabs-root').waitFor()
const waits = (page: Page) => page.getByTestId('boot-other-tab').waitFor()

async function openSecond(context: BrowserContext, path = '/'): Promise<Page> {
  const second = await context.newPage()
  await second.goto(path)
  return second
}

test('a tab that waits starts by itself when the other has closed', async ({ openApp }) => {
  const { page, context } = await openApp()
  await works(page)
  const second = await openSecond(context, '/transactions')
  await waits(second)
  await page.close()
  await works(second)
  expect(new URL(second.url()).pathname).toBe('/transactions')
})

test('a tab that nobody sees gives way, until somebody looks at it again', async ({ openApp }) => {
  const { page, context } = await openApp({ path: 'about:blank' })
  await letTabsHide(context)
  await page.goto('/budget')
  await works(page)
  await outOfSight(page)
  const second = await openSecond(context)
  await works(second)
  await waits(page)

  await outOfSight(second)
  await outOfSight(page, false)
  await works(page)
  await waits(second)
})

test('a tab that waited and was put to sleep keeps the data from no other', async ({ openApp }) => {
  const { page, context } = await openApp({ path: 'about:blank' })
  await letTabsHide(context)
  await page.goto('/')
  await works(page)
  const asleep = await openSecond(context)
  await waits(asleep)
  await outOfSight(asleep)
  const inLine = () =>
    page.evaluate(async () => {
      const { pending = [] } = await navigator.locks.query()
      return pending.filter(({ name }) => name === 'kavro-tab').length
    })
  await expect.poll(inLine).toBe(0)
  const session = await context.newCDPSession(asleep)
  await session.send('Page.setWebLifecycleState', { state: 'frozen' })
  await page.close()
  await works(await openSecond(context))
})

// The browser fetches and keeps two whole builds on the way.
test('a tab that waited through an update starts with the newer build', {
  timeout: 120_000,
}, async ({ openApp }) => {
  const builds = await serveTwoBuilds()
  const { page, context } = await openApp({ baseURL: builds.url, path: 'about:blank' })
  await letTabsHide(context)
  await page.goto('/')
  await works(page)
  await filesAreKept(page)
  const second = await openSecond(context)
  await waits(second)
  await outOfSight(second)
  builds.release()
  await page.reload()
  await page.getByTestId('stale-build-bar').filter({ hasText: /\w/ }).click()
  await page.locator('[data-build=newer]').waitFor()
  await works(page)
  await page.close()
  await outOfSight(second, false)
  await works(second)
  expect(await second.locator('[data-build=newer]').count()).toBe(1)
})

test('a tab with unsaved input stays as it is, even if nobody sees it', async ({ openApp }) => {
  const { page, context } = await openApp({ path: 'about:blank' })
  await letTabsHide(context)
  await page.goto('/category/new')
  const field = page.getByRole('textbox').filter({ visible: true }).first()
  await field.fill('Trips')
  await outOfSight(page)
  const second = await openSecond(context)
  await waits(second)
  expect(await field.inputValue()).toBe('Trips')
  await field.fill('')
  await works(second)
})

test('what is being saved is finished before a tab gives way', async ({ openApp }) => {
  const { page, context } = await openApp({ path: 'about:blank' })
  await letTabsHide(context)
  await page.goto('/budget')
  await page.getByTestId('period-limit-edit').click()
  await page.getByTestId('period-limit').fill('1234.50')
  const release = await holdDatabase(page)
  await page.getByTestId('period-limit-save').click()
  await outOfSight(page)
  const second = await openSecond(context, '/budget')
  await waits(second)
  await release()
  await second.getByTestId('period-limit-value').getByText('1,234.50').waitFor()
})

test('a tab gives way without an answer from the service, and the next one asks again', async ({
  openSignedIn,
  service,
}) => {
  const { page, context } = await openSignedIn('ann@kavro.test')
  await letTabsHide(context)
  await page.goto('/quick')
  await works(page)
  const second = await openSecond(context)
  await waits(second)
  const release = await holdAnswers(context, '**/crud')
  await page.getByTestId(/^quick-create/).click()
  await page.getByTestId('quick-amount').fill('5')
  const upload = page.waitForRequest('**/crud')
  await page.getByTestId('quick-save').click()
  await upload

  // Sooner than any call is given up.
  const leaving = page.waitForRequest((request) => request.isNavigationRequest(), {
    timeout: 10_000,
  })
  await outOfSight(page)
  await leaving
  await works(second)
  release()
  const sent = () => service.control.rows({ table: 'quick_queries' }).length
  await expect.poll(sent).toBe(1)
})

test('a sign-out takes along what its user was invited to in another tab', async ({
  openSignedIn,
}) => {
  const { page, context } = await openSignedIn('ann@kavro.test')
  await letTabsHide(context)
  await page.goto('/join#code=AB12-CD34')
  await page.getByTestId('space-join-code').waitFor()
  await outOfSight(page)
  const second = await openSecond(context, '/more')
  await waits(page)
  await second.getByRole('button', { name: 'Sign out' }).press('Enter')
  await second.getByTestId('alert-button-1').press('Enter')
  await second.getByTestId('auth-email').waitFor()
  expect(await page.evaluate(() => JSON.stringify(sessionStorage))).not.toContain('CD34')
})
