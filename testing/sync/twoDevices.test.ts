import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { API_PATHS } from '@/core'
import { PERSONAL_SCOPE, type Scope } from '@/data/scope/scope'
import { accountPatch } from '@/features/accounts/accountValues'
import { localDayOf } from '@/i18n'
import { startService } from '../service/server'
import { addAccount, eventually, expense, inStep, openTwoDevices } from './household'
import type { Device } from './openDevice'

// One person works on two devices; whatever happens on the way, both end up with the same.

const service = await startService({ rateDays: 1 })
const { phone, laptop, cash, spaceId, sharedAccount } = await openTwoDevices(service)
const space: Scope = { kind: 'space', spaceId }

vi.setConfig({ testTimeout: 180_000 })

beforeEach(() => inStep(phone, laptop))

afterAll(async () => {
  await Promise.all([phone.close(), laptop.close()])
  await service.close()
})

const amountOf = async (device: Device, id: string) =>
  (await device.run('query', `SELECT amount FROM transactions WHERE id = '${id}'`))[0]?.amount

test('the later of two edits wins, though both were made offline', async () => {
  const { id } = await phone.run('createTransaction', expense(cash, 100))
  await inStep(phone, laptop)
  phone.setOnline(false)
  laptop.setOnline(false)
  await laptop.run('updateTransaction', id, { amount: 200 })
  await phone.run('updateTransaction', id, { amount: 300 })
  const onLaptop = await laptop.run('createTransaction', expense(cash, 1))

  phone.setOnline(true)
  await inStep(phone)
  laptop.setOnline(true)
  await inStep(phone, laptop)
  expect([await amountOf(laptop, id), await amountOf(phone, onLaptop.id)]).toEqual([300, 1])
})

test('renaming an account keeps the balance that was corrected meanwhile', async () => {
  const id = await addAccount(phone, 'Card')
  await inStep(phone, laptop)
  const opened = await phone.run('getAccount', id)
  if (!opened) throw new Error('no account')
  phone.setOnline(false)
  await laptop.run('updateAccount', id, { initialBalance: 500 })
  // Sent later than the new name, the older correction would have to give way.
  await inStep(laptop)
  const { type, currency, initialBalance } = opened
  const renamed = { name: 'Visa', type, currency, initialBalance }
  await phone.run('updateAccount', id, accountPatch(opened, renamed, false))
  phone.setOnline(true)
  await inStep(phone, laptop)
  expect(await phone.run('getAccount', id)).toMatchObject({ name: 'Visa', initialBalance: 500 })
})

test('a month that begins later on another device keeps its limit', async () => {
  const nextMonth = new Date(new Date().getFullYear(), new Date().getMonth() + 1, 1)
  const onLaptop = () => laptop.run('findOrCreateCurrentMonthlyPeriod', nextMonth, PERSONAL_SCOPE)
  laptop.setOnline(false)
  const { id } = await phone.run('findOrCreateCurrentMonthlyPeriod', nextMonth, PERSONAL_SCOPE)
  await phone.run('updateBudgetPeriod', id, { totalLimit: 500 })
  await inStep(phone)
  expect(await onLaptop()).toMatchObject({ id, totalLimit: null })
  laptop.setOnline(true)
  await inStep(phone, laptop)
  expect(await onLaptop()).toMatchObject({ id, totalLimit: 500 })
})

test('an entry from elsewhere stops the deletion of its account', async () => {
  const id = await addAccount(phone, 'Card')
  await inStep(phone, laptop)
  const plan = await phone.run('planAccountDeletion', id)
  if (plan.blockedBy) throw new Error(plan.blockedBy)
  const entry = await laptop.run('createTransaction', expense(id, 100))
  await inStep(phone, laptop)
  await expect(phone.run('deleteAccount', plan)).rejects.toMatchObject({
    name: 'AccountDeletionPlanChangedError',
  })
  expect(await amountOf(laptop, entry.id)).toBe(100)

  const renewed = await phone.run('planAccountDeletion', id)
  expect(renewed).toMatchObject({ transactionIds: [entry.id] })
  if (!renewed.blockedBy) await phone.run('deleteAccount', renewed)
  await inStep(phone, laptop)
  expect(await laptop.run('getAccount', id)).toBeNull()
  expect(await phone.run('refusals')).toEqual([])
})

test('a repeat keeps what was changed offline, though it was posted elsewhere since', async () => {
  const day = 86_400_000
  const { id } = await phone.run('createRecurringTransaction', {
    type: 'expense',
    amount: 800,
    currency: 'EUR',
    accountId: cash,
    rrule: 'FREQ=DAILY',
    nextDate: localDayOf(new Date(Date.now() + day)),
    autoPost: true,
  })
  await inStep(phone, laptop)
  phone.setOnline(false)
  await phone.run('updateRecurringTransaction', id, { amount: 850 })
  await laptop.run('setClock', day)
  await laptop.run('runRecurringCatchUpOnce')
  await inStep(laptop)
  phone.setOnline(true)
  await inStep(phone, laptop)
  await laptop.run('setClock', 0)
  const amount = `SELECT amount FROM recurring_transactions WHERE id = '${id}'`
  expect(await phone.run('query', amount)).toEqual([{ amount: 850 }])
})

