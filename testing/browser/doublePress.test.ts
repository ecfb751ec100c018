import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import type { DeviceOptions } from '../data/deviceFile'
import { test } from './app'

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
    const remove = await page.getByRole('button', { name: from.remove }).boundingBox()
    if (!remove) throw new Error('the button is not shown')
    const press = await openMouse(page)
    const spot = { x: remove.x + remove.width * 0.8, y: remove.y + remove.height / 2 }
    const question = page.getByTestId(from.question)
    await press(spot, 0)
    await question.waitFor()
    await press(spot, 300)
    // It still hears an answer.
    await question.getByRole('button', { name: 'Cancel' }).click()
    await question.waitFor({ state: 'detached' })
    await expect.poll(() => page.getByRole('button', { name: from.remove }).count()).toBe(1)
  },
)

test('a double press on a category leaves the form open', async ({ openApp }) => {
  const { page } = await openApp({
    path: '/transaction/new',
    device: { accounts: { Card: 'USD' } },
    presses: 'as they come',
  })
  await page.getByTestId('numpad-5').click()
  await page.getByTestId('tx-amount-done').click()
  // Where the upper part of "Save" will be.
  const category = page.getByRole('radio', { name: 'Cafe' })
  await category.hover()
  const box = await category.boundingBox()
  if (!box) throw new Error('the category is not shown')
  const spot = { x: box.x + box.width / 2, y: box.y + box.height - 6 }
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
