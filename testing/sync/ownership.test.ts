import { randomUUID } from 'node:crypto'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { type Service, startService } from '../service/server'
import { addAccount, eventually, expense, inStep, PASSWORD, signedIn } from './household'
import { type Device, openDevice } from './openDevice'

// Whose data a device holds, through sign-ins, sign-outs and erasures.

let service: Service
const opened: Device[] = []

vi.setConfig({ testTimeout: 180_000, hookTimeout: 180_000 })

beforeAll(async () => {
  service = await startService({ rateDays: 1 })
})
afterEach(async () => {
  service.control.clearFaults()
  await Promise.all(opened.splice(0).map((device) => device.close()))
})
afterAll(() => service.close())

function newAccount(): string {
  const email = `${randomUUID()}@kavro.test`
  service.control.createAccount({ email, password: PASSWORD })
  return email
}

async function unsigned(name: string): Promise<Device> {
  const device = await openDevice(service, name)
  opened.push(device)
  return device
}

async function member(
  name: string,
  email: string,
  settings?: Record<string, string>,
): Promise<Device> {
  const device = await signedIn(service, name, email, settings)
  opened.push(device)
  return device
}

/** For devices that lose answers: their deadlines leave a busy machine the time to ask again. */
const PATIENT = { DEVICE_SPEED: '3' }

const namesOn = async (device: Device) =>
  (await device.run('query', 'SELECT name FROM accounts ORDER BY name')).map(({ name }) => name)

test('what was entered before the account was made goes with its owner', async () => {
  const phone = await unsigned('phone')
  const cash = await addAccount(phone, 'Cash')
  await phone.run('createTransaction', expense(cash, 100))
  const email = newAccount()
  expect(await phone.run('signIn', email, PASSWORD)).toBe('signed-in')
  const laptop = await member('laptop', email)
  await inStep(phone, laptop)
  expect(await laptop.run('query', 'SELECT amount FROM transactions')).toEqual([{ amount: 100 }])
  expect(await phone.run('refusals')).toEqual([])
  expect((await laptop.run('contents')).categories).toHaveLength(28)
})

/** A device in the currency of its account-to-be. */
async function inEuros(name: string): Promise<Device> {
  const device = await unsigned(name)
  await device.run('updateUserSettings', { mainCurrency: 'EUR' })
  return device
}

/** Limits the month, and plans the same sum for one of its categories. */
async function planMonth(device: Device, amount: number, category: string): Promise<void> {
  const id = async (table: string, where = 'true') =>
    String((await device.run('query', `SELECT id FROM ${table} WHERE ${where}`))[0]?.id)
  const budgetPeriodId = await id('budget_periods')
  const categoryId = await id('categories', `name = '${category}'`)
  await device.run('updateBudgetPeriod', budgetPeriodId, { totalLimit: amount })
  const plan = { budgetPeriodId, categoryId, plannedAmount: amount, kind: 'fixed' } as const
  await device.run('createBudgetAllocation', plan)
}

test.each([
  ['no limit yet', null, { total_limit: 50_000, planned: '50000' }],
  ['a limit of its own', 30_000, { total_limit: 30_000, planned: '30000,50000' }],
])('a budget made without an account joins a month with %s', async (_, accounts, joined) => {
  const email = newAccount()
  const laptop = await member('laptop', email)
  await eventually(() => laptop.run('findOrCreateCurrentMonthlyPeriod', new Date()))
  if (accounts) await planMonth(laptop, accounts, 'Groceries')
  await inStep(laptop)
  const phone = await inEuros('phone')
  await planMonth(phone, 50_000, 'Transport')
  await phone.run('signIn', email, PASSWORD, 'keep')
  await inStep(phone, laptop)
  const budget = `SELECT total_limit, (SELECT group_concat(planned_amount) FROM
    (SELECT planned_amount FROM budget_allocations ORDER BY planned_amount)) AS planned
    FROM budget_periods`
  expect(await laptop.run('query', budget)).toEqual([joined])
})

test.each([
  ['keep', ['Cash', 'From the other device']],
  ['replace', ['From the other device']],
] as const)('an account with data of its own: %s what the device holds', async (answer, names) => {
  const email = newAccount()
  const laptop = await member('laptop', email)
  await addAccount(laptop, 'From the other device')
  await inStep(laptop)
  const phone = await inEuros('phone')
  await addAccount(phone, 'Cash')
  expect(await phone.run('signIn', email, PASSWORD, answer)).toBe('choice')
  await eventually(async () => expect(await namesOn(phone)).toEqual(names))
  await inStep(phone, laptop)
})

