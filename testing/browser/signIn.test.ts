import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe } from 'vitest'
import { importWithApp } from '../appModule'
import { asInSafari, holdAnswers, shown, test } from './app'
import type { ServiceSite } from './serviceSite'
import { storeDatabase, WITHOUT_APP } from './storedData'

const EMAIL = 'ann@kavro.test'
const PASSWORD = 'long enough'
const folder = mkdtempSync(join(tmpdir(), 'kavro-sign-in-'))
/** The device of someone who has used Kavro alone for a month. */
const month = join(folder, 'month.db')

beforeAll(async () => {
  const { writeDeviceFile } = await importWithApp<typeof import('../data/deviceFile')>(
    './testing/data/deviceFile.ts',
  )
  const spent = { expenses: 30, totalLimit: 100_000, currency: 'EUR' }
  await writeDeviceFile(month, { ...spent, unsent: true })
})
afterAll(() => rmSync(folder, { recursive: true }))

async function signIn(page: Page, email = EMAIL, password = PASSWORD): Promise<void> {
  await shown(page, 'auth-email').fill(email)
  await shown(page, 'auth-password').fill(password)
  await shown(page, 'auth-password').press('Enter')
}

async function confirm(page: Page, service: ServiceSite): Promise<void> {
  await page.getByText(`We sent a code to ${EMAIL}`).waitFor()
  const mail = service.control.mails({ email: EMAIL }).at(-1)
  await page.getByTestId('verify-code').fill(mail?.code ?? '')
  await page.getByTestId('verify-submit').click()
  await shown(page, 'tabs-root').waitFor()
}

/** Ends an installed app, and opens it once more: it always starts at the same address. */
async function startAnew(page: Page): Promise<Page> {
  await page.close()
  const next = await page.context().newPage()
  await next.goto('/')
  return next
}

const expectLimit = async (page: Page, limit: string) => {
  await page.goto('/budget')
  await page.getByTestId('period-limit-value').getByText(limit).waitFor()
}

describe.concurrent('on a phone', { timeout: 120_000 }, () => {
  test('a month of records goes into a new account and onto the next device', async ({
    openApp,
    service,
    expect,
  }) => {
    service.transport = 'device'
    const { page } = await openApp({ baseURL: service.appUrl, path: WITHOUT_APP })
    await storeDatabase(page, month)
    await page.goto('/register')
    await page.getByText('Currency as on this device: EUR').waitFor()
    await signIn(page, ` ${EMAIL.toUpperCase()} `)
    await page.getByTestId('verify-code').fill('000000')
    await page.getByTestId('verify-submit').click()
    await page.getByText('The code is wrong or expired').waitFor()
    // The account is created, but this page doesn't hear of it.
    service.control.fault({ path: '/auth/register/confirm', answer: 'lost' })
    await confirm(page, service)
    const sent = () => service.control.rows({ table: 'transactions' }).length
    await expect.poll(sent, { timeout: 15_000 }).toBe(30)

    const next = await openApp({ baseURL: service.appUrl, path: '/login' })
    await signIn(next.page, EMAIL, 'something else')
    await next.page.getByText('Wrong email or password').waitFor()
    // It is corrected where it was typed, without a way back into the field.
    await next.page.keyboard.press('ControlOrMeta+A')
    await next.page.keyboard.type(PASSWORD)
    await next.page.keyboard.press('Enter')
    await shown(next.page, 'tabs-root').waitFor()
    await expectLimit(next.page, '1,000.00')
  })

  test('a late answer of Google’s leaves a form alone that was opened meanwhile', async ({
    openApp,
    service,
  }) => {
    service.transport = 'device'
    const { page, context } = await openApp({ baseURL: service.appUrl, path: '/more' })
    await service.answerAsGoogle(context, EMAIL)
    await page.getByRole('button', { name: 'Sign in' }).click()
    const sendAnswer = await holdAnswers(context, '**/auth/google')
    const asked = page.waitForRequest('**/auth/google')
    await shown(page, 'google-signin-button').click()
    await asked
    await page.goBack()
    await shown(page, 'more-categories').click()
    await shown(page, 'categories-add').click()
    const name = page.getByRole('textbox').filter({ visible: true }).first()
    await name.waitFor()
    const answered = page.waitForResponse('**/auth/google')
    sendAnswer()
    await answered
    await name.fill('Trips')
    await name.press('Enter')
    await page.getByText('Trips').waitFor()
  })

  test.for(['page', 'installed app'] as const)(
    'a registration that its user has left begins anew in the %s: the address may have been wrong',
    async (opened, { openApp, service, expect }) => {
      service.transport = 'device'
      const { page, context } = await openApp({ baseURL: service.appUrl, path: WITHOUT_APP })
      if (opened === 'installed app') await asInSafari(context, 'Home Screen')
      await page.goto('/more')
      const register = page.getByRole('button', { name: 'Create account' })
      await register.click()
      await signIn(page, 'ann@kavro.tset')
      await page.getByTestId('verify-code').waitFor()
      await page.goBack()
      await register.click()
      await expect.poll(() => shown(page, 'auth-email').inputValue()).toBe('')
      await page.goBack()
      await register.waitFor()
      if (opened === 'installed app') await shown(await startAnew(page), 'tabs-root').waitFor()
    },
  )

  test('data that can’t join an account stays, also when the app is closed at the question', async ({
    openApp,
    service,
    expect,
  }) => {
    service.transport = 'device'
    service.control.createAccount({ email: EMAIL, password: PASSWORD, mainCurrency: 'RSD' })
    const first = await openApp({ baseURL: service.appUrl, path: '/login' })
    await signIn(first.page)
    await shown(first.page, 'tabs-root').waitFor()
    await first.page.goto('/quick')
    await first.page.getByTestId('quick-create-empty').click()
    await first.page.getByTestId('quick-amount').fill('500')
    await first.page.getByTestId('quick-save').click()
    const sent = () => service.control.rows({ table: 'quick_queries' }).length
    await expect.poll(sent, { timeout: 15_000 }).toBe(1)

    const { page } = await openApp({ baseURL: service.appUrl, path: WITHOUT_APP })
    await storeDatabase(page, month)
    await page.goto('/login')
    await signIn(page)
    await page.getByText('The account uses RSD, this device uses EUR.').waitFor()
    // Until that is answered, nothing is to be sent.
    expect(await page.getByText(/not sent: \d/).isVisible()).toBe(false)
    await expectLimit(page, '1,000.00')

    await page.goto('/login')
    await signIn(page)
    await page.getByRole('button', { name: 'Leave as is and sign out' }).click()
    await expect.poll(() => page.getByTestId('auth-email').inputValue()).toBe('')
    await expectLimit(page, '1,000.00')
    expect(service.control.rows({ table: 'transactions' })).toEqual([])
  })
})

