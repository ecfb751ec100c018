import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import type { DeviceOptions } from '../data/deviceFile'
import { test } from './app'
import { pointOf } from './fingers'

// Many people press everything twice, and the first press has changed the screen by the second.

/**
 * Presses with the mouse. `at` is the moment the page is told, in milliseconds: it hears of a press
 * later than that, how much later depends on the machine.
 */
async function openMouse(page: Page) {
  const session = await page.context().newCDPSession(page)
  const start = Date.now()
  return async ({ x, y }: { x: number; y: number }, at: number) => {
    const press = { x, y, button: 'left', clickCount: 1, timestamp: (start + at) / 1000 } as const
    await session.send('Input.dispatchMouseEvent', { ...press, type: 'mousePressed' })
    await session.send('Input.dispatchMouseEvent', { ...press, type: 'mouseReleased' })
  }
}

const WALLET = '00000000-0000-4000-8000-00000000000c'

// The second half of the press falls on the red button, or on the dimmed screen beside the question.
test.for([
  { what: 'an entry', path: '/transactions', remove: 'Delete', question: 'alert' },
  {
    what: 'an account',
    path: `/account/${WALLET}`,
    remove: /^Delete/,
    question: 'account-delete-confirm',
  },
])(
  'a double press that deletes $what leaves the question to be read',
  async (from, { openApp }) => {
    const device: DeviceOptions = {
      expenses: 1,
      fill: (data) => data.add('accounts', { id: WALLET, groupId: WALLET, name: 'Wallet' }),
    }
    const { page } = await openApp({ path: from.path, device, presses: 'as they come' })
    if (from.question === 'alert') await page.getByRole('button', { name: 'Cafe' }).click()
    const remove = page.getByRole('button', { name: from.remove })
    const spot = await pointOf(remove, 0.8)
    const press = await openMouse(page)
    const question = page.getByTestId(from.question)
    await press(spot, 0)
    await question.waitFor()
    await press(spot, 300)
    // It still hears an answer.
    await question.getByRole('button', { name: 'Cancel' }).click()
    await question.waitFor({ state: 'detached' })
    await expect.poll(() => remove.count()).toBe(1)
  },
)

test('a tap beside a question closes it, and touches nothing that lies below', async ({
  openApp,
}) => {
  const fill: DeviceOptions['fill'] = (data) =>
    data.add('accounts', { id: WALLET, groupId: WALLET, name: 'Wallet' })
  const { page } = await openApp({ path: `/account/${WALLET}`, device: { fill }, hasTouch: true })
  const name = await pointOf(page.getByTestId('account-name'))
  const remove = page.getByTestId('account-delete')
  await remove.tap()
  const question = page.getByTestId('account-delete-confirm')
  await question.waitFor()
  await page.touchscreen.tap(name.x, name.y)
  await question.waitFor({ state: 'detached' })
  await expect.poll(() => remove.evaluate((button) => button.matches(':focus'))).toBe(true)
})

test('a double press on a category leaves the form open', async ({ openApp }) => {
  const { page } = await openApp({
    path: '/transaction/new',
    device: { accounts: { Card: 'USD' } },
    presses: 'as they come',
  })
  await page.getByTestId('numpad-5').click()
  await page.getByTestId('tx-amount-done').click()
  const category = page.getByRole('radio', { name: 'Cafe' })
  await category.hover()
  // Where the upper part of "Save" will be.
  const spot = await pointOf(category, 0.5, 0.85)
  const press = await openMouse(page)
  await press(spot, 0)
  await category.waitFor({ state: 'hidden' })
  await press(spot, 300)
  await page.getByTestId('tx-note').click()
  await page.getByTestId('tx-note-input').fill('With Anna')
  await page.getByTestId('tx-note-done').click()
  await page.getByTestId('tx-save').click()
  await page.getByText('With Anna').waitFor()
})
