import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect } from 'vitest'
import { importWithApp } from '../appModule'
import { isInSight, test } from './app'
import { storeDatabase, WITHOUT_APP } from './storedData'

const folder = mkdtempSync(join(tmpdir(), 'kavro-recurring-'))
const device = join(folder, 'device.db')

beforeAll(async () => {
  const { writeDeviceFile } = await importWithApp<typeof import('../data/deviceFile')>(
    './testing/data/deviceFile.ts',
  )
  // The first expense brings the account that it was paid from.
  await writeDeviceFile(device, { expenses: 1 })
})
afterAll(() => rmSync(folder, { recursive: true }))

test('rent posts itself, and a gym asks first', async ({ openApp }) => {
  const { page } = await openApp({ path: WITHOUT_APP })
  await storeDatabase(page, device)
  await page.goto('/recurring')
  await page.getByText('No recurring items yet').waitFor()

  const row = (title: string) => page.getByTestId(/^recurring-row/).filter({ hasText: title })
  const plan = async (note: string, amount: string, asksFirst = false) => {
    await page.getByRole('button', { name: 'Add' }).click()
    await page.getByTestId('recurring-save').click()
    await page.getByText('Select an account').waitFor()
    await page.getByRole('radio', { name: /^Card/ }).click()
    await page.getByTestId('recurring-amount').fill(amount)
    await page.getByTestId('recurring-note').fill(note)
    if (asksFirst) {
      await page.getByRole('radio', { name: 'Daily' }).click()
      await page.getByTestId('recurring-autopost').click()
    }
    await page.getByTestId('recurring-save').click()
    await row(note).waitFor()
  }
  await plan('Rent', '900')
  await plan('Gym', '20', true)
  await plan('Coffee', '3', true)

  const waiting = page.getByTestId(/^recurring-pending/)
  const today = /: (.*)$/m.exec(await waiting.first().innerText())?.[1] ?? 'no day'
  // Rent was posted at once, and is due again in a month.
  const details = page.getByTestId(/^recurring-details/)
  await expect.poll(() => details.filter({ hasText: today }).count()).toBe(2)

  await page.getByRole('button', { name: /^Confirm: Gym/ }).click()
  await page.getByTestId('tx-save').click()
  await expect.poll(() => waiting.count()).toBe(1)
  await page.getByRole('button', { name: /^Skip: Coffee/ }).click()
  await expect.poll(() => waiting.count()).toBe(0)

  await row('Rent').click()
  await page.getByTestId('recurring-note').fill('Flat')
  await page.getByTestId('recurring-save').click()
  await row('Flat').click()
  await page.getByTestId('recurring-delete').click()
  await page.getByTestId('alert').getByRole('button', { name: 'Delete', exact: true }).click()
  await expect.poll(() => page.getByTestId(/^recurring-row/).count()).toBe(2)
})

test('who has chosen no account is led to the accounts, not only to the message', async ({
  openApp,
}) => {
  const viewport = { width: 390, height: 844 }
  const device = { accounts: { Card: 'USD', Cash: 'USD' } } as const
  const { page } = await openApp({ path: '/recurring', viewport, device })
  await page.getByRole('button', { name: 'Add' }).click()
  await page.getByTestId('recurring-save').click()
  await page.getByText('Select an account').waitFor()
  await expect.poll(() => page.getByRole('radio', { name: /^Card/ }).evaluate(isInSight)).toBe(true)
})