describe.concurrent('in a browser', { timeout: 120_000 }, () => {
  test('what one user hasn’t sent yet outlasts the sign-in of another', async ({
    openApp,
    service,
    expect,
  }) => {
    const { page } = await openApp({ baseURL: service.appUrl })
    await page.getByTestId('switch-to-register').click()
    await signIn(page)
    service.control.fault({ path: '/crud', status: 503, times: 1000 })
    await confirm(page, service)
    await page.goto('/quick')
    await page.getByTestId('quick-create-empty').click()
    await page.getByTestId('quick-label').fill('Not sent')
    await page.getByTestId('quick-amount').fill('5')
    await page.getByTestId('quick-save').click()
    await page.getByText('Not sent').waitFor()

    service.control.endSessions({ email: EMAIL })
    await page.goto('/')
    await page.getByText('Data in this browser is kept, sign in again.').waitFor()
    service.control.createAccount({ email: 'ben@kavro.test', password: PASSWORD })
    await signIn(page, 'ben@kavro.test')
    await page.getByTestId('foreign-queue-button-0').click()
    await expect.poll(() => page.getByTestId('auth-email').inputValue()).toBe('')

    service.control.clearFaults()
    await signIn(page)
    await shown(page, 'tabs-root').waitFor()
    await page.goto('/quick')
    await page.getByText('Not sent').waitFor()
  })

  test('the sign-in leads on whoever has signed in since, and lets anybody else erase the data', async ({
    openApp,
    service,
  }) => {
    const { page, context } = await openApp({ baseURL: service.appUrl, path: '/login' })
    await service.signIn(context, EMAIL)
    await page.reload()
    await shown(page, 'tabs-root').waitFor()
    service.control.endSessions({ email: EMAIL })
    await page.goto('/login')
    await page.getByTestId('erase-browser-data').waitFor()
  })

  test('a sign-out says that it still erases while an upload holds it up', async ({
    openApp,
    service,
    expect,
  }) => {
    service.control.createAccount({ email: EMAIL, password: PASSWORD })
    const { page } = await openApp({ baseURL: service.appUrl })
    await signIn(page)
    await shown(page, 'tabs-root').waitFor()
    service.control.fault({ path: '/crud', answer: 'silent', times: 100 })
    await page.goto('/quick')
    await page.getByTestId('quick-create-empty').click()
    await page.getByTestId('quick-amount').fill('5')
    await page.getByTestId('quick-save').click()
    await page.getByTestId(/^quick-card-/).waitFor()
    await page.goto('/more')
    const signOut = page.getByRole('button', { name: 'Sign out' })
    await signOut.press('Enter')
    await page.getByTestId('alert-button-0').press('Enter')
    await expect.poll(() => signOut.evaluate((button) => button.matches(':focus'))).toBe(true)
    await signOut.press('Enter')
    await page.getByRole('button', { name: 'Sign out and lose them' }).click()
    await page.getByTestId('boot-erasing').waitFor()
    await page.reload()
    await shown(page, 'auth-email').waitFor()
  })

  test.for(['page', 'installed app'] as const)(
    'a registration goes on after the %s was ended while its user looked for the code',
    async (ended, { openApp, service, expect }) => {
      const { page, context } = await openApp({ baseURL: service.appUrl, path: WITHOUT_APP })
      if (ended === 'installed app') await asInSafari(context, 'Home Screen')
      await page.goto('/register')
      await signIn(page)
      await page.getByTestId('verify-code').waitFor()
      const kept = (on: Page) => on.evaluate(() => JSON.stringify([sessionStorage, localStorage]))
      expect(await kept(page)).not.toContain(PASSWORD)
      const next = ended === 'page' ? page : await startAnew(page)
      if (ended === 'page') await page.reload()
      await confirm(next, service)
      expect(await kept(next)).not.toContain('awaited-code')
    },
  )

  test('a code that is given up while it is checked is no longer spoken of', async ({
    openApp,
    service,
    expect,
  }) => {
    const { page, context } = await openApp({ baseURL: service.appUrl, path: '/register' })
    await signIn(page)
    const sendAnswer = await holdAnswers(context, '**/register/confirm')
    await page.getByTestId('verify-code').fill('000000')
    await page.getByTestId('verify-code').press('Enter')
    await page.getByTestId('verify-change-email').click()
    sendAnswer()
    // The form is free again.
    await page.getByText(/^Create account in/).waitFor()
    expect(await page.getByTestId('auth-error').count()).toBe(0)
  })

  test('a forgotten password is replaced by the mailed link', async ({ openApp, service }) => {
    service.control.createAccount({ email: EMAIL, password: 'forgotten' })
    const { page } = await openApp({ baseURL: service.appUrl })
    await page.getByTestId('open-forgot').click()
    await page.getByTestId('forgot-email').fill('nobody')
    await page.getByTestId('forgot-submit').click()
    await page.getByText('Check the entered values').waitFor()
    await page.getByTestId('forgot-email').fill(EMAIL)
    await page.getByTestId('forgot-submit').click()
    await page.getByTestId('forgot-sent').waitFor()
    await page.goto(service.control.mails({ email: EMAIL }).at(-1)?.link ?? '')
    await page.getByTestId('reset-password').fill(PASSWORD)
    await page.getByTestId('reset-submit').click()
    await page.getByTestId('reset-to-login').click()
    await signIn(page)
    await shown(page, 'tabs-root').waitFor()
  })

  test('Google opens a new account, or joins one that its password proves', async ({
    openApp,
    service,
  }) => {
    const { page, context } = await openApp({ baseURL: service.appUrl })
    await service.answerAsGoogle(context, EMAIL)
    await page.getByTestId('google-signin-button').click()
    await page.getByTestId('google-signup-submit').click()
    await confirm(page, service)

    const bea = 'bea@kavro.test'
    service.control.createAccount({ email: bea, password: PASSWORD })
    const next = await openApp({ baseURL: service.appUrl })
    await service.answerAsGoogle(next.context, bea)
    for (const password of ['wrong', PASSWORD]) {
      await next.page.getByTestId('google-signin-button').click()
      await next.page.getByTestId('google-link-password').fill(password)
      await next.page.getByTestId('google-link-submit').click()
      if (password === 'wrong') await next.page.getByTestId('google-link-retry').click()
    }
    await shown(next.page, 'tabs-root').waitFor()
  })
})
