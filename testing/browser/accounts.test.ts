import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect } from 'vitest'
import { importWithApp } from '../appModule'
import type { DeviceOptions } from '../data/deviceFile'
import { isInSight, test } from './app'
import { storeDatabase, WITHOUT_APP } from './storedData'

const CARD = '11111111-1111-4111-8111-111111111111'

test('an account is made, corrected and deleted, and reaches the service', async ({
  openSignedIn,
  service,
}) => {
  const { page } = await openSignedIn('anna@kavro.test')
  const stored = async (row: object) => {
    const rows = () => service.control.rows({ table: 'accounts' })
    await expect.poll(rows, { timeout: 15_000 }).toMatchObject([row])
    return rows()[0]?.id
  }

  await page.goto('/account/new')
  await page.getByTestId('currency-USD').click()
  await page.getByTestId('account-balance').fill('100')
  const rate = page.getByTestId('account-initial-rate')
  await expect.poll(() => rate.inputValue()).toMatch(/^0\.9/)
  await page.getByTestId('account-save').click()
  const textOf = (id: string) => () => page.getByTestId(id).innerText()
  await expect.poll(textOf('account-name-error')).toBe('Enter a name')
  await page.getByTestId('account-name').fill('Travel')
  await rate.fill('0')
  await page.getByTestId('account-save').click()
  await expect.poll(textOf('account-initial-rate-error')).toBe('Enter a valid rate')
  await rate.fill('0.9')
  await page.getByTestId('account-save').click()
  const id = await stored({ name: 'Travel', initial_balance: 10_000, initial_balance_main: 9_000 })

  await page.goto(`/account/${id}`)
  await page.getByTestId('account-balance').fill('50')
  await page.getByTestId('account-save').click()
  await stored({ name: 'Travel', initial_balance: 5_000, initial_balance_main: 4_500 })

  await page.goto(`/account/${id}`)
  await page.getByTestId('account-delete').click()
  const question = textOf('account-delete-confirm-message')
  await expect.poll(question).toContain('will decrease by 45.00\u00a0EUR.')
  await page.getByTestId('account-delete-confirm-button-1').click()
  await page.waitForURL('**/more')
  await stored({ deleted_at: expect.any(String) })
})

test('a refused form shows what is wrong with it, however often it is sent', async ({
  openApp,
}) => {
  const { page } = await openApp({ path: '/account/new', viewport: { width: 375, height: 553 } })
  await page.getByTestId('account-name').fill('Credit card')
  await page.getByTestId('currency-EUR').click()
  await page.getByTestId('account-balance').fill('-150')
  const save = page.getByTestId('account-save')
  for (const _time of [1, 2]) {
    await save.scrollIntoViewIfNeeded()
    await save.click()
    for (const part of ['account-initial-rate', 'account-initial-rate-error']) {
      const isSeen = () => page.getByTestId(part).evaluate(isInSight)
      await expect.poll(isSeen).toBe(true)
    }
    await page.getByTestId('account-name').scrollIntoViewIfNeeded()
  }
})

test('a currency that few people need can be chosen again', async ({ openApp }) => {
  const { page } = await openApp({ path: '/account/new', locale: 'pl-PL' })
  const zloty = page.getByRole('radio', { name: 'PLN' })
  await expect.poll(() => zloty.isChecked()).toBe(true)
  await page.getByTestId('currency-USD').click()
  await zloty.click()
  await expect.poll(() => zloty.isChecked()).toBe(true)
})

test('an account in use is archived, restored and deleted with its entries', async ({
  openApp,
}) => {
  const { writeDeviceFile } = await importWithApp<typeof import('../data/deviceFile')>(
    './testing/data/deviceFile.ts',
  )
  const folder = mkdtempSync(join(tmpdir(), 'kavro-accounts-'))
  const file = join(folder, 'device.db')
  await writeDeviceFile(file, {
    fill: async (data) => {
      await data.add('accounts', { id: CARD, groupId: CARD, name: 'Card', currency: 'USD' })
      await data.add('transactions', { accountId: CARD, currency: 'USD', mainCurrency: 'USD' })
    },
  })
  const { page } = await openApp({ path: WITHOUT_APP, viewport: { width: 1440, height: 900 } })
  await storeDatabase(page, file)
  rmSync(folder, { recursive: true })

  await page.goto(`/account/${CARD}`)
  await page.getByTestId('account-archive').click()
  await page.getByTestId('account-archive-confirm-button-1').click()
  await page.getByTestId('account-unarchive').click()
  await page.getByTestId('account-archive').waitFor()

  await page.getByTestId('currency-EUR').click()
  await page.getByTestId('account-save').click()
  await page.getByText('The account already has transactions').waitFor()

  await page.getByTestId('account-delete').click()
  await page.getByRole('button', { name: 'Delete account and 1 transaction' }).click()
  await page.waitForURL('**/more')
  await page.goto(`/account/${CARD}`)
  await page.getByText('This record is no longer on the device').waitFor()
})

test('a rate typed for an opening balance is kept by the form’s own button', async ({
  openApp,
}) => {
  const device: DeviceOptions = {
    fill: (data) =>
      data.add('accounts', { id: CARD, groupId: CARD, currency: 'EUR', initialBalance: 500 }),
  }
  const { page } = await openApp({ path: `/account/${CARD}`, device })
  await page.getByText(/^No EUR -> USD rate for \S+\. Set your own rate\.$/).waitFor()
  await page.getByTestId('account-initial-rate-custom').click()
  await page.getByTestId('fx-custom-rate-input').fill('1.25')
  await page.getByTestId('account-save').click()
  await page.waitForURL('**/more')
  await page.goto('/fx-rates')
  await page.getByText('Yours · 1 EUR = 1.25 USD').waitFor()
})
