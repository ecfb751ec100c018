import type { Page } from 'playwright-core'
import { describe } from 'vitest'
import { shown, test } from './app'

// The road of a link to a shared budget, for somebody who has yet to sign in.

const EMAIL = 'ann@kavro.test'
const PASSWORD = 'long enough'
const LINK = '/join#code=AB12-CD34'

async function signIn(page: Page): Promise<void> {
  await shown(page, 'auth-email').fill(EMAIL)
  await shown(page, 'auth-password').fill(PASSWORD)
  await shown(page, 'auth-password').press('Enter')
}

/** Every address in the history of a tab. */
const visited = (page: Page) =>
  page.evaluate(() =>
    window.navigation
      .entries()
      .map(({ url }) => url)
      .join(),
  )

describe.concurrent('an invitation', { timeout: 120_000 }, () => {
  test('can be carried to another browser until its form shows, and leaves no code behind', async ({
    openApp,
    service,
    expect,
  }) => {
    service.control.createAccount({ email: EMAIL, password: PASSWORD })
    const expectForm = async (page: Page) => {
      await expect.poll(() => shown(page, 'space-join-code').inputValue()).toBe('AB12-CD34')
      await expect.poll(() => visited(page)).not.toContain('CD34')
    }
    const inMessenger = await openApp({ baseURL: service.appUrl, path: LINK })
    await shown(inMessenger.page, 'join-link-register').click()
    await shown(inMessenger.page, 'register-back').click()
    await shown(inMessenger.page, 'switch-to-register').waitFor()

    const { page, context } = await openApp({
      baseURL: service.appUrl,
      path: inMessenger.page.url(),
    })
    await signIn(page)
    await expectForm(page)
    // Phones drop a page that was out of sight for long.
    await page.reload()
    await expectForm(page)

    // That browser knows its user now.
    const next = await context.newPage()
    await page.close()
    await next.goto(inMessenger.page.url())
    await expectForm(next)
  })

  test('leaves no code behind either when its user signs in elsewhere while it stands there', async ({
    openApp,
    service,
    expect,
  }) => {
    const { page, context } = await openApp({ baseURL: service.appUrl, path: LINK })
    await shown(page, 'join-link-login').waitFor()
    await service.signIn(context, EMAIL)
    await page.reload()
    await shown(page, 'space-join-code').waitFor()
    await expect.poll(() => visited(page)).not.toContain('CD34')
  })

  test('isn’t called invalid on the way to its form, not for a moment', async ({
    openSignedIn,
    expect,
  }) => {
    const { page } = await openSignedIn(EMAIL)
    await page.addInitScript(() => {
      const look = () => {
        const told = document.querySelector('[data-testid=join-link-invalid]')
        if (told) document.documentElement.dataset.toldInvalid = 'yes'
      }
      new MutationObserver(look).observe(document, { childList: true, subtree: true })
    })
    const toldInvalid = () => page.evaluate(() => document.documentElement.dataset.toldInvalid)
    await page.goto(LINK)
    await shown(page, 'space-join-code').waitFor()
    expect(await toldInvalid()).toBe(undefined)

    await page.goto('/join#code=AB12')
    await shown(page, 'join-link-invalid').waitFor()
    expect(await toldInvalid()).toBe('yes')
  })

  test('is forgotten when it is turned down; a damaged one leads past the sign-in to the form for the code', async ({
    openApp,
    service,
    expect,
  }) => {
    service.control.createAccount({ email: EMAIL, password: PASSWORD })
    const { page } = await openApp({ baseURL: service.appUrl, path: LINK })
    await shown(page, 'join-link-header-back').click()
    await shown(page, 'auth-email').waitFor()
    await expect.poll(() => visited(page)).not.toContain('CD34')

    await page.goto('/join#code=AB12')
    await shown(page, 'join-link-manual').click()
    await signIn(page)
    await expect.poll(() => shown(page, 'space-join-code').inputValue()).toBe('')
  })

  test('is still there after a sign-in that the end of the session has asked for', async ({
    openSignedIn,
    service,
    expect,
  }) => {
    const { page } = await openSignedIn(EMAIL)
    await page.goto('/')
    await shown(page, 'tabs-root').waitFor()
    service.control.endSessions({ email: EMAIL })
    await page.goto(LINK)
    await shown(page, 'signed-out-bar').click()
    await signIn(page)
    await expect.poll(() => shown(page, 'space-join-code').inputValue()).toBe('AB12-CD34')
  })

  test('gives way to a second one that is opened in its place', async ({
    openApp,
    service,
    expect,
  }) => {
    const { page } = await openApp({ baseURL: service.appUrl, path: LINK })
    await shown(page, 'join-link-login').waitFor()
    await page.goto('/join#code=ZZ12-CD34')
    await shown(page, 'join-link-login').click()
    await expect.poll(() => page.url()).toContain('/login#code=ZZ12-CD34')
  })
})
