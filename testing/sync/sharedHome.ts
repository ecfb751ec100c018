import type { Service } from '../service/server'
import { openSharedBudget, PASSWORD, signedIn, visitSharedBudget } from './household'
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

  const { spaceId, sharedAccount } = await openSharedBudget(phone.device)
  await invite(spaceId, phone.device, tablet.device)
  await visitSharedBudget(tablet.device, spaceId)
  return { ann, ben, places, spaceId, sharedAccount }
}

export async function invite(spaceId: string, owner: Device, guest: Device): Promise<void> {
  const { code } = await owner.run('createInvite', spaceId)
  await guest.run('acceptInvite', { code, displayName: 'Ben' })
}
