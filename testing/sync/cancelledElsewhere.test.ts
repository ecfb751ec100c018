import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { localDayOf } from '@/i18n'
import { type Service, startService } from '../service/server'
import { eventually, inStep, openTwoDevices, PASSWORD } from './household'
import type { Device } from './openDevice'

// Ann's phone posts what her repeats owe, and hears only later what became of them on her laptop.

let service: Service
let home: Awaited<ReturnType<typeof openTwoDevices>>

vi.setConfig({ testTimeout: 180_000, hookTimeout: 180_000 })

beforeEach(async () => {
  service = await startService({ rateDays: 1 })
  home = await openTwoDevices(service)
})

afterEach(async () => {
  await Promise.all([home.phone.close(), home.laptop.close()])
  await service.close()
})

const DAY = 86_400_000

/** Once a month, from so many days after today. */
function monthlyIn(days: number) {
  const day = new Date(Date.now() + days * DAY)
  return { rrule: `FREQ=MONTHLY;BYMONTHDAY=${day.getDate()}`, nextDate: localDayOf(day) }
}

/** Adds a repeat that is due tomorrow, an expense or a contribution; gives its id. */
async function addRepeat(amount: number, targetAccountId: string | null = null): Promise<string> {
  const type = targetAccountId ? 'contribution' : 'expense'
  const money = { type, amount, currency: 'EUR', accountId: home.cash, targetAccountId } as const
  const repeat = { ...money, ...monthlyIn(1), autoPost: true }
  return (await home.phone.run('createRecurringTransaction', repeat)).id
}

/** The amounts of all entries, with both halves of each contribution. */
async function entriesOn(device: Device) {
  const live = 'SELECT amount FROM transactions WHERE deleted_at IS NULL ORDER BY amount'
  return (await device.run('query', live)).map(({ amount }) => amount)
}

const expectOn = (device: Device, amounts: number[]) =>
  eventually(async () => expect(await entriesOn(device)).toEqual(amounts))

type Step = (phone: Device) => unknown

/** Has the user come back to a device that has run on meanwhile. */
async function wakeAfter(device: Device, ms: number): Promise<void> {
  await device.run('setClock', ms)
  await device.run('comeToFront')
}

const signInAgain: Step = (phone) => phone.run('signIn', 'ann@kavro.test', PASSWORD)
const startNextDay = (phone: Device) => phone.restart({ DEVICE_CLOCK: String(DAY) })

test.each<[string, { leave: Step; wakeUp: Step; comeBack: Step }]>([
  [
    'is started without a signal',
    {
      leave: (phone) => phone.setOnline(false),
      wakeUp: startNextDay,
      comeBack: (phone) => phone.setOnline(true),
    },
  ],
  [
    'is started signed out',
    { leave: (phone) => phone.run('signOut'), wakeUp: startNextDay, comeBack: signInAgain },
  ],
  [
    'runs on signed out',
    {
      leave: (phone) => phone.run('signOut'),
      wakeUp: (phone) => wakeAfter(phone, DAY),
      comeBack: signInAgain,
    },
  ],
])(
  'a phone that %s posts, and takes back what had been cancelled',
  async (_, { leave, wakeUp, comeBack }) => {
    const { phone, laptop, sharedAccount } = home
    const deleted = await addRepeat(1)
    const deletedContribution = await addRepeat(2, sharedAccount)
    const moved = await addRepeat(3)
    const postponed = await addRepeat(4)
    const deletedToo = await addRepeat(5)
    const dearer = await addRepeat(6)
    await addRepeat(7, sharedAccount)
    await inStep(phone, laptop)

    await leave(phone)
    for (const id of [deleted, deletedContribution, deletedToo]) {
      await laptop.run('softDeleteRecurringTransaction', id)
    }
    await laptop.run('updateRecurringTransaction', moved, monthlyIn(5))
    await laptop.run('updateRecurringTransaction', postponed, { nextDate: monthlyIn(40).nextDate })
    await laptop.run('updateRecurringTransaction', dearer, { amount: 60 })
    await eventually(async () => expect(await laptop.run('uploadQueueCount')).toBe(0))

    await wakeUp(phone)
    await expectOn(phone, [1, 2, 2, 3, 4, 5, 6, 7, 7])
    const posted = `SELECT id FROM transactions WHERE recurring_id = '${deletedToo}'`
    const [entry] = await phone.run('query', posted)
    await phone.run('updateTransaction', String(entry?.id), { note: 'Paid all the same' })

    await comeBack(phone)
    await expectOn(laptop, [5, 6, 7, 7])
    await inStep(phone, laptop)
    expect(await phone.run('refusals')).toEqual([])
  },
)

