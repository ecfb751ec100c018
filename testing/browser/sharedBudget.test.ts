import type { Route } from 'playwright-core'
import { expect } from 'vitest'
import { holdAnswers, shown, test } from './app'

test('two people share a budget: by a link, an account and an agreement on what each puts in', {
  timeout: 300_000,
}, async ({ openApp, service }) => {
  type Table = 'transactions' | 'space_members' | 'recurring_transactions'
  const stored = (table: Table, row: object) =>
    expect
      .poll(() => service.control.rows({ table }), { timeout: 15_000 })
      .toContainEqual(expect.objectContaining(row))

  const owner = await openApp({ baseURL: service.appUrl, path: 'about:blank' })
  await owner.context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await service.signIn(owner.context, 'ann@kavro.test')
  const ann = owner.page
  await ann.goto('/space')
  await shown(ann, 'space-open-create').click()
  await shown(ann, 'space-name').fill('Home')
  await shown(ann, 'space-display-name').fill('Ann')
  await ann.getByText('Currency: EUR').waitFor()
  await shown(ann, 'space-create-submit').click()
  await shown(ann, 'agreement-amount').fill('0')
  await shown(ann, 'agreement-save').click()
  await ann.getByText('Owner · no contribution').waitFor()

  // An invitation that takes long holds up no other change.
  const sendInvitation = await holdAnswers(owner.context, '**/invites')
  await shown(ann, 'space-invite').click()
  const name = shown(ann, 'space-rename')
  await name.press('End')
  await name.pressSequentially(' sweet home')
  await shown(ann, 'space-rename-save').click()
  await shown(ann, 'space-rename-save').waitFor({ state: 'detached' })
  await expect.poll(() => name.inputValue()).toBe('Home sweet home')

  // It waits until she is back from where she has gone meanwhile.
  await shown(ann, 'space-contribute').click()
  await shown(ann, 'contribution-from').waitFor()
  const invited = ann.waitForResponse('**/invites')
  sendInvitation()
  await invited
  await shown(ann, 'overlay-header-close').click()
  await shown(ann, 'space-invite-share').click()
  await shown(ann, 'space-invite-copied').waitFor()
  const invitation = await ann.evaluate(() => navigator.clipboard.readText())
  const link = /\S+#code=\S+/.exec(invitation)?.[0] ?? ''
  expect(link).toContain(service.appUrl)

  // The browser loads a new page once Bob has an account; the code is still there.
  const { page: bob } = await openApp({ baseURL: service.appUrl, path: link })
  await shown(bob, 'join-link-register').click()
  await shown(bob, 'auth-email').fill('bob@kavro.test')
  await shown(bob, 'auth-password').fill('long enough')
  await shown(bob, 'currency-EUR').click()
  await shown(bob, 'auth-submit').click()
  await shown(bob, 'verify-code').waitFor()
  const mail = service.control.mails({ email: 'bob@kavro.test' }).at(-1)
  await shown(bob, 'verify-code').fill(mail?.code ?? '')
  await shown(bob, 'verify-submit').click()
  await shown(bob, 'space-display-name').fill('Bob')
  await shown(bob, 'space-join-submit').click()

  // What is typed waits while Bob makes the account to pay from, and the shared budget stays open.
  await shown(bob, 'agreement-amount').waitFor()
  await bob.goto('/')
  await shown(bob, 'agreement-amount').fill('100')
  await shown(bob, 'agreement-save').click()
  await bob.getByText('Select an account').waitFor()
  await shown(bob, 'agreement-select-create').click()
  await shown(bob, 'account-name').fill('Card')
  await shown(bob, 'account-save').click()
  await shown(bob, 'agreement-from').getByRole('radio').waitFor()
  await expect.poll(() => bob.getByText('Select an account').count()).toBe(0)
  await bob.setViewportSize({ width: 1100, height: 800 })
  await shown(bob, 'home-wide-parts').waitFor()
  await bob.setViewportSize({ width: 390, height: 844 })
  await expect.poll(() => shown(bob, 'agreement-amount').inputValue()).toBe('100')

  // He closes the question while it saves, and never hears what the service has made of it.
  const sheetClosed = () => shown(bob, 'agreement-sheet').waitFor({ state: 'detached' })
  const loseAnswer = async (route: Route) => {
    await route.fetch()
    await sheetClosed()
    await route.abort()
  }
  await bob.route('**/contribution', loseAnswer, { times: 1 })
  await shown(bob, 'agreement-save').click()
  await stored('space_members', { display_name: 'Bob', contribution_amount: 10_000 })
  await bob.keyboard.press('Escape')
  await sheetClosed()
  await shown(bob, 'agreement-post-this-month').click()
  await shown(bob, 'agreement-save').click()
  await stored('transactions', { type: 'income', amount: 10_000, agreement_origin: null })

  await ann.keyboard.press('Escape')
  await ann.getByText('100.00\u00a0EUR a month').waitFor()
  await ann.goto('/transactions')
  await ann.getByText('Contribution · Bob').waitFor()

  // The link has served its turn, which a member hears before they have typed anything.
  await bob.goto(link)
  await shown(bob, 'space-join-open').click()
  await shown(bob, 'space-leave').click()
  await bob.getByTestId('alert-button-1').click()
  await shown(bob, 'space-closed-to-personal').click()
  await shown(bob, 'period-limit-edit').waitFor()
  await shown(bob, 'nav-transactions').click()
  await bob.getByText('−100.00').first().waitFor()

  // He comes back without a new start of the app.
  await ann.goto('/space')
  await shown(ann, 'space-invite').click()
  const code = await shown(ann, 'space-invite-code').innerText()
  await shown(bob, 'nav-more').click()
  await shown(bob, 'more-space').click()
  await shown(bob, 'space-open-join').click()
  await shown(bob, 'space-join-code').fill(code)
  await shown(bob, 'space-display-name').fill('Bob')
  await shown(bob, 'space-join-submit').click()
  await shown(bob, 'agreement-amount').fill('50')
  await shown(bob, 'agreement-save').click()
  await stored('recurring_transactions', { amount: 5_000, deleted_at: null })
})
