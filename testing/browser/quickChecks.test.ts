import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect } from 'vitest'
import { importWithApp } from '../appModule'
import type { DeviceOptions } from '../data/deviceFile'
import { test as base } from './app'
import { storeDatabase, WITHOUT_APP } from './storedData'

// The app's one question, asked by hand and by saved checks.

const folder = mkdtempSync(join(tmpdir(), 'kavro-checks-'))
const devices = {
  limited: { totalLimit: 100_000 },
  unlimited: {},
  rich: {
    totalLimit: 123_456_789,
    fill: (data) => data.add('quickQueries', { amount: 50_000, currency: 'USD' }),
  },
  inRials: {
    currency: 'IRR',
    totalLimit: 123_456_789_012_345,
    fill: (data) => data.add('quickQueries', { amount: 50_000_000, currency: 'IRR' }),
  },
  moved: { totalLimit: 100_000, currency: 'USD', mainCurrency: 'EUR' },
  spentInBoth: {
    totalLimit: 100_000,
    currency: 'USD',
    mainCurrency: 'EUR',
    perUsd: { EUR: '0.9' },
    fill: async (data) => {
      const spent = { amount: 90_000, amountMain: 90_000, date: new Date() }
      await data.add('transactions', { ...spent, mainCurrency: 'EUR' })
      await data.add('transactions', { ...spent, mainCurrency: 'EUR' })
      await data.add('quickQueries', { amount: 50_000, currency: 'EUR' })
    },
  },
} satisfies Record<string, DeviceOptions>
const fileOf = (device: string) => join(folder, `${device}.db`)

beforeAll(async () => {
  const { writeDeviceFile } = await importWithApp<typeof import('../data/deviceFile')>(
    './testing/data/deviceFile.ts',
  )
  for (const [device, options] of Object.entries(devices)) {
    await writeDeviceFile(fileOf(device), options)
  }
})
afterAll(() => rmSync(folder, { recursive: true }))

const test = base.extend<{
  openDevice: (device: keyof typeof devices, path: string) => Promise<Page>
}>({
  openDevice: async ({ openApp }, use) => {
    await use(async (device, path) => {
      const { page } = await openApp({ path: WITHOUT_APP })
      await storeDatabase(page, fileOf(device))
      await page.goto(path)
      return page
    })
  },
})

test('a saved check is answered, changed and deleted', async ({ openDevice }) => {
  const page = await openDevice('limited', '/quick')
  await page.getByTestId('quick-create-empty').click()
  await page.getByTestId('quick-save').click()
  await page.getByText('Enter a valid amount').waitFor()
  await page.getByTestId('quick-amount').fill('12,50')
  await page.getByTestId('quick-label').fill(' Lunch ')
  // What was typed outlasts a turned tablet.
  await page.setViewportSize({ width: 1100, height: 800 })
  await page.getByTestId('quick-wide-parts').waitFor()
  await page.setViewportSize({ width: 800, height: 1100 })
  await page.getByRole('radio', { name: 'Cafe' }).click()
  await page.getByTestId('quick-save').click()

  const check = page.getByRole('button', { name: /^Lunch, / })
  // The row stands there a little before its answer does.
  await expect
    .poll(() => check.getAttribute('aria-label'))
    .toBe('Lunch, Cafe, 12.50\u00a0USD. Yes 987.50\u00a0USD')

  await check.click()
  await expect.poll(() => page.getByTestId('quick-amount').inputValue()).toBe('12.50')
  await page.getByTestId('quick-amount').fill('1200')
  await page.getByTestId('quick-category-any').click()
  await page.getByTestId('quick-save').click()
  await page
    .getByRole('button', { name: 'Lunch, No category, 1,200.00\u00a0USD. No −200.00\u00a0USD' })
    .click()
  await page.getByTestId('quick-delete').click()
  await page.getByTestId('quick-create-empty').waitFor()
})

test('what is typed for a check outlasts the month', async ({ openApp }) => {
  const { page } = await openApp({ path: WITHOUT_APP })
  await page.clock.install({ time: new Date(2040, 0, 31, 23, 50) })
  await page.goto('/quick')
  await page.getByTestId('quick-create-empty').click()
  await page.getByTestId('quick-amount').fill('5')
  await page.clock.runFor('15:00')
  await page.getByTestId('quick-save').click()
  await page.getByText('5.00').waitFor()
})

