import type { BrowserContext, Page } from 'playwright-core'
import { describe } from 'vitest'
import { holdAnswers, shown, test } from './app'

const EMAIL = 'ann@kavro.test'
const PASSWORD = 'long enough'

async function signIn(page: Page): Promise<void> {
  await shown(page, 'auth-email').fill(EMAIL)
  await shown(page, 'auth-password').fill(PASSWORD)
  await shown(page, 'auth-password').press('Enter')
}

/** A program on the user's machine, to which an assistant has its answers sent. */
async function listen(context: BrowserContext): Promise<string> {
  const address = 'http://localhost:1/answer'
  await context.route(`${address}**`, (route) => route.fulfill({ body: 'Thanks' }))
  return address
}

describe.concurrent('an account', { timeout: 180_000 }, () => {
  test('is looked after by its owner, though every answer gets lost', async ({
    openApp,
    service,
  }) => {
    const lose = (path: string) => {
      service.control.clearFaults()
      // Chromium itself repeats a call whose connection broke.
      service.control.fault({ path, answer: 'lost', times: 2 })
    }
    const { page, context } = await openApp({ baseURL: service.appUrl, path: '/login' })
    await service.signIn(context, EMAIL)
    await service.answerAsGoogle(context, EMAIL)

    await page.goto('/sessions')
    await page.getByTestId('session-current').waitFor()
    const next = await openApp({ baseURL: service.appUrl })
    await signIn(next.page)
    await shown(next.page, 'tabs-root').waitFor()
    await page.reload()
    await page.getByTestId('sessions-revoke-others').click()
    await page.getByTestId('sessions-password').fill('wrong')
    await page.getByTestId('sessions-password').press('Enter')
    await page.getByText('Wrong password. Nothing was ended.').waitFor()
    lose('/auth/sessions/revoke-others')
    await page.getByTestId('sessions-password').fill(PASSWORD)
    await page.getByTestId('sessions-password').press('Enter')
    await page.getByTestId('sessions-revoke-others').waitFor({ state: 'detached' })
    await page.getByTestId('session-current').waitFor()

    await page.goto('/sign-in-methods')
    lose('/auth/google/connect')
    await page.getByTestId('sign-in-methods-link-password').fill(PASSWORD)
    await page.getByTestId('sign-in-methods-link-google').click()
    await page.getByTestId('sign-in-methods-linked').waitFor()
    lose('/auth/google/unlink')
    await page.getByTestId('sign-in-methods-unlink').click()
    await page.getByTestId('sign-in-methods-password-input').fill(PASSWORD)
    await page.getByTestId('sign-in-methods-confirm-submit').click()
    await page.getByTestId('sign-in-methods-unlinked').waitFor()

    for (const [kind, path] of [
      ['personal', '/account/personal-data'],
      ['account', '/account'],
    ] as const) {
      await page.goto(kind === 'personal' ? '/erase-personal-data' : '/erase-account')
      lose(path)
      await page.getByTestId(`deletion-${kind}-password`).fill(PASSWORD)
      await page.getByTestId(`deletion-${kind}-submit`).click()
      await page.getByTestId(`deletion-${kind}-confirm-button-1`).click()
      await page
        .getByTestId(kind === 'personal' ? 'deletion-personal-done' : 'account-deleted')
        .waitFor()
    }
    await page.getByTestId('account-deleted-ok').click()
    await shown(page, 'auth-email').waitFor()
  })

  test('lets an assistant in after a sign-in, and sends nobody to a script', async ({
    openApp,
    service,
    expect,
  }) => {
    service.control.createAccount({ email: EMAIL, password: PASSWORD })
    const ask = (redirectTo: string) =>
      service.control.askConsent({ clientName: 'Claude', clientHost: 'claude.ai', redirectTo })
    const { page, context } = await openApp({ baseURL: service.appUrl })
    const program = await listen(context)

    const request = ask(program)
    await page.goto(`/oauth/consent#request=${request}`)
    await signIn(page)
    await page.getByText('claude.ai asks for access to Kavro').waitFor()
    const visited = await page.evaluate(() => window.navigation.entries().map(({ url }) => url))
    expect(visited.join()).not.toContain(request)
    await page.getByTestId('oauth-consent-proof-password').fill(PASSWORD)
    await page.getByTestId('oauth-consent-proof-submit').click()
    await page.waitForURL(`${program}?code=*`)

    await page.goto(
      `${service.appUrl}/oauth/consent#request=${ask('javascript://claude.ai/%0Aopen()')}`,
    )
    await page.getByTestId('oauth-consent-deny').click()
    await page.getByTestId('oauth-consent-ended-bad-redirect').waitFor()

    // Whoever has turned away meanwhile isn't sent to the assistant.
    await page.goto(`${service.appUrl}/login`)
    await page.goto(`${service.appUrl}/oauth/consent#request=${ask(program)}`)
    await page.getByTestId('oauth-consent-client').waitFor()
    const sendAnswer = await holdAnswers(context, '**/auth/oauth/consent')
    const answered = page.waitForResponse('**/auth/oauth/consent')
    await page.getByTestId('oauth-consent-deny').click()
    await page.getByRole('button', { name: 'Back' }).click()
    await shown(page, 'nav-more').click()
    sendAnswer()
    await answered
    await shown(page, 'more-connected-ai').click()
    await page.getByText('App claude.ai').waitFor()
  })

  test('can still answer an assistant after other tabs, reloads and the end of its session', async ({
    openApp,
    service,
  }) => {
    const { page: first, context } = await openApp({ baseURL: service.appUrl, path: '/login' })
    await service.signIn(context, EMAIL)
    await first.goto('/')
    await shown(first, 'tabs-root').waitFor()

    const page = await context.newPage()
    const program = await listen(context)
    const asking = { clientName: 'Claude', clientHost: 'claude.ai', redirectTo: program }
    await page.goto(`/oauth/consent#request=${service.control.askConsent(asking)}`)
    await page.getByTestId('boot-other-tab').waitFor()
    await first.close()
    await page.reload()
    await page.getByTestId('oauth-consent-client').waitFor()
    service.control.endSessions({ email: EMAIL })
    service.control.breakStreams()
    await signIn(page)
    await page.getByTestId('oauth-consent-deny').click()
    await page.waitForURL(`${program}?error=*`)

    await page.goto(`${service.appUrl}/oauth/consent`)
    await page.getByTestId('oauth-consent-none').waitFor()
  })

  test('is told what it has allowed, though the answer got lost', async ({ openApp, service }) => {
    const { page, context } = await openApp({ baseURL: service.appUrl, path: '/login' })
    await service.signIn(context, EMAIL)
    const asking = {
      clientName: 'Claude',
      clientHost: 'claude.ai',
      redirectTo: 'https://claude.ai',
    }
    await page.goto(`/oauth/consent#request=${service.control.askConsent(asking)}`)
    await page.reload()
    await page.getByTestId('oauth-consent-proof-password').fill(PASSWORD)
    service.control.fault({ path: '/auth/oauth/consent', answer: 'lost', times: 2 })
    await page.getByTestId('oauth-consent-proof-submit').click()
    await page.getByTestId('oauth-consent-ended-answer-lost').waitFor()

    await page.goto('/connected-ai')
    await page.getByText('App claude.ai').waitFor()
    await page.getByTestId('connected-ai-create-key').click()
    await page.getByTestId('connected-ai-key-name').fill('Desk')
    await page.getByTestId('connected-ai-key-proof-password').fill(PASSWORD)
    service.control.fault({ path: '/auth/mcp/keys', status: 500 })
    await page.getByTestId('connected-ai-key-proof-submit').click()
    await page.getByText('The key was not created.').waitFor()
    service.control.fault({ path: '/auth/mcp/keys', answer: 'lost', times: 2 })
    await page.getByTestId('connected-ai-key-proof-submit').click()
    await page.getByText('The key was created, but it got lost').waitFor()
  })

  test('gives a key the rights chosen when Google has answered, not when it was asked', async ({
    openApp,
    service,
  }) => {
    const { page, context } = await openApp({ baseURL: service.appUrl, path: '/register' })
    await service.answerAsGoogle(context, 'ann@gmail.com')
    await page.getByTestId('google-signin-button').click()
    await shown(page, 'tabs-root').waitFor()

    await page.goto('/connected-ai')
    await page.getByTestId('connected-ai-create-key').click()
    await page.getByTestId('connected-ai-key-name').fill('Desk')
    const allowWriting = page.getByTestId('connected-ai-key-write')
    await allowWriting.click()
    await context.route('https://accounts.google.com/**', async (route) => {
      await allowWriting.click()
      await route.fallback()
    })
    await page.getByTestId('connected-ai-key-proof-google-button').click()
    await page.getByTestId('connected-ai-key-done').click()
    await page.getByText('Read only').waitFor()
  })
})
