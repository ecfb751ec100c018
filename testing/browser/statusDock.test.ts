import type { Page } from 'playwright-core'
import { describe, expect } from 'vitest'
import { asInSafari, isInSight, shown, test } from './app'
import { WITHOUT_APP } from './storedData'
import { filesAreKept, serveTwoBuilds } from './twoBuilds'

// The bars at the bottom of the screen, each brought up by what is really the matter.

const app = (page: Page) => page.getByTestId('tabs-root').waitFor()
const bar = (page: Page, name: string) => page.getByTestId(name).filter({ hasText: /\w/ })

/** Has the browser offer to install the app. */
async function offerInstall(page: Page): Promise<void> {
  await app(page)
  await page.evaluate(() => {
    const event = new Event('beforeinstallprompt')
    window.dispatchEvent(Object.assign(event, { prompt: async () => {} }))
  })
}

describe('without a service', () => {
  test('the app opens without a network, also by a link', async ({ openApp }) => {
    const { page, context } = await openApp()
    await app(page)
    await filesAreKept(page)
    await context.setOffline(true)
    await page.goto('/account/new')
    await page.getByTestId('status-dock').waitFor({ state: 'attached' })
    const fonts = page.evaluate(async () => {
      const faces = await document.fonts.load('16px "Kavro Grotesk"')
      return faces.map(({ status }) => status)
    })
    expect(await fonts).toEqual(['loaded'])
  })

  // The browser fetches and keeps two whole builds on the way.
  test('a newer build waits until the user wants it', { timeout: 120_000 }, async ({ openApp }) => {
    const builds = await serveTwoBuilds()
    const { page } = await openApp({ baseURL: builds.url })
    await app(page)
    await filesAreKept(page)
    builds.release()

    await page.goto('/transaction/new')
    await bar(page, 'stale-build-bar').waitFor()
    expect(await page.locator('[data-build]').count()).toBe(0)

    // An untouched form covers one that is half filled.
    await shown(page, 'numpad-1').click()
    await shown(page, 'bottom-panel-close').click()
    await page.getByTestId('tx-account').click()
    await page.getByTestId('select-create').click()
    await shown(page, 'account-save').waitFor()
    await page.getByTestId('stale-build-bar').click()
    await page.getByTestId('discard-confirm-button-0').click()
    await shown(page, 'overlay-header-close').click()
    await shown(page, 'tx-save').waitFor()

    await page.getByTestId('stale-build-bar').click()
    await page.getByTestId('discard-confirm-button-1').click()
    await page.locator('[data-build=newer]').waitFor()
    await shown(page, 'tx-save').waitFor()
    expect(await bar(page, 'stale-build-bar').count()).toBe(0)
  })

  test('an update that is not all there yet leaves the old build working', async ({ openApp }) => {
    const builds = await serveTwoBuilds()
    const { page } = await openApp({ baseURL: builds.url })
    await app(page)
    await filesAreKept(page)
    builds.release()
    const isReady = () =>
      page.evaluate(async () => {
        const registration = await navigator.serviceWorker.ready
        const newest = (await registration.update()).installing
        await new Promise<void>((resolve) => {
          const look = () => newest?.state !== 'installing' && resolve()
          newest?.addEventListener('statechange', look)
          look()
        })
        return registration.waiting !== null
      })
    for (const file of builds.changed) {
      const arrive = builds.holdBack(file)
      expect(await isReady(), file).toBe(false)
      arrive()
    }
    await page.reload()
    await app(page)

    // The browser looks for it on a reload as well.
    await expect.poll(isReady).toBe(true)

    // Nor does it harm when the server goes back to the old build, and lacks some of that.
    const comeBack = builds.holdBack('/sw.js')
    expect(await isReady()).toBe(true)
    await page.reload()
    await app(page)
    expect(await page.locator('[data-build=newer]').count()).toBe(0)
    comeBack()
    await bar(page, 'stale-build-bar').click()
    await page.locator('[data-build=newer]').waitFor()
    await app(page)
  })

  test('the offer to install is made until it is closed', async ({ openApp }) => {
    const { page } = await openApp()
    await offerInstall(page)
    await bar(page, 'install-banner').waitFor()
    await page.getByTestId('install-banner-dismiss').click()
    await expect.poll(() => bar(page, 'install-banner').count()).toBe(0)
    await page.reload()
    await offerInstall(page)
    expect(await bar(page, 'install-banner').count()).toBe(0)
  })

  test.for([
    ['/more', 'more-categories'],
    ['/transactions', 'tx-search'],
  ] as const)(
    'on %s the Tab key reaches nothing behind a bar',
    async ([path, first], { openApp }) => {
      const { page } = await openApp({ path, device: { expenses: 15 } })
      await offerInstall(page)
      await bar(page, 'install-banner').waitFor()
      await page.getByTestId(first).focus()
      for (let step = 0; step < 12; step++) {
        await page.keyboard.press('Tab')
        const stop = page.locator(':focus')
        expect(await stop.evaluate(isInSight), await stop.innerText()).toBe(true)
      }
    },
  )

  test('an iPhone, which makes no such offer, is told how to install', async ({ openApp }) => {
    const { page, context } = await openApp({ path: WITHOUT_APP })
    await asInSafari(context, 'iPhone')
    await page.goto('/')
    await bar(page, 'ios-install-hint').waitFor()
    await page.getByTestId('ios-install-hint-dismiss').click()
    await expect.poll(() => bar(page, 'ios-install-hint').count()).toBe(0)
  })
})