test.for([
  ['rich', '1,234,067.89'],
  ['inRials', '1,234,567,390,123.45'],
] as const)(
  'on a phone’s home tab, the answer of the %s keeps its size and its line',
  async ([device, answer], { openDevice }) => {
    const page = await openDevice(device, '/')
    const amount = page.getByText(answer)
    await amount.waitFor()
    const drawn = await amount.evaluate((text) => {
      const number = document.createRange()
      number.selectNode(text.firstChild ?? text)
      const line = Number.parseFloat(getComputedStyle(text).lineHeight)
      return {
        size: text.getBoundingClientRect().height / line,
        lines: new Set([...number.getClientRects()].map(({ top }) => top)).size,
      }
    })
    expect(drawn.size).toBeGreaterThanOrEqual(1)
    expect(drawn.lines).toBe(1)
  },
)

describe('the sheet', () => {
  const openSheet = (page: Page) => page.getByRole('button', { name: 'Can I spend?' }).click()
  const check = (page: Page) => page.getByRole('button', { name: 'Check', exact: true }).click()
  const expectVerdict = (page: Page, verdict: string) =>
    expect.poll(() => page.getByTestId('can-i-spend-verdict').innerText()).toBe(verdict)

  test('takes an amount at once, wants a category, and answers', async ({ openDevice }) => {
    const page = await openDevice('limited', '/budget')
    await openSheet(page)
    const amount = page.getByTestId('can-i-spend-amount')
    await amount.waitFor()
    await page.keyboard.type('1000.01')
    await check(page)
    await page.getByText('Pick a category').waitFor()
    await page.getByRole('radio', { name: 'Groceries' }).click()
    await check(page)
    await expectVerdict(page, 'No\n−0.01\u00a0USD')

    // The next question starts afresh.
    await page.getByRole('button', { name: 'Cancel' }).click()
    await openSheet(page)
    expect(await amount.inputValue()).toBe('')
    await amount.fill('50')
    await page.getByRole('radio', { name: 'Groceries' }).click()
    await amount.press('Enter')
    await expectVerdict(page, 'Yes\n950.00\u00a0USD')
  })

  test('says so when there is nothing to judge by, and keeps the question', async ({
    openDevice,
  }) => {
    const page = await openDevice('unlimited', '/budget')
    await openSheet(page)
    await page.getByTestId('can-i-spend-amount').fill('50')
    await page.getByRole('radio', { name: 'Groceries' }).click()
    await check(page)
    await page.getByTestId('can-i-spend-no-grounds').waitFor()
    await page.getByRole('button', { name: 'Cancel' }).click()
    await expect.poll(() => page.getByTestId('can-i-spend-amount').inputValue()).toBe('50')
    await page.getByRole('radio', { name: 'Groceries', checked: true }).waitFor()
  })

  test('asks for a rate when the month is kept in another currency', async ({ openDevice }) => {
    const page = await openDevice('moved', '/budget')
    await openSheet(page)
    await page.getByTestId('can-i-spend-amount').fill('100')
    await page.getByRole('radio', { name: 'Groceries' }).click()
    await check(page)
    await page.getByText('Enter a rate greater than zero').waitFor()
    await page.getByRole('textbox', { name: 'Rate EUR → USD' }).fill('1,1')
    await check(page)
    await expectVerdict(page, 'Yes\n890.00\u00a0USD')
  })

  test('says what it leaves out, as do all figures of that month', async ({ openDevice }) => {
    const page = await openDevice('spentInBoth', '/budget')
    const leftOut = page.getByText(/^2 expenses are left out: this month’s budget is in USD/)
    await leftOut.waitFor()
    await openSheet(page)
    await page.getByTestId('can-i-spend-amount').fill('500')
    await page.getByRole('radio', { name: 'Groceries' }).click()
    await check(page)
    await page.getByTestId('can-i-spend').filter({ has: leftOut }).waitFor()

    await page.goto('/quick')
    await page
      .getByTestId(/^quick-verdict/)
      .first()
      .waitFor()
    await leftOut.waitFor()
    await page.goto('/')
    await page.getByTestId('home-hero').filter({ has: leftOut }).waitFor()
    await page
      .getByTestId(/^quick-verdict/)
      .first()
      .waitFor()
    expect(await leftOut.count()).toBe(1)
  })
})
