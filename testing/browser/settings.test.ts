import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect } from 'vitest'
import { importWithApp } from '../appModule'
import { test } from './app'
import { storeDatabase, WITHOUT_APP } from './storedData'

const folder = mkdtempSync(join(tmpdir(), 'kavro-settings-'))
const file = join(folder, 'device.db')

beforeAll(async () => {
  const { writeDeviceFile } = await importWithApp<typeof import('../data/deviceFile')>(
    './testing/data/deviceFile.ts',
  )
  await writeDeviceFile(file, { totalLimit: 4, expenses: 3 })
})
afterAll(() => rmSync(folder, { recursive: true }))

test('settings take effect at once, and a new main currency asks first', async ({ openApp }) => {
  const { page } = await openApp({ path: WITHOUT_APP })
  await storeDatabase(page, file)
  await page.goto('/more')

  const currency = (name: string, checked: boolean) => page.getByRole('radio', { name, checked })
  // Until the settings are read there is nothing to change.
  await currency('USD', true).waitFor()
  await currency('EUR', false).click()
  await page.getByRole('button', { name: /^Cancel/ }).click()
  await currency('EUR', false).click()
  await page.getByText('Change main currency to EUR?').waitFor()
  await page.getByRole('button', { name: 'Change', exact: true }).click()
  await currency('EUR', true).waitFor()
  await currency('USD', false).waitFor()

  await page.getByTestId('locale-ru').click()
  await page.getByRole('heading', { name: 'Ещё' }).waitFor()
  await page.getByRole('radio', { name: 'ДД.ММ.ГГГГ' }).waitFor()
})

test('nothing can be chosen until an account’s settings have come', async ({
  openSignedIn,
  service,
}) => {
  const { page } = await openSignedIn('anna@kavro.test')
  service.control.holdStreams()
  await page.goto('/more')
  const choices = ['locale-ru', 'time-format-12', 'date-format-ymd_dash', 'week-start-sunday']
  for (const choice of choices) expect(await page.getByTestId(choice).isDisabled()).toBe(true)

  service.control.releaseStreams()
  await page.getByTestId('locale-ru').click()
  await page.getByRole('heading', { name: 'Ещё' }).waitFor()
})

test('a report tells what the last month came to', async ({ openApp }) => {
  const { page } = await openApp({ path: WITHOUT_APP })
  await storeDatabase(page, file)
  const now = new Date()
  await page.clock.setSystemTime(new Date(now.getFullYear(), now.getMonth() + 1, 15))
  await page.goto('/budget')
  await page.getByTestId('report-entry').click()

  const expectText = (testID: string) => expect.poll(() => page.getByTestId(testID).innerText())
  await expectText('report-expense').toBe('Expenses\n0.03\u00a0USD')
  await expectText('report-spent').toContain('75% of the limit')
  await expectText('report-categories').toContain('100%')
  await expect.poll(() => page.getByTestId('report-next').isDisabled()).toBe(true)

  await page.getByTestId('report-prev').click()
  await page.getByTestId('report-empty').waitFor()
  await page.getByTestId('report-kind-month').click()
  await expectText('report-expense').toBe('Expenses\n0.03\u00a0USD')
})

test('a rate of one’s own replaces the published one and goes again, by keyboard alone', async ({
  openApp,
}) => {
  const device = { currency: 'EUR', accounts: { Dollars: 'USD' }, perUsd: { EUR: '0.9' } }
  const { page } = await openApp({ path: '/fx-rates', device })
  const pair = page.getByRole('button', { name: 'USD -> EUR' })
  await pair.getByText('Auto · 1 USD = 0.9 EUR').waitFor()
  await pair.press('Enter')
  await page.keyboard.type('0.95')
  await page.keyboard.press('Enter')
  await pair.getByText('Yours · 1 USD = 0.95 EUR').waitFor()

  await expect.poll(() => pair.evaluate((row) => row.matches(':focus'))).toBe(true)
  await page.keyboard.press('Enter')
  await page.getByTestId('fx-pair-auto-USD-EUR').press('Enter')
  await pair.getByText('Auto · 1 USD = 0.9 EUR').waitFor()
})

test('a report comes by mail once its address is confirmed, until its link ends it', async ({
  openApp,
  service,
}) => {
  const email = 'anna@kavro.test'
  const lastMail = () => service.control.mails({ email }).at(-1)
  const { page, context } = await openApp({ baseURL: service.appUrl, path: WITHOUT_APP })
  await service.signIn(context, email, { emailVerified: false })
  await page.goto('/more')
  await page.getByTestId('more-report-settings').click()
  await page.getByRole('switch', { name: 'By email' }).click()
  await page.getByTestId('report-settings-verify-send').click()
  await page.getByTestId('verify-code').fill('000')
  await page.getByTestId('verify-submit').click()
  await page.getByText('Wrong code. Attempts left: 4.').waitFor()
  await page.getByTestId('verify-code').fill(lastMail()?.code ?? '')
  await page.getByTestId('verify-submit').click()
  await page.getByRole('switch', { name: 'By email', checked: true }).waitFor()

  const link = await context.newPage()
  await link.goto(lastMail()?.link ?? '')
  await link.getByTestId('report-unsubscribe-submit').click()
  await link.getByTestId('report-unsubscribe-done').waitFor()
  await page.reload()
  await page.getByRole('switch', { name: 'By email', checked: false }).waitFor()
})
