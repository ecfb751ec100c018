import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import type { DeviceOptions } from '../data/deviceFile'
import { openAndroidBack } from './androidBack'
import { isInSight, test } from './app'
import { openFingers, pointOf } from './fingers'
import { WITHOUT_APP } from './storedData'

// Sheets in a browser behave as on phones.

const ask = (page: Page) => page.getByRole('button', { name: 'Can I spend?' })
const focused = (page: Page) => page.evaluate(() => document.activeElement?.textContent)

test('a step back closes a sheet and nothing else, one forward changes nothing', async ({
  openApp,
}) => {
  const { page } = await openApp({ device: { totalLimit: 100_000, accounts: { Card: 'USD' } } })
  await page.getByTestId('nav-budget').click()
  await page.getByTestId('period-limit-edit').waitFor()
  await ask(page).click()
  await page.getByTestId('can-i-spend').waitFor()

  await page.goBack()
  await page.getByTestId('can-i-spend').waitFor({ state: 'detached' })
  // The browser has gone home, and is taken back.
  await page.waitForURL('**/budget')
  await page.goBack()
  await page.waitForURL((url) => url.pathname === '/')

  await page.getByTestId('home-can-i-spend').click()
  await page.getByTestId('can-i-spend-amount').fill('5')
  await page.goForward()
  await page.waitForURL((url) => url.pathname === '/')
  expect(await page.getByTestId('can-i-spend-amount').inputValue()).toBe('5')
})

test("Android's Back closes a sheet on the first screen, and leaves the app only then", async ({
  openApp,
}) => {
  const { page } = await openApp({ device: { totalLimit: 100_000, accounts: { Card: 'USD' } } })
  const pressBack = await openAndroidBack(page)
  await page.getByTestId('home-can-i-spend').click()
  await page.getByTestId('can-i-spend').waitFor()
  await pressBack()
  await page.getByTestId('can-i-spend').waitFor({ state: 'detached' })
  expect(new URL(page.url()).pathname).toBe('/')
  await pressBack()
  expect(new URL(page.url()).pathname).toBe(WITHOUT_APP)
})

test('a tap beside a sheet closes it, not a finger that drags', async ({ openApp }) => {
  const device = { totalLimit: 100_000, accounts: { Card: 'USD' } }
  const { page } = await openApp({ path: '/budget', device, hasTouch: true })
  await ask(page).tap()
  const beside = await pointOf(page.getByTestId('can-i-spend-backdrop'), 0.5, 0.03)
  const { land, drag, lift } = await openFingers(page)
  await land(1, beside)
  await drag(1, { ...beside, x: beside.x - 60 })
  await lift(1)
  await page.getByTestId('can-i-spend-amount').fill('5')
  await page.touchscreen.tap(beside.x, beside.y)
  await page.getByTestId('can-i-spend').waitFor({ state: 'detached' })
})

test('a sheet has the colours of the page, also when a coloured card opens it', async ({
  openApp,
}) => {
  const { page } = await openApp({ device: { totalLimit: 100_000, accounts: { Card: 'USD' } } })
  const colors = async () => {
    const colorOf = (element: HTMLElement | SVGElement) => getComputedStyle(element).backgroundColor
    const sheet = await page.getByTestId('can-i-spend').evaluate(colorOf)
    return [sheet, await page.getByRole('button', { name: 'Cancel' }).evaluate(colorOf)]
  }
  await page.getByTestId('home-can-i-spend').click()
  const fromCard = await colors()
  await page.keyboard.press('Escape')
  await page.getByTestId('nav-budget').click()
  await ask(page).click()
  expect(await colors()).toEqual(fromCard)
})

test('the focus returns to what opened a sheet or an editor', async ({ openApp }) => {
  const { page } = await openApp({ path: '/budget' })
  await ask(page).focus()
  await page.keyboard.press('Enter')
  const amount = page.getByTestId('can-i-spend-amount')
  await amount.fill('5')
  // A refused question is put right in the same field.
  await page.keyboard.press('Enter')
  await page.getByTestId('can-i-spend-amount-error').waitFor()
  await expect.poll(() => amount.evaluate((field) => field.matches(':focus'))).toBe(true)
  await page.keyboard.press('Escape')
  await expect.poll(() => focused(page)).toBe('Can I spend?')

  await page.getByTestId('period-limit-edit').press('Enter')
  await page.getByRole('button', { name: 'Cancel' }).press('Enter')
  await expect.poll(() => focused(page)).toBe('Edit')
})

test('Escape closes a sheet that has only begun to open, not the screen behind it', async ({
  openApp,
}) => {
  const { page } = await openApp({ path: '/transaction/new' })
  await page.getByTestId('tx-repeat').waitFor()
  await page.evaluate(() => {
    const key = new KeyboardEvent('keyup', { key: 'Escape', bubbles: true })
    const row = document.querySelector<HTMLElement>('[data-testid="tx-repeat"]')
    row?.click()
    requestAnimationFrame(() => document.body.dispatchEvent(key))
  })
  const sheet = page.getByTestId('repeat-sheet')
  await expect.poll(() => sheet.count()).toBe(0)
  // It can be opened again: the screen behind is still there.
  await page.getByTestId('tx-repeat').click()
  await sheet.waitFor()
  expect(new URL(page.url()).pathname).toBe('/transaction/new')
})

test('one tab leads to another', async ({ openApp }) => {
  const { page } = await openApp({ path: '/quick' })
  await page.getByTestId('quick-create-empty').click()
  await page.getByTestId('quick-amount').fill('5')
  await page.getByTestId('quick-save').click()
  await page.getByTestId(/^quick-card-/).waitFor()
  await page.getByTestId('nav-index').click()
  await page.getByTestId('quick-view-all').click()
  await page.waitForURL('**/quick')
  await page.getByTestId('quick-create').waitFor()
})

test('a title in one long word leaves the way out of a sheet in sight', async ({ openApp }) => {
  const name = 'Donaudampfschifffahrtsgesellschaft'
  const fill: DeviceOptions['fill'] = (data) => data.add('categories', { name })
  const { page } = await openApp({ path: '/budget', device: { fill } })
  await page.getByRole('button', { name }).click()
  expect(await page.getByTestId('allocation-editor-close').evaluate(isInSight)).toBe(true)
})

test('a sheet that a finger pulls down keeps what was typed', async ({ openApp }) => {
  const { page } = await openApp({ path: '/budget', hasTouch: true, isMobile: true })
  await ask(page).tap()
  await page.getByTestId('can-i-spend-amount').fill('5')
  const { land, drag, lift } = await openFingers(page)
  await land(1, { x: 100, y: 300 })
  await drag(1, { x: 100, y: 800 })
  await lift(1)
  await page.getByRole('button', { name: 'Check' }).tap()
  await page.getByTestId('can-i-spend-amount-error').waitFor()
  expect(await page.getByTestId('can-i-spend-amount').inputValue()).toBe('5')
})
