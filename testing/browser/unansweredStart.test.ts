import type { BrowserContext, Page } from 'playwright-core'
import { describe } from 'vitest'
import { shown, test } from './app'
import type { ServiceSite } from './serviceSite'

// Kavro starts while its service can't be reached, as it does at a till without a signal.

const EMAIL = 'ann@kavro.test'

/** Takes the service out of a browser's reach; gives what brings it back. */
async function cutOff(context: BrowserContext, service: ServiceSite): Promise<() => Promise<void>> {
  const address = `${service.url}/**`
  await context.route(address, (route) => route.abort())
  return () => context.unroute(address)
}

async function addAccount(page: Page, name: string): Promise<void> {
  await page.getByTestId('home-setup-account-action').click()
  await page.getByTestId('account-name').fill(name)
  await page.getByTestId('account-save').click()
  await page.getByText(name).first().waitFor()
}

describe.concurrent('without its service', { timeout: 120_000 }, () => {
  test('Kavro opens for whoever is signed in, and sends their expense later', async ({
    openSignedIn,
    service,
    expect,
  }) => {
    const { page, context } = await openSignedIn(EMAIL)
    await page.goto('/')
    await addAccount(page, 'Wallet')
    const comeBack = await cutOff(context, service)
    await page.reload()
    await page.getByText('Wallet').first().waitFor()

    await page.getByTestId('topbar-add-transaction').click()
    await page.getByTestId('tx-amount-done').waitFor()
    await page.keyboard.type('50')
    await page.keyboard.press('Enter')
    await page.getByRole('radio', { name: 'Groceries' }).click()
    await page.getByTestId('tx-save').click()
    await page.getByText('Groceries').first().waitFor()
    const sent = () => service.control.rows({ table: 'transactions' }).length
    expect(sent()).toBe(0)

    await comeBack()
    await expect.poll(sent, { timeout: 30_000 }).toBe(1)
  })

  test('a session that was ended meanwhile is over with the first answer', async ({
    openSignedIn,
    service,
  }) => {
    const { page, context } = await openSignedIn(EMAIL)
    await page.goto('/')
    await addAccount(page, 'Wallet')
    service.control.endSessions({ email: EMAIL })
    const comeBack = await cutOff(context, service)
    await page.reload()
    await page.getByText('Wallet').first().waitFor()
    await comeBack()
    await page.waitForURL('**/login')
    await page.getByText('Data in this browser is kept, sign in again.').waitFor()
    await page.getByText('Wallet').waitFor({ state: 'hidden' })

    // From here on, nobody is signed in.
    await cutOff(context, service)
    await page.reload()
    await page.getByTestId('boot-offline').waitFor()
  })

  test('whoever has signed out finds the sign-in', async ({ openSignedIn, service }) => {
    const { page, context } = await openSignedIn(EMAIL)
    await page.goto('/more')
    const signOut = page.getByRole('button', { name: 'Sign out' })
    await signOut.waitFor()
    await cutOff(context, service)
    await signOut.press('Enter')
    await page.getByTestId('alert-button-1').press('Enter')
    await page.getByTestId('sign-out-incomplete').getByText(/./).waitFor()
    await page.reload()
    await shown(page, 'auth-email').waitFor()
  })

  test('whoever isn’t known waits in peace, and gets in once it is back', async ({
    openSignedIn,
    service,
    expect,
  }) => {
    const { page, context } = await openSignedIn(EMAIL)
    const comeBack = await cutOff(context, service)
    await page.clock.install()
    await page.goto('/')
    const retry = page.getByTestId('boot-offline').getByRole('button')
    await retry.focus()
    const tried = page.waitForEvent('requestfailed')
    await page.evaluate(() => dispatchEvent(new Event('online')))
    await tried
    expect(await retry.evaluate((button) => button.matches(':focus'))).toBe(true)
    await comeBack()
    await page.clock.fastForward(15_000)
    await shown(page, 'tabs-root').waitFor()
  })
})
