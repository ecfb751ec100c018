import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect } from 'vitest'
import { importWithApp } from '../appModule'
import { test } from './app'
import { storeDatabase, WITHOUT_APP } from './storedData'

// The way from a fresh start to the first answers, in both layouts and languages.

const editions = [
  {
    locale: 'en-US',
    viewport: { width: 390, height: 844 },
    groceries: 'Groceries',
    rent: 'Rent',
    ask: 'Can I spend?',
    check: 'Check',
    cancel: 'Cancel',
    left: 'Left in total\n800.00\u00a0USD',
    yes: 'Yes\n750.00\u00a0USD',
    no: 'No\n−100.00\u00a0USD',
  },
  {
    locale: 'ru-RU',
    viewport: { width: 1440, height: 900 },
    groceries: 'Продукты',
    rent: 'Аренда',
    ask: 'Можно потратить?',
    check: 'Проверить',
    cancel: 'Отмена',
    left: 'Осталось всего\n800,00\u00a0RUB',
    yes: 'Да\n750,00\u00a0RUB',
    no: 'Нет\n−100,00\u00a0RUB',
  },
]

async function setLimit(page: Page, limit: string) {
  await page.getByTestId('period-limit-edit').click()
  await page.getByTestId('period-limit').fill(limit)
  await page.getByTestId('period-limit-save').click()
  await page.getByTestId('period-limit-value').waitFor()
}

test.for(editions)(
  'a month is planned, and answers at once in $locale',
  async ({ groceries, rent, ask, check, cancel, left, yes, no, ...device }, { openApp }) => {
    const { page } = await openApp({ path: '/budget', ...device })
    const plan = async (category: string, amount: string, kind: string) => {
      await page.getByRole('button', { name: category, exact: true }).click()
      await page.getByTestId(kind).click()
      await page.getByTestId('allocation-amount').fill(amount)
      await page.getByTestId('allocation-save').click()
      await page.getByTestId('allocation-editor').waitFor({ state: 'detached' })
    }
    await setLimit(page, '1000')
    await plan(groceries, '300', 'kind-flexible')
    await plan(rent, '200', 'kind-fixed')
    await expect.poll(() => page.getByTestId('period-free').innerText()).toBe(left)
    // Voice control finds a row by what is written on it.
    const row = page.getByRole('button', { name: new RegExp(`^${groceries}`) })
    expect(await row.getAttribute('aria-label')).toBe((await row.innerText()).replace(/\n+/g, ', '))

    const answer = async (amount: string) => {
      await page.getByRole('button', { name: ask }).click()
      await page.getByTestId('can-i-spend-amount').fill(amount)
      await page.getByRole('radio', { name: groceries }).click()
      await page.getByRole('button', { name: check, exact: true }).click()
      const verdict = await page.getByTestId('can-i-spend-verdict').innerText()
      await page.getByRole('button', { name: cancel }).click()
      return verdict
    }
    expect(await answer('50')).toBe(yes)
    expect(await answer('900')).toBe(no)
  },
)

test('at midnight the next month begins, without the limit of the last', async ({ openApp }) => {
  const { page } = await openApp({ path: '/budget' })
  await page.clock.install({ time: new Date(2040, 0, 31, 23, 30) })
  await page.reload()
  await page.getByText('January limit').waitFor()
  await setLimit(page, '1000')

  await page.clock.fastForward('31:00')
  await page.getByText('February limit').waitFor()
  await page.getByTestId('period-limit-edit').click()
  expect(await page.getByTestId('period-limit').inputValue()).toBe('')
})

describe('on a device that can no longer write', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kavro-budget-'))
  const file = join(folder, 'device.db')
  beforeAll(async () => {
    const { writeDeviceFile } = await importWithApp<typeof import('../data/deviceFile')>(
      './testing/data/deviceFile.ts',
    )
    await writeDeviceFile(file, { totalLimit: 100_000 })
  })
  afterAll(() => rmSync(folder, { recursive: true }))

  const change = (...statements: string[]) => {
    const database = new Database(file)
    for (const sql of statements) database.prepare(sql).run([])
    database.close()
  }

  test('what could not be removed stays open and says so', async ({ openApp }) => {
    change(`create trigger full before update on ps_data__budget_allocations
      begin select raise(abort, 'full'); end`)
    const { page } = await openApp({ path: WITHOUT_APP })
    await storeDatabase(page, file)
    await page.goto('/budget')
    await page.getByRole('button', { name: 'Groceries' }).click()
    await page.getByTestId('allocation-amount').fill('300')
    await page.getByTestId('allocation-save').click()
    await page.getByRole('button', { name: /^Groceries.*300/ }).click()
    await page.getByRole('button', { name: 'Remove from budget' }).click()
    await page.getByText("Couldn't save").waitFor()
    expect(await page.getByTestId('allocation-editor').count()).toBe(1)
  })

  test('a month that gets no budget offers to try again', async ({ openApp }) => {
    change(`create trigger none before insert on ps_data__budget_periods
      begin select raise(abort, 'full'); end`)
    const { page } = await openApp({ path: WITHOUT_APP })
    await storeDatabase(page, file)
    // The running month has its budget since the app started; the next one is made by the screen.
    const now = new Date()
    const lastEvening = new Date(now.getFullYear(), now.getMonth() + 1, 0, 23, 30)
    await page.clock.install({ time: lastEvening })
    await page.goto('/budget')
    await page.getByTestId('period-limit-value').waitFor()

    await page.clock.fastForward('31:00')
    await page.getByText('No answer arrived').waitFor()
    await page.getByRole('button', { name: 'Try again' }).click()
    await page.getByText('No answer arrived').waitFor()
  })
})