test('what another device had posted before a repeat was cancelled stays', async () => {
  const { phone, laptop } = home
  const deleted = await addRepeat(1)
  const moved = await addRepeat(2)
  await inStep(phone, laptop)

  phone.setOnline(false)
  await wakeAfter(laptop, DAY)
  await expectOn(laptop, [1, 2])
  await laptop.run('softDeleteRecurringTransaction', deleted)
  await laptop.run('updateRecurringTransaction', moved, monthlyIn(5))
  await phone.restart({ DEVICE_CLOCK: String(2 * DAY) })
  await expectOn(phone, [1, 2])

  phone.setOnline(true)
  await inStep(phone, laptop)
  expect(await phone.run('runRecurringCatchUpOnce')).toMatchObject({ posted: 0 })
  await inStep(phone, laptop)
  expect(await entriesOn(laptop)).toEqual([1, 2])
})

/** Waits until the phone has sent all, though it hears nothing yet; then its user closes the app. */
async function sendUnheard(phone: Device): Promise<void> {
  service.control.holdStreams()
  phone.setOnline(true)
  await eventually(async () => expect(await phone.run('uploadQueueCount')).toBe(0))
}

/** Waits until the phone, started anew, has judged what it had posted. */
async function judge({ phone, laptop }: typeof home): Promise<void> {
  service.control.releaseStreams()
  await phone.restart({ DEVICE_CLOCK: String(2 * DAY) })
  await eventually(async () =>
    expect(await phone.run('query', 'SELECT id FROM unheard_postings')).toEqual([]),
  )
  await inStep(phone, laptop)
  for (const device of [phone, laptop]) expect(await device.run('refusals')).toEqual([])
}

test('what was posted for a repeat whose amount had changed elsewhere stays', async () => {
  const { phone, laptop, sharedAccount } = home
  const changed = [await addRepeat(1), await addRepeat(2, sharedAccount)]
  await inStep(phone, laptop)

  phone.setOnline(false)
  for (const id of changed) await laptop.run('updateRecurringTransaction', id, { amount: 9 })
  await inStep(laptop)
  await startNextDay(phone)
  await expectOn(phone, [1, 2, 2])
  await sendUnheard(phone)

  // It moves the repeats past the day.
  await wakeAfter(laptop, DAY)
  await expectOn(laptop, [9, 9, 9])
  await eventually(async () => expect(await laptop.run('uploadQueueCount')).toBe(0))
  await judge(home)
  expect(await entriesOn(laptop)).toEqual([1, 2, 2])
})

/** Where a day begins before all others: there it is tomorrow already by this evening. */
const startFarEast = (laptop: Device) => {
  const untilEvening = new Date().setHours(22, 0, 0, 0) - Date.now()
  return laptop.restart({ TZ: 'Pacific/Kiritimati', DEVICE_CLOCK: String(untilEvening) })
}

test.each<[string, Step]>([
  ['one', (laptop) => wakeAfter(laptop, DAY)],
  ['one where the day began earlier', startFarEast],
])(
  'what both devices have posted stays, though the repeat was then ended or moved on %s',
  async (_, begin) => {
    const { phone, laptop, sharedAccount } = home
    const ended = [await addRepeat(1), await addRepeat(2, sharedAccount)]
    const moved = [await addRepeat(3), await addRepeat(4, sharedAccount)]
    await inStep(phone, laptop)

    phone.setOnline(false)
    laptop.setOnline(false)
    await begin(laptop)
    await expectOn(laptop, [1, 2, 2, 3, 4, 4])
    for (const id of ended) await laptop.run('softDeleteRecurringTransaction', id)
    for (const id of moved) await laptop.run('updateRecurringTransaction', id, monthlyIn(5))
    await phone.restart({ DEVICE_CLOCK: String(2 * DAY) })
    await expectOn(phone, [1, 2, 2, 3, 4, 4])
    await sendUnheard(phone)

    laptop.setOnline(true)
    await eventually(async () => expect(await laptop.run('uploadQueueCount')).toBe(0))
    await judge(home)
    expect(await entriesOn(laptop)).toEqual([1, 2, 2, 3, 4, 4])
  },
)
