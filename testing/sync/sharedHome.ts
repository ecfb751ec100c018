import { randomUUID } from 'node:crypto'
import { expect } from 'vitest'
import { PERSONAL_SCOPE } from '@/data/scope/scope'
import type { Service } from '../service/server'
import { eventually, PASSWORD, signedIn } from './household'
import type { Device } from './openDevice'

export type Person = { email: string; id: string }
export type Place = { name: string; device: Device; user: Person }

/** Ann with two devices and Ben with one, who share a budget. */
export async function openSharedHome(service: Service) {
  const person = (name: string): Person => {
    const email = `${name}@kavro.test`
    return { email, id: service.control.createAccount({ email, password: PASSWORD }).id }
  }
  const ann = person('ann')
  const ben = person('ben')
  const place = async (name: string, user: Person): Promise<Place> => {
    return { name, user, device: await signedIn(service, name, user.email) }
  }
  const phone = await place('phone', ann)
  const tablet = await place('tablet', ben)
  const places = [phone, await place('laptop', ann), tablet]

  const spaceId = randomUUID()
  const space = { id: spaceId, name: 'Home', currency: 'EUR', displayName: 'Ann' }
  await phone.device.run('createSpace', space)
  await invite(spaceId, phone.device, tablet.device)
  for (const { device } of [phone, tablet]) {
    await eventually(async () =>
      expect(await device.run('query', 'SELECT id FROM spaces')).toHaveLength(1),
    )
    await device.run('chooseScope', { kind: 'space', spaceId })
    await device.run('chooseScope', PERSONAL_SCOPE)
  }
  return { ann, ben, places, spaceId }
}

export async function invite(spaceId: string, owner: Device, guest: Device): Promise<void> {
  const { code } = await owner.run('createInvite', spaceId)
  await guest.run('acceptInvite', { code, displayName: 'Ben' })
}
