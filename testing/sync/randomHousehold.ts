import { randomUUID } from 'node:crypto'
import { expect } from 'vitest'
import { API_PATHS } from '@/core'
import type { TransactionRecord } from '@/data/schema/records'
import { PERSONAL_SCOPE, type Scope } from '@/data/scope/scope'
import type { Service } from '../service/server'
import type { Chance } from './chance'
import { addAccount, eventually, expense, inStep, PASSWORD, signedIn } from './household'
import type { Device } from './openDevice'

type Person = { email: string; id: string }
type Place = { name: string; device: Device; user: Person }

/** An expense as its latest edit left it, on whichever device. */
type Written = Pick<TransactionRecord, 'id' | 'updatedAt'> & {
  /** Several when edits on different devices bear the same moment: any of them may win. */
  amounts: number[]
  /** Whose budget it is in; null for the shared one. */
  ownerId: string | null
  /** Deleted or moved away, so that its amount no longer matters. */
  gone: boolean
}

/** Ann with two devices and Ben with one, who share a budget. */
export async function openHousehold(service: Service, chance: Chance) {
  const { control } = service
  const person = (name: string): Person => {
    const email = `${name}@kavro.test`
    return { email, id: control.createAccount({ email, password: PASSWORD }).id }
  }
  const ann = person('ann')
  const ben = person('ben')
  const place = async (name: string, user: Person): Promise<Place> => {
    return { name, user, device: await signedIn(service, name, user.email) }
  }
  const phone = await place('phone', ann)
  const tablet = await place('tablet', ben)
  const places = [phone, await place('laptop', ann), tablet]
  const home = await shareBudget(phone.device, tablet.device)

  const written = new Map<string, Written>()
  /** All that the journals of refusals have said, also those of devices since wiped. */
  let journal = ''

  // ---- What can happen -----------------------------------------------------------------------

  async function create({ device, user }: Place): Promise<void> {
    const scope = chance.oneOf([PERSONAL_SCOPE, home])
    const accountId = await accountIn(device, scope)
    if (accountId) await add(device, user, scope, accountId)
  }

  async function add(device: Device, user: Person, scope: Scope, accountId: string): Promise<void> {
    const input = expense(accountId, someAmount())
    const row = await device.run('createTransaction', input, { scope })
    const ownerId = scope.kind === 'personal' ? user.id : null
    note(row, ownerId)
  }

  const note = ({ id, amount, updatedAt }: TransactionRecord, ownerId: string | null) =>
    written.set(id, { id, amounts: [amount], updatedAt, ownerId, gone: false })

  async function edit({ device }: Place): Promise<void> {
    const row = await someRow(device)
    if (!row) return
    const changed = await device.run('updateTransaction', row.id, { amount: someAmount() })
    const { amount, updatedAt } = changed
    if (updatedAt > row.updatedAt) Object.assign(row, { amounts: [amount], updatedAt })
    else if (updatedAt.getTime() === row.updatedAt.getTime()) row.amounts.push(amount)
  }

  async function remove({ device }: Place): Promise<void> {
    const row = await someRow(device)
    if (!row) return
    row.gone = true
    await device.run('softDeleteTransaction', row.id)
  }

  async function move({ device, user }: Place): Promise<void> {
    const row = await someRow(device, `AND user_id = '${await device.run('owner')}'`)
    const target = row?.ownerId ? home : PERSONAL_SCOPE
    const accountId = row && (await accountIn(device, target))
    if (!accountId) return
    row.gone = true
    const input = expense(accountId, someAmount())
    const moved = await device.run('moveTransactionScope', row.id, target, input)
    const ownerId = target.kind === 'personal' ? user.id : null
    note(moved, ownerId)
  }

  const changeNetwork = async ({ device }: Place) => device.setOnline(chance.isLikely(0.6))

  const changeClock = ({ device }: Place) =>
    device.run('setClock', chance.oneOf([0, 0, -90_000, -7_200_000, 600_000]))

  async function restart({ device }: Place): Promise<void> {
    expect(await device.restart()).not.toBe('unresolved')
  }

  async function troubleService(): Promise<void> {
    const path = chance.oneOf([API_PATHS.crud, '/write-checkpoint2.json', '/sync/stream'])
    const status = chance.oneOf([400, 401, 413, 429, 500])
    const answer = chance.oneOf(['lost', 'silent'])
    control.fault(chance.isLikely(0.6) ? { path, status, body: {} } : { path, answer })
  }

  async function troubleStreams(): Promise<void> {
    chance.oneOf([control.breakStreams, control.holdStreams, control.releaseStreams])()
    if (chance.isLikely(0.3)) control.expireAccessTokens()
  }

  const refresh = ({ device }: Place) => device.run('requestSync')

  /** Signs out, and in again as the same person or, rarely, as the other. */
  async function changeSession(place: Place): Promise<void> {
    await place.device.run('signOut')
    // Another's sign-in may wipe it.
    await readJournal(place.device)
    if (chance.isLikely(0.3)) await restart(place)
    const next = chance.isLikely(0.7) ? place.user : chance.oneOf([ann, ben])
    await signIn(place, next)
  }

  async function signIn(place: Place, user: Person): Promise<void> {
    const road = await place.device.run('signIn', user.email, PASSWORD).catch(unlessOffline)
    expect(road).not.toBe('undecidable')
    if (road !== null && road !== 'wipe-blocked') place.user = user
  }

  async function erase({ device, user }: Place): Promise<void> {
    const road = await device.run('erasePersonalData', PASSWORD).catch(unlessOffline)
    if (road === null) return
    for (const { id, ownerId } of written.values()) if (ownerId === user.id) written.delete(id)
  }

  const events: ((place: Place) => Promise<unknown>)[] = [
    ...[create, create, create, create, edit, edit, edit, edit, remove, move, move],
    ...[changeNetwork, changeNetwork, troubleService, troubleService, troubleStreams],
    ...[changeClock, restart, refresh, changeSession, erase],
  ]

  // ---- Rows and accounts ---------------------------------------------------------------------

  const someAmount = (): number => 1 + chance.below(1_000_000)

  async function someRow(device: Device, condition = ''): Promise<Written | undefined> {
    const rows = await device.run(
      'query',
      `SELECT id FROM transactions WHERE deleted_at IS NULL ${condition} ORDER BY id`,
    )
    return written.get(String(rows[chance.below(rows.length)]?.id))
  }

  async function accountIn(device: Device, scope: Scope): Promise<string | null> {
    const where = scope.kind === 'space' ? `space_id = '${scope.spaceId}'` : 'space_id IS NULL'
    const [account] = await device.run(
      'query',
      `SELECT id FROM accounts WHERE ${where} AND deleted_at IS NULL ORDER BY id`,
    )
    if (account) return String(account.id)
    // Right after an erasure there may be no group yet.
    const canAdd = scope.kind === 'personal' && (await device.run('listAccountGroups')).length > 0
    return canAdd ? addAccount(device, 'Cash') : null
  }

  // ---- What must hold ------------------------------------------------------------------------

  async function readJournal(device: Device): Promise<void> {
    for (const { rowId, message } of await device.run('refusals'))
      journal += `${rowId} ${message}\n`
  }

  async function checkRows({ name, device, user }: Place): Promise<void> {
    const { transactions = [], ...tables } = await device.run('contents')
    const here = new Map(transactions.map((row) => [row.id, row]))
    for (const { id, ownerId, gone, amounts } of written.values()) {
      const maySee = ownerId === null || ownerId === user.id
      if (maySee && journal.includes(id)) continue
      const row = here.get(id)
      expect(row !== undefined, `${id} is on ${name}`).toBe(maySee)
      if (row && !gone) expect(amounts, `the amount of ${id} on ${name}`).toContain(row.amount)
    }
    for (const rows of [transactions, ...Object.values(tables)]) {
      const foreign = rows.filter(
        (row) => 'space_id' in row && !row.space_id && row.user_id !== user.id,
      )
      expect(foreign, name).toEqual([])
    }
  }

  return {
    /** Lets something happen somewhere; gives what. */
    async live(): Promise<string> {
      const event = chance.oneOf(events)
      const place = chance.oneOf(places)
      await event(place).catch((error: unknown) => {
        // The sync may take a row away just after the device has chosen it.
        if (!(error instanceof Error && error.name === 'NotFoundError')) throw error
      })
      return `${event.name} on ${place.name}`
    },

    /** Ends all trouble, and checks that everybody has what they should have. */
    async calm(): Promise<void> {
      control.clearFaults()
      control.releaseStreams()
      for (const each of places) {
        // Nobody waits any longer for an answer that never comes.
        each.device.setOnline(false)
        each.device.setOnline(true)
        await each.device.run('setClock', 0)
        if (!(await each.device.run('isAuthenticated'))) await signIn(each, each.user)
      }
      for (const { device } of places) await inStep(device)
      // By now the service has everything, but what others sent may still be on its way.
      for (const { device } of places) {
        await eventually(async () =>
          expect(await device.run('requestSync')).toEqual({ kind: 'synced' }),
        )
      }
      for (const user of [ann, ben]) {
        const devices = places.filter((each) => each.user === user).map(({ device }) => device)
        if (devices.length > 0) await inStep(...devices)
      }
      for (const { device } of places) await readJournal(device)
      for (const each of places) await checkRows(each)
    },

    /** How the sync of each device stands, for the report of a failure. */
    async report(): Promise<string> {
      const states = places.map(async ({ name, user, device }) => {
        const state = await device.run('syncState')
        return JSON.stringify({ name, user: user.email, ...state })
      })
      return (await Promise.all(states)).join('\n')
    },

    close: () => Promise.all(places.map(({ device }) => device.close())),
  }
}

async function shareBudget(owner: Device, guest: Device): Promise<Scope> {
  const space = { id: randomUUID(), name: 'Home', currency: 'EUR' }
  await owner.run('createSpace', { ...space, displayName: 'Ann' })
  const { code } = await owner.run('createInvite', space.id)
  await guest.run('acceptInvite', { code, displayName: 'Ben' })
  const home: Scope = { kind: 'space', spaceId: space.id }
  for (const device of [owner, guest]) {
    await eventually(async () =>
      expect(await device.run('query', 'SELECT id FROM spaces')).toHaveLength(1),
    )
    await device.run('chooseScope', home)
    await device.run('chooseScope', PERSONAL_SCOPE)
  }
  return home
}

/** Null for what cannot be done without the service, or with unsent writes. */
function unlessOffline(error: unknown): null {
  const { name } = error instanceof Error ? error : { name: '' }
  expect(['ApiError', 'UnsentWritesError'], String(error)).toContain(name)
  return null
}
