import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import { localDayOf } from '@/i18n'
import { type Service, startService } from '../service/server'
import { addAccount, eventually, inStep, PASSWORD } from './household'
import { type Device, openDevice } from './openDevice'
import { invite, openSharedHome } from './sharedHome'

// Ann's laptop sleeps for months, while her phone changes what both of them post by themselves.

const MONTHS = 120 * 86_400_000
/** Its waits are as long as for users, so that even a busy machine connects within them. */
const MONTHS_LATER = { DEVICE_CLOCK: String(MONTHS), DEVICE_SPEED: '1' }

let service: Service
let phone: Device
let laptop: Device
/** Ben's, with whom Ann shares a budget. */
let guest: Device
let closeAll: () => Promise<unknown>
let answer: { spaceId: string; fromAccountId: string; targetAccountId: string }

vi.setConfig({ testTimeout: 180_000, hookTimeout: 180_000 })

beforeAll(async () => {
  service = await startService({ rateDays: 1 })
  const { places, spaceId, sharedAccount } = await openSharedHome(service)
  const [first, second, third] = places
  if (!first || !second || !third) throw new Error('a device is missing')
  phone = first.device
  laptop = second.device
  guest = third.device
  closeAll = () => Promise.all(places.map(({ device }) => device.close()))
  const fromAccountId = await addAccount(phone, 'Cash')
  answer = { spaceId, fromAccountId, targetAccountId: sharedAccount }
})

/** A laptop that still lived in the last test's months would post what this one plans for them. */
beforeEach(async () => {
  laptop.setOnline(true)
  await laptop.restart({ DEVICE_SPEED: '1' })
  await inStep(phone, laptop)
})

afterAll(async () => {
  await closeAll()
  await service.close()
})

const agreeOn = (amountMinor: number) =>
  phone.run('saveContributionAgreement', { ...answer, amountMinor, today: new Date() })

/** An expense of 800 on each 1st; gives its id. */
async function addRent(): Promise<string> {
  const now = new Date()
  const rent = {
    type: 'expense',
    amount: 800,
    currency: 'EUR',
    accountId: answer.fromAccountId,
    rrule: 'FREQ=MONTHLY;BYMONTHDAY=1',
    nextDate: localDayOf(new Date(now.getFullYear(), now.getMonth() + 1, 1)),
    autoPost: true,
  } as const
  return (await phone.run('createRecurringTransaction', rent)).id
}

function monthsAway(): number {
  const now = new Date()
  const then = new Date(now.getTime() + MONTHS)
  return (then.getFullYear() - now.getFullYear()) * 12 + then.getMonth() - now.getMonth()
}

/** The amounts of everything that was posted, on either side of a contribution. */
const posted = async (device: Device) =>
  (await device.run('query', 'SELECT amount FROM transactions')).map(({ amount }) => amount)

test.each<[string, () => Promise<unknown>]>([
  ['is started', () => laptop.restart(MONTHS_LATER)],
  [
    'wakes up',
    async () => {
      await laptop.run('setClock', MONTHS)
      await laptop.run('comeToFront')
    },
  ],
])('a laptop that %s posts nothing that has ended since', async (_, wakeUp) => {
  const rentId = await addRent()
  await agreeOn(300)
  await inStep(phone, laptop)

  // The laptop takes itself for connected, but hears nothing.
  service.control.holdStreams()
  await phone.run('softDeleteRecurringTransaction', rentId)
  await agreeOn(0)
  await eventually(async () => expect(await phone.run('uploadQueueCount')).toBe(0))
  await wakeUp()
  service.control.releaseStreams()
  await inStep(phone, laptop)
  expect(await laptop.run('runRecurringCatchUpOnce')).toMatchObject({ posted: 0 })
  expect(await posted(laptop)).toEqual([])
})

test('a laptop started offline posts its repeats, and contributions once it knows the amount', async () => {
  await addRent()
  await agreeOn(300)
  await inStep(phone, laptop)
  laptop.setOnline(false)
  await agreeOn(500)

  await laptop.restart({ ...MONTHS_LATER, DEVICE_SPEED: '10' })
  const months = monthsAway()
  await eventually(async () => expect(await posted(laptop)).toEqual(Array(months).fill(800)))

  laptop.setOnline(true)
  await eventually(async () => {
    const contributions = (await posted(phone)).filter((amount) => amount !== 800)
    expect(contributions).toEqual(Array(2 * months).fill(500))
  })
})

test('a new device posts what is due as soon as it has the account', async () => {
  const rentId = await addRent()
  await inStep(phone)
  const tablet = await openDevice(service, 'tablet', MONTHS_LATER)
  try {
    await tablet.run('signIn', 'ann@kavro.test', PASSWORD)
    const rents = `SELECT id FROM transactions WHERE recurring_id = '${rentId}'`
    await eventually(async () =>
      expect(await tablet.run('query', rents)).toHaveLength(monthsAway()),
    )
  } finally {
    await tablet.close()
  }
})

test('a member who comes back after months is reminded of nothing from before', async () => {
  const { spaceId, targetAccountId } = answer
  const { id } = await guest.run(
    'createRecurringTransaction',
    {
      type: 'expense',
      amount: 20,
      currency: 'EUR',
      accountId: targetAccountId,
      rrule: 'FREQ=DAILY',
      nextDate: localDayOf(new Date()),
    },
    { scope: { kind: 'space', spaceId } },
  )
  await inStep(guest)
  await guest.run('leaveSpace', spaceId)
  await guest.restart(MONTHS_LATER)
  expect(await guest.run('requestSync')).toEqual({ kind: 'synced' })
  const backOn = localDayOf(new Date(Date.now() + MONTHS))
  await invite(spaceId, phone, guest)
  const stillDue = `SELECT next_date < '${backOn}' AS due FROM recurring_transactions WHERE id = '${id}'`
  await eventually(async () => expect(await guest.run('query', stillDue)).toEqual([{ due: 0 }]))
})

test.each([
  [
    'removed from a shared budget',
    () => ({
      device: guest,
      accountId: answer.targetAccountId,
      scope: { kind: 'space', spaceId: answer.spaceId } as const,
      lose: async () => phone.run('revokeMember', answer.spaceId, String(await guest.run('owner'))),
    }),
  ],
  [
    'whose budget was erased elsewhere',
    () => ({
      device: laptop,
      accountId: answer.fromAccountId,
      scope: PERSONAL_SCOPE,
      lose: () => phone.run('erasePersonalData', PASSWORD),
    }),
  ],
])('someone %s finds no refusals of what their device has posted', async (_, place) => {
  const { device, accountId, scope, lose } = place()
  await device.restart()
  const weekly = {
    type: 'expense',
    amount: 7,
    currency: 'EUR',
    accountId,
    rrule: 'FREQ=WEEKLY;BYDAY=MO',
    nextDate: localDayOf(new Date()),
    autoPost: true,
  } as const
  await device.run('createRecurringTransaction', weekly, { scope })
  await inStep(device)
  device.setOnline(false)
  // The guest is a member from a few months on.
  await device.restart({ DEVICE_CLOCK: String(2 * MONTHS), DEVICE_SPEED: '10' })
  const weeks = async () => (await posted(device)).filter((amount) => amount === 7).length
  await eventually(async () => expect(await weeks()).toBeGreaterThan(10))

  await lose()
  device.setOnline(true)
  await eventually(async () => expect(await weeks()).toBe(0))
  expect(await device.run('refusals')).toEqual([])
})
