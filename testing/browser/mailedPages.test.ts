import type { Page } from 'playwright-core'
import { describe, expect } from 'vitest'
import { test } from './app'
import type { ServiceSite } from './serviceSite'

// The pages that mailed links open, without the app and without a session.

const EMAIL = 'anna@kavro.test'

async function post(service: ServiceSite, path: string, body: object, token = '') {
  const headers = { Authorization: `Bearer ${token}` }
  const answer = await fetch(service.url + path, {
    method: 'POST',
    headers,
    body: JSON.stringify(body),
  })
  if (!answer.ok) throw new Error(`${path}: ${answer.status} ${await answer.text()}`)
  return answer.status === 204 ? null : answer.json()
}

const mailedLink = (service: ServiceSite) =>
  service.control.mails({ email: EMAIL }).at(-1)?.link ?? ''

/** The secret of the link must not outlive the moment in which the page reads it. */
const expectNoSecret = (page: Page, path: string) =>
  expect(page.url().endsWith(path), page.url()).toBe(true)

describe.concurrent('a mailed link', () => {
  test('sets a new password, once', async ({ openApp, service }) => {
    service.control.createAccount({ email: EMAIL, password: 'forgotten' })
    await post(service, '/auth/password-reset/request', { email: EMAIL })
    const link = mailedLink(service)
    expect(link).toContain('#')

    const { page, context } = await openApp({ baseURL: service.appUrl, path: link })
    await page.getByTestId('reset-password').waitFor()
    expectNoSecret(page, '/reset-password')
    // Phones reload a page that was out of sight for long.
    await page.reload()
    await page.getByTestId('reset-password').fill('short')
    await page.getByTestId('reset-submit').click()
    await page.getByTestId('reset-password-error').waitFor()

    await page.getByTestId('reset-password').fill('new and long')
    service.control.fault({ path: '/auth/password-reset/confirm', status: 429 })
    await page.getByTestId('reset-submit').click()
    await page.getByText('Too many attempts. Try again in a minute.').waitFor()
    await page.getByTestId('reset-submit').click()
    await page.getByTestId('reset-done').waitFor()
    await post(service, '/auth/login', { email: EMAIL, password: 'new and long' })

    await post(service, '/auth/password-reset/request', { email: EMAIL })
    await page.goto(mailedLink(service))
    await page.getByTestId('reset-password').waitFor()

    const second = await context.newPage()
    await second.goto(link)
    await second.getByTestId('reset-password').fill('another one')
    await second.getByTestId('reset-submit').click()
    await second.getByTestId('reset-link-invalid').waitFor()
    await second.getByTestId('reset-request-new').click()
    await second.waitForURL('**/forgot-password')
  })

  test('ends a report, also at the second try', async ({ openApp, service }) => {
    service.control.createAccount({ email: EMAIL, password: 'long enough' })
    const login = await post(service, '/auth/login', { email: EMAIL, password: 'long enough' })
    const report = {
      period: 'week',
      channel: 'email',
      spaceId: null,
      detailed: false,
      timeZone: null,
    }
    await post(service, '/reports/subscriptions', report, login.tokens.accessToken)

    const path = mailedLink(service)
    const { page } = await openApp({ baseURL: service.appUrl, path })
    service.control.fault({ path: '/reports/unsubscribe', status: 500 })
    await page.getByTestId('report-unsubscribe-submit').click()
    await page.getByTestId('report-unsubscribe-error').waitFor()
    expectNoSecret(page, '/report-unsubscribe')
    await page.reload()
    await page.getByTestId('report-unsubscribe-submit').click()
    await page.getByTestId('report-unsubscribe-done').waitFor()
  })
})
