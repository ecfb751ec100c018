import { randomUUID } from 'node:crypto'
import { expect, vi } from 'vitest'
import type { NewTransaction } from '@/data/access/transactions'
import type { Service } from '../service/server'
import { type Device, openDevice } from './openDevice'

export const PASSWORD = 'long enough'

/** Opens a device that is signed in and has everything of the account. */
export async function signedIn(
  service: Service,
  name: string,
  email: string,
  settings?: Record<string, string>,
): Promise<Device> {
  const device = await openDevice(service, name, settings)
  await device.run('signIn', email, PASSWORD)
  await eventually(async () => expect(await device.run('listAccountGroups')).toHaveLength(1))
  return device
}

/** Ann's phone and laptop, an account of hers to pay from, and a budget that she may share. */
export async function openTwoDevices(service: Service) {
  const email = 'ann@kavro.test'
  service.control.createAccount({ email, password: PASSWORD })
  const phone = await signedIn(service, 'phone', email)
  const laptop = await signedIn(service, 'laptop', email)
  const cash = await addAccount(phone, 'Cash')
  return { phone, laptop, cash, ...(await openSharedBudget(phone)) }
}

/** Opens a budget that others may join; gives its id and its first account's. */
export async function openSharedBudget(owner: Device) {
  const spaceId = randomUUID()
  const budget = { id: spaceId, name: 'Home', currency: 'EUR', displayName: 'Ann' }
  await owner.run('createSpace', budget)
  await visitSharedBudget(owner, spaceId)
  const sharedAccount = await eventually(async () => {
    const ofBudget = `SELECT id FROM accounts WHERE space_id = '${spaceId}'`
    const [account] = await owner.run('query', ofBudget)
    expect(account).toBeDefined()
    return String(account?.id)
  })
  return { spaceId, sharedAccount }
}

/** Whoever opens a shared budget for the first time has the app get it ready. */
export async function visitSharedBudget(device: Device, spaceId: string): Promise<void> {
  await eventually(async () =>
    expect(await device.run('query', 'SELECT id FROM spaces')).toHaveLength(1),
  )
  await device.run('chooseScope', { kind: 'space', spaceId })
  await device.run('chooseScope', { kind: 'personal' })
}

/** Waits until a check passes; gives its result. */
export const eventually = <Result>(check: () => Promise<Result>): Promise<Result> =>
  vi.waitFor(check, { timeout: 15_000, interval: 50 })

/** Waits until everything has been sent, and all devices hold the same. */
export const inStep = (...devices: Device[]): Promise<void> =>
  eventually(async () => {
    for (const device of devices) expect(await device.run('uploadQueueCount')).toBe(0)
    const [first, ...others] = await Promise.all(devices.map((device) => device.run('contents')))
    for (const other of others) expect(other).toEqual(first)
  })

/** Adds a cash account to a device's personal budget; gives its id. */
export async function addAccount(device: Device, name: string, currency = 'EUR'): Promise<string> {
  const [group] = await device.run('listAccountGroups')
  if (!group) throw new Error('no group to put the account into')
  const account = { groupId: group.id, name, type: 'cash', currency } as const
  return (await device.run('createAccount', account)).id
}

export const expense = (accountId: string, amount: number): NewTransaction => ({
  type: 'expense',
  amount,
  currency: 'EUR',
  fxRate: '1',
  accountId,
  date: new Date(),
})
