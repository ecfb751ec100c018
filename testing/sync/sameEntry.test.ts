import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { API_PATHS } from '@/core'
import type { ContributionInput } from '@/data/contributions/pairs'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { localDayOf } from '@/i18n'
import { startService } from '../service/server'
import { addAccount, eventually, expense, inStep, openTwoDevices } from './household'
import type { Device } from './openDevice'

// Two devices of one person work on the same entry, and neither has heard of the other.

const service = await startService({ rateDays: 1 })
const { phone, laptop, cash, sharedAccount } = await openTwoDevices(service)

vi.setConfig({ testTimeout: 180_000 })

beforeEach(() => inStep(phone, laptop))

afterAll(async () => {
  await Promise.all([phone.close(), laptop.close()])
  await service.close()
})

const refusals = async () => [await phone.run('refusals'), await laptop.run('refusals')].flat()

test('of a new amount and a new account in another currency, the later edit wins whole', async () => {
  const dollars = await addAccount(phone, 'Dollars', 'USD')
  const corrected = { amount: 2_000 }
  const moved = { accountId: dollars, currency: 'USD', amount: 1_000, fxRate: '0.9' }
  const lastOf = async (first: typeof corrected | typeof moved, last: typeof first) => {
    const { id } = await phone.run('createTransaction', expense(cash, 1_000))
    await inStep(phone, laptop)
    laptop.setOnline(false)
    await phone.run('updateTransaction', id, first)
    await inStep(phone)
    await laptop.run('updateTransaction', id, last)
    laptop.setOnline(true)
    await inStep(phone, laptop)
    const columns = 'account_id, amount, currency, amount_main'
    return (await phone.run('query', `SELECT ${columns} FROM transactions WHERE id = '${id}'`))[0]
  }
  expect(await lastOf(corrected, moved)).toEqual({
    account_id: dollars,
    amount: 1_000,
    currency: 'USD',
    amount_main: 900,
  })
  expect(await lastOf(moved, corrected)).toEqual({
    account_id: cash,
    amount: 2_000,
    currency: 'EUR',
    amount_main: 2_000,
  })
  expect(await refusals()).toEqual([])
})

const input = (amount: number, date = new Date()): ContributionInput => ({
  from: { accountId: cash, amount, fxRate: '1' },
  to: { accountId: sharedAccount, amount, fxRate: '1' },
  date,
  note: null,
})

/** The halves that are left, by contribution. */
const halves = async (device: Device) =>
  (
    await device.run(
      'query',
      `SELECT group_concat(type) AS types, min(amount) AS least, max(amount) AS most
       FROM (SELECT * FROM transactions WHERE deleted_at IS NULL ORDER BY type)
       WHERE contribution_id IS NOT NULL GROUP BY contribution_id ORDER BY least`,
    )
  ).map(({ types, least, most }) => [types, least, most])

test('a contribution that both confirm, one on another day, is there twice, and one can go', async () => {
  const today = localDayOf(new Date())
  const { id } = await phone.run('createRecurringTransaction', {
    type: 'contribution',
    amount: 300,
    currency: 'EUR',
    accountId: cash,
    targetAccountId: sharedAccount,
    rrule: 'FREQ=MONTHLY;BYMONTHDAY=1',
    nextDate: today,
  })
  await inStep(phone, laptop)
  laptop.setOnline(false)
  await phone.run('confirmRecurringContribution', id, today, input(300))
  await inStep(phone)
  const dayBefore = new Date(Date.now() - 86_400_000)
  await laptop.run('confirmRecurringContribution', id, today, input(301, dayBefore))
  laptop.setOnline(true)
  await inStep(phone, laptop)
  expect(await halves(phone)).toEqual([
    ['expense,income', 300, 300],
    ['expense,income', 301, 301],
  ])

  const [extra] = await phone.run(
    'query',
    'SELECT contribution_id AS id FROM transactions WHERE amount = 301',
  )
  await phone.run('deleteContribution', String(extra?.id))
  await inStep(phone, laptop)
  expect(await halves(laptop)).toEqual([['expense,income', 300, 300]])
  expect(await refusals()).toEqual([])
})

test('a contribution whose upload was not answered keeps what another device made of it', async () => {
  service.control.fault({ path: API_PATHS.crud, answer: 'silent' })
  const id = await phone.run('createContribution', input(400))
  const uploaded = ['expense,income', 400, 400]
  await eventually(async () => expect(await halves(laptop)).toContainEqual(uploaded))
  phone.setOnline(false)
  const corrected = { amount: 450, fxRate: '1' }
  await laptop.run('setContributionAmount', id, { personal: corrected, shared: corrected })
  await inStep(laptop)
  phone.setOnline(true)
  await inStep(phone, laptop)
  expect(await halves(phone)).toContainEqual(['expense,income', 450, 450])
  expect(await refusals()).toEqual([])
})

test('a month begun in the former main currency follows the new one, and keeps its limit', async () => {
  const now = new Date()
  const nextMonth = new Date(now.getFullYear(), now.getMonth() + 1, 2)
  laptop.setOnline(false)
  await phone.run('updateUserSettings', { mainCurrency: 'USD' })
  await inStep(phone)
  await laptop.run('setClock', nextMonth.getTime() - now.getTime())
  const month = await laptop.run('findOrCreateCurrentMonthlyPeriod', nextMonth, PERSONAL_SCOPE)
  expect(month.currency).toBe('EUR')
  const expectOnPhone = (expected: object) =>
    eventually(async () => {
      const stored = `SELECT currency, total_limit FROM budget_periods WHERE id = '${month.id}'`
      expect(await phone.run('query', stored)).toEqual([expected])
    })
  laptop.setOnline(true)
  await expectOnPhone({ currency: 'USD', total_limit: null })

  await inStep(phone, laptop)
  phone.setOnline(false)
  await phone.run('updateBudgetPeriod', month.id, { totalLimit: 500 })
  await laptop.run('updateUserSettings', { mainCurrency: 'GBP' })
  await inStep(laptop)
  phone.setOnline(true)
  await expectOnPhone({ currency: 'GBP', total_limit: 500 })
})