test('a transaction moves to a shared budget and back', async () => {
  const { id } = await phone.run('createTransaction', expense(cash, 70))
  const shared = expense(sharedAccount, 70)
  const moved = await phone.run('moveTransactionScope', id, space, shared)
  await inStep(phone, laptop)
  const own = expense(cash, 70)
  const back = await laptop.run('moveTransactionScope', moved.id, PERSONAL_SCOPE, own)
  await inStep(phone, laptop)
  const live = `SELECT id FROM transactions WHERE amount = 70 AND deleted_at IS NULL`
  expect(await phone.run('query', live)).toEqual([{ id: back.id }])
  expect(await phone.run('refusals')).toEqual([])
})

test('what both devices post is there once, as it was corrected on one', async () => {
  const day = 86_400_000
  const repeat = {
    amount: 900,
    currency: 'EUR',
    accountId: cash,
    rrule: 'FREQ=DAILY',
    nextDate: localDayOf(new Date(Date.now() + day)),
    autoPost: true,
  }
  const rent = { ...repeat, type: 'expense' } as const
  const share = { ...repeat, type: 'contribution', targetAccountId: sharedAccount } as const
  const { id: rentId } = await phone.run('createRecurringTransaction', rent)
  await phone.run('createRecurringTransaction', share)
  await inStep(phone, laptop)

  laptop.setOnline(false)
  const post = async (device: Device) => {
    await device.run('setClock', day)
    await device.run('runRecurringCatchUpOnce')
    return amounts(device)
  }
  const amounts = async (device: Device) => {
    const rows = await device.run(
      'query',
      `SELECT id, amount FROM transactions WHERE amount IN (900, 950) ORDER BY amount`,
    )
    return rows.map(({ amount }) => amount)
  }
  expect(await post(phone)).toEqual([900, 900, 900])
  const [posted] = await phone.run(
    'query',
    `SELECT id FROM transactions WHERE recurring_id = '${rentId}'`,
  )
  await phone.run('updateTransaction', String(posted?.id), { amount: 950 })
  await inStep(phone)
  expect(await post(laptop)).toEqual([900, 900, 900])
  laptop.setOnline(true)
  await inStep(phone, laptop)
  expect(await amounts(laptop)).toEqual([900, 900, 950])
  expect(await laptop.run('refusals')).toEqual([])
  for (const device of [phone, laptop]) await device.run('setClock', 0)
})

test('a refused write leaves both devices, and stays in the journal', async () => {
  const rejected = [{ index: 0, table: 'transactions', id: 'x', code: '23503', message: 'no' }]
  const body = { applied: 0, skipped: [], rejected }
  service.control.fault({ path: API_PATHS.crud, status: 200, body })
  const { id } = await phone.run('createTransaction', expense(cash, 5))
  await inStep(phone, laptop)
  await eventually(async () => expect(await amountOf(phone, id)).toBeUndefined())
  expect(await phone.run('refusals')).toMatchObject([{ code: '23503', op: 'put' }])
})

test('writes that the service refuses alone are journalled one by one', async () => {
  const body = { message: ['bad'] }
  service.control.fault({ path: API_PATHS.crud, status: 400, body, times: 3 })
  laptop.setOnline(false)
  const { id } = await laptop.run('createTransaction', expense(cash, 6))
  await laptop.run('updateTransaction', id, { amount: 7 })
  laptop.setOnline(true)
  await inStep(phone, laptop)
  await eventually(async () => expect(await amountOf(laptop, id)).toBeUndefined())
  expect(await laptop.run('refusals')).toMatchObject([
    { rowId: id, op: 'put', code: 'validation' },
    { rowId: id, op: 'patch', code: 'validation' },
  ])
})

test('an upload cut off by the end of the app is finished after its restart', async () => {
  service.control.fault({ path: API_PATHS.crud, answer: 'silent' })
  const { id } = await phone.run('createTransaction', expense(cash, 8))
  await eventually(async () =>
    expect(service.control.rows({ table: 'transactions' })).toContainEqual(
      expect.objectContaining({ id }),
    ),
  )
  expect(await phone.restart()).toBe('local')
  await inStep(phone, laptop)
  expect(await amountOf(laptop, id)).toBe(8)
})

test('expired tokens and a broken stream are got over', async () => {
  service.control.expireAccessTokens()
  service.control.breakStreams()
  const { id } = await phone.run('createTransaction', expense(cash, 9))
  await inStep(phone, laptop)
  expect(await amountOf(laptop, id)).toBe(9)
})

test('a clock set back by a day hides no change', async () => {
  const { id } = await phone.run('createTransaction', expense(cash, 10))
  await inStep(phone, laptop)
  await laptop.run('setClock', -86_400_000)
  await laptop.run('updateTransaction', id, { amount: 11 })
  await inStep(phone, laptop)
  await phone.run('updateTransaction', id, { amount: 12 })
  await inStep(phone, laptop)
  expect(await amountOf(laptop, id)).toBe(12)
  expect(await laptop.run('requestSync')).toEqual({ kind: 'synced' })
  await laptop.run('setClock', 0)
})