test('data entered after a sign-out that came before the first download is not lost', async () => {
  const email = newAccount()
  const phone = await unsigned('phone')
  service.control.holdStreams()
  await phone.run('signIn', email, PASSWORD)
  expect(await phone.run('outcome')).toBe('awaiting-account')
  await phone.run('signOut')
  service.control.releaseStreams()
  expect(await phone.run('outcome')).toBe('local')
  await addAccount(phone, 'Entered meanwhile')
  expect(await phone.restart()).toBe('local')

  await phone.run('signIn', email, PASSWORD)
  expect(await namesOn(phone)).toEqual(['Entered meanwhile'])
  expect(await phone.restart()).toBe('local')
  const laptop = await member('laptop', email)
  await inStep(phone, laptop)
  expect(await namesOn(laptop)).toEqual(['Entered meanwhile'])
})

test('the next user of a device sees nothing of the last one', async () => {
  const [ann, ben] = [newAccount(), newAccount()]
  const phone = await member('phone', ann)
  await addAccount(phone, 'Ann’s')
  await inStep(phone)
  phone.setOnline(false)
  await addAccount(phone, 'Not sent')
  await phone.run('signOut')
  phone.setOnline(true)

  expect(await phone.run('signIn', ben, PASSWORD)).toBe('unsent')
  expect(await namesOn(phone)).toHaveLength(2)
  expect(await phone.run('signIn', ann, PASSWORD)).toBe('signed-in')
  await inStep(phone)
  await phone.run('signOut')
  expect(await phone.run('signIn', ben, PASSWORD)).toBe('signed-in')
  await eventually(async () => expect(await phone.run('listAccountGroups')).toHaveLength(1))
  expect(await namesOn(phone)).toEqual([])
})

test('an erasure of personal data reaches a device with unsent writes, and both go on, also when its answer was lost', async () => {
  const email = newAccount()
  const phone = await member('phone', email, PATIENT)
  const laptop = await member('laptop', email)
  await addAccount(phone, 'Erased')
  await inStep(phone, laptop)
  laptop.setOnline(false)
  await addAccount(laptop, 'Too late')

  service.control.fault({ path: '/account/personal-data', answer: 'lost' })
  // The connection is gone for a while: asked before the erasure, but not at once after it.
  const path = '/account/personal-epoch'
  service.control.fault({ path, delayMs: 1 })
  service.control.fault({ path, answer: 'lost', times: 2 })
  service.control.holdStreams()
  const erasing = phone.run('erasePersonalData', PASSWORD)
  await eventually(async () => expect(service.control.faultsLeft()).toBe(0))
  service.control.releaseStreams()
  await erasing
  await addAccount(phone, 'Fresh start')
  laptop.setOnline(true)
  await inStep(phone, laptop)
  expect(await namesOn(laptop)).toEqual(['Fresh start'])
  expect(await laptop.run('refusals')).toMatchObject([
    { tableName: 'accounts', code: 'personal_erased', payload: 'null' },
  ])
})

test('a deleted account leaves no device behind with its data', async () => {
  const email = newAccount()
  const phone = await member('phone', email, PATIENT)
  const laptop = await member('laptop', email)
  await addAccount(phone, 'Gone')
  await inStep(phone, laptop)
  const spaceId = randomUUID()
  await phone.run('createSpace', {
    id: spaceId,
    name: 'Home',
    currency: 'EUR',
    displayName: 'Ann',
  })
  for (const device of [phone, laptop]) {
    await eventually(async () =>
      expect(await device.run('query', 'SELECT id FROM spaces')).toHaveLength(1),
    )
    await device.run('chooseScope', { kind: 'space', spaceId }, 'Home')
  }
  const ids = [spaceId, String(await phone.run('owner'))]
  // The phone hears of its own deletion only by chance: by another call, or by the sync before it.
  service.control.fault({ path: '/account', answer: 'lost' })
  service.control.fault({ path: '/account/personal-epoch', answer: 'silent' })
  const erasing = phone.run('eraseUserAccount', PASSWORD)
  await eventually(async () => expect(service.control.faultsLeft()).toBe(0))
  await expect(phone.run('createInvite', spaceId)).rejects.toThrow()
  await erasing
  service.control.breakStreams()
  for (const device of [phone, laptop]) {
    await eventually(async () => expect(await device.run('owner')).toBeNull())
    await device.run('acknowledgeAccountDeleted')
    const notes = JSON.stringify(await device.run('notes'))
    expect(['Home', ...ids].filter((text) => notes.includes(text))).toEqual([])
    expect(await device.restart()).toBe('local')
    expect(await namesOn(device)).toEqual([])
  }
})