describe('with a service', () => {
  test('refused changes are announced, explained and taken note of', async ({
    openSignedIn,
    service,
  }) => {
    const { page } = await openSignedIn('anna@kavro.test')
    await page.goto('/quick')
    await page.getByTestId(/^quick-create/).waitFor()
    // What the app itself begins an account with is none of the user's changes.
    const begun = () => service.control.rows({ table: 'budget_periods' }).length
    await expect.poll(begun).toBeGreaterThan(0)
    const rejected = [
      { index: 0, table: 'quick_queries', id: 'check', code: 'validation', message: '' },
    ]
    const body = { applied: 0, skipped: [], rejected }
    service.control.fault({ path: '/crud', status: 200, body, times: 99 })
    for (const told of ['1 change', '2 changes']) {
      await page.getByTestId(/^quick-create/).click()
      await page.getByTestId('quick-amount').fill('5')
      await page.getByTestId('quick-save').click()
      await page.getByTestId('rejections-bar-alert').getByText(told).waitFor()
    }

    await page.getByTestId('rejections-bar').click()
    const cards = page.getByTestId(/^rejection-dismiss-/)
    await expect.poll(() => cards.count()).toBe(2)
    await page.getByText('The app sent the data in a wrong form.').first().waitFor()
    await cards.first().click()
    await expect.poll(() => cards.count()).toBe(1)
    await page.getByTestId('rejections-bar-text').getByText('1 change').waitFor()
  })

  test('the clock, the network and the end of the session are told of', async ({
    openSignedIn,
    service,
  }) => {
    const { page, context } = await openSignedIn('anna@kavro.test')
    service.control.shiftDate({ ms: -2 * 3_600_000 })
    await page.goto('/')
    await page.getByText(/clock is 2 h ahead/).waitFor()
    await context.setOffline(true)
    await page.getByTestId('sync-status-bar').getByText('No connection to the server').waitFor()
    await context.setOffline(false)

    service.control.endSessions({ email: 'anna@kavro.test' })
    await page.goto('/join')
    await page.getByTestId('signed-out-bar').click()
    await page.waitForURL('**/login')
    expect(await bar(page, 'signed-out-bar').count()).toBe(0)
  })

  test('after an outage the bar goes, though the button that was tapped meanwhile has gone', async ({
    openApp,
    service,
  }) => {
    const { page, context } = await openApp({
      baseURL: service.appUrl,
      path: WITHOUT_APP,
      hasTouch: true,
      isMobile: true,
    })
    await service.signIn(context, 'anna@kavro.test')
    await page.goto('/transactions')
    const add = page.getByTestId('topbar-add-transaction-list')
    await add.waitFor()
    await context.setOffline(true)
    await page.getByTestId('sync-status-bar').getByText('No connection to the server').waitFor()
    await add.tap()
    await page.waitForURL('**/transaction/new')
    await context.setOffline(false)
    await expect.poll(() => bar(page, 'sync-status-bar').count()).toBe(0)
  })

  test('a press is heard though a bar comes up under it', async ({ openSignedIn }) => {
    const { page, context } = await openSignedIn('anna@kavro.test')
    await page.goto('/space/join')
    const button = page.getByTestId('space-join-submit')
    await button.hover()
    await expect.poll(() => bar(page, 'sync-status-bar').count()).toBe(0)
    await button.hover()
    await page.mouse.down()
    await context.setOffline(true)
    // Longer than the bar takes.
    await page.waitForTimeout(1000)
    await page.mouse.up()
    await page.getByText(/^Fill in the fields/).waitFor()
    await bar(page, 'sync-status-bar').waitFor()
  })

  test('a service that no longer speaks with this build says so over the gate', async ({
    openSignedIn,
    service,
  }) => {
    const { page } = await openSignedIn('anna@kavro.test')
    const refusal = { status: 426, body: { code: 'client_outdated' } }
    service.control.fault({ path: '/auth/web/refresh', ...refusal })
    await page.goto('/')
    await page.getByTestId('boot-offline').waitFor()
    await page.getByText('This version is out of date. Please update the app.').waitFor()
  })
})
