import { setTimeout as wait } from 'node:timers/promises'
import { expect } from 'vitest'
import { API_PATHS } from '@/core'
import { PERSONAL_SCOPE, type Scope } from '@/data/scope/scope'
import { localDayOf } from '@/i18n'
import type { Service } from '../service/server'
import type { Chance } from './chance'
import { eventually, expense, PASSWORD } from './household'
import { createLedger } from './ledger'
import type { Device } from './openDevice'
import { createRefusals } from './refusals'
import { createRepeatLedger } from './repeatLedger'
import { expectNamedRows, expectServiceRows, spacesOf } from './serviceRows'
import { invite, openSharedHome, type Person, type Place } from './sharedHome'

/** Lets chance events happen to the people of a shared home and to all around them. */
export async function openHousehold(service: Service, chance: Chance) {
  const { control } = service
  const { ann, ben, places, spaceId } = await openSharedHome(service)
  const home: Scope = { kind: 'space', spaceId }
  const ledger = createLedger()
  const repeats = createRepeatLedger()
  const refusals = createRefusals()

  // ---- Expenses ------------------------------------------------------------------------------

  async function create({ device, user }: Place): Promise<void> {
    await enter(device, user, chance.oneOf([PERSONAL_SCOPE, home]))
  }

  async function enter(device: Device, user: Person, scope: Scope): Promise<void> {
    const accountId = await accountIn(device, scope)
    if (!accountId) return
    const input = expense(accountId, someAmount())
    const row = await device.run('createTransaction', input, { scope })
    ledger.created(row)
    doubtOutsider(user, row.id)
  }

  async function edit({ device, user }: Place): Promise<void> {
    const id = await someExpense(device)
    if (!id) return
    ledger.edited(await device.run('updateTransaction', id, { amount: someAmount() }))
    doubtOutsider(user, id)
  }

  async function remove({ device, user }: Place): Promise<void> {
    const id = await someExpense(device)
    if (!id) return
    await device.run('softDeleteTransaction', id)
    await noteDeletion(device, id)
    doubtOutsider(user, id)
  }

  async function move({ device, user }: Place): Promise<void> {
    const id = await someExpense(device, `AND user_id = '${await device.run('owner')}'`)
    const target = id && ledger.isShared(id) ? PERSONAL_SCOPE : home
    const accountId = id && (await accountIn(device, target))
    if (!accountId) return
    const amount = someAmount()
    const moving = device.run('moveTransactionScope', id, target, expense(accountId, amount))
    if (chance.isLikely(0.2)) await endDuring(device, moving)
    else await moving

    const [moved] = await device.run(
      'query',
      `SELECT * FROM transactions WHERE amount = ${amount} AND deleted_at IS NULL`,
    )
    if (!moved) return
    const movedId = String(moved.id)
    ledger.created({
      id: movedId,
      amount,
      updatedAt: new Date(String(moved.updated_at)),
      userId: String(moved.user_id),
      spaceId: moved.space_id === null ? null : String(moved.space_id),
    })
    await noteDeletion(device, id, movedId)
    doubtOutsider(user, id)
    doubtOutsider(user, movedId)
  }

  const someAmount = (): number => 1 + chance.below(1_000_000_000)

  async function someExpense(device: Device, condition = ''): Promise<string | null> {
    const rows = await device.run(
      'query',
      `SELECT id FROM transactions WHERE deleted_at IS NULL ${condition} ORDER BY id`,
    )
    const id = String(rows[chance.below(rows.length)]?.id)
    return ledger.has(id) ? id : null
  }

  async function noteDeletion(device: Device, id: string, movedTo?: string): Promise<void> {
    const [row] = await device.run(
      'query',
      `SELECT updated_at FROM transactions WHERE id = '${id}'`,
    )
    // The service may have taken it away meanwhile.
    if (row) ledger.deleted(id, new Date(String(row.updated_at)), movedTo)
    else ledger.doubt([id])
  }

  async function accountIn(device: Device, scope: Scope): Promise<string | null> {
    const [account] = await device.run(
      'query',
      `SELECT id FROM accounts WHERE ${rowsOf(scope)} AND deleted_at IS NULL ORDER BY id`,
    )
    if (account || scope.kind === 'space') return account ? String(account.id) : null
    // Right after an erasure there may be no group yet.
    const [group] = await device.run('listAccountGroups')
    if (!group) return null
    const cash = { groupId: group.id, name: 'Cash', type: 'cash', currency: 'EUR' } as const
    return (await device.run('createAccount', cash)).id
  }

  // ---- Repeats -------------------------------------------------------------------------------

  async function plan({ device }: Place): Promise<void> {
    const isContribution = chance.isLikely(0.5)
    const scope = isContribution ? PERSONAL_SCOPE : chance.oneOf([PERSONAL_SCOPE, home])
    const accountId = await accountIn(device, scope)
    const targetAccountId = isContribution ? await accountIn(device, home) : null
    if (!accountId || (isContribution && !targetAccountId)) return
    const type = isContribution ? 'contribution' : 'expense'
    const daily = { type, amount: 5, currency: 'EUR', rrule: 'FREQ=DAILY' } as const
    // A contribution that waits for its user would keep them from agreeing on any.
    const autoPost = isContribution || chance.isLikely(0.4)
    const nextDate = localDayOf(new Date())
    const template = { ...daily, accountId, targetAccountId, nextDate, autoPost }
    const repeat = await device.run('createRecurringTransaction', template, { scope })
    if (autoPost) repeats.planned(repeat)
  }

  async function changePlan({ device }: Place): Promise<void> {
    const sql = 'SELECT id FROM recurring_transactions WHERE deleted_at IS NULL ORDER BY id'
    const plans = await device.run('query', sql)
    const id = plans[chance.below(plans.length)]?.id
    if (!id) return
    if (chance.isLikely(0.5)) await device.run('softDeleteRecurringTransaction', String(id))
    else await device.run('updateRecurringTransaction', String(id), { amount: someAmount() })
  }

  /** Lets weeks pass for a device that is put away; the others go on in the meantime. */
  async function sleepForWeeks({ device }: Place): Promise<void> {
    const weeks = 1 + chance.below(4)
    await device.restart({ DEVICE_CLOCK: String(weeks * 7 * 86_400_000) })
  }

  // ---- Plans for a month ---------------------------------------------------------------------

  /** Limits a month, and plans a sum for one of its categories. */
  async function planMonth({ device }: Place): Promise<void> {
    const scope = chance.oneOf([PERSONAL_SCOPE, home])
    const month = new Date(Date.now() + chance.oneOf([0, 31]) * 86_400_000)
    const categories = await device.run(
      'query',
      `SELECT id FROM categories WHERE ${rowsOf(scope)} AND deleted_at IS NULL ORDER BY id`,
    )
    const categoryId = categories[chance.below(categories.length)]?.id
    if (!categoryId) return
    const { id } = await device.run('findOrCreateCurrentMonthlyPeriod', month, scope)
    await device.run('updateBudgetPeriod', id, { totalLimit: someAmount() })
    const sum = { plannedAmount: someAmount(), kind: 'fixed' } as const
    const plan = { budgetPeriodId: id, categoryId: String(categoryId), ...sum }
    await device.run('createBudgetAllocation', plan, { scope })
  }

  /** Agrees on what to give to the shared budget each month, and at times gives it at once. */
  async function agree({ device }: Place): Promise<void> {
    const fromAccountId = await accountIn(device, PERSONAL_SCOPE)
    const targetAccountId = await accountIn(device, home)
    if (!fromAccountId || !targetAccountId) return
    const isAtOnce = chance.isLikely(0.5)
    const answer = {
      spaceId,
      amountMinor: chance.oneOf([0, 300, 500]),
      today: new Date(),
      fromAccountId,
      targetAccountId,
      postThisMonth: isAtOnce,
      changeThisMonth: isAtOnce,
    }
    await device.run('saveContributionAgreement', answer).catch((error: Error) => {
      // An account or the whole shared budget may just have gone, or a repeat owe a contribution.
      const isRefused = ['NotFoundError', 'LegacyTemplateDueError'].includes(error.name)
      if (!isRefused) unlessOffline(error)
    })
  }

  // ---- Trouble -------------------------------------------------------------------------------

  const changeNetwork = async ({ device }: Place) => device.setOnline(chance.isLikely(0.6))

  const changeClock = ({ device }: Place) =>
    device.run('setClock', chance.oneOf([0, 0, -90_000, -7_200_000, 600_000]))

  async function restart({ device }: Place): Promise<void> {
    expect(await device.restart()).not.toBe('unresolved')
  }

  /** Ends the app somewhere in the middle of what it does. */
  async function endDuring(device: Device, work: Promise<unknown>): Promise<void> {
    const ended = work.catch(() => {})
    await wait(chance.below(200))
    expect(await device.restart()).not.toBe('unresolved')
    await ended
  }

  async function troubleService(): Promise<void> {
    const path = chance.oneOf([API_PATHS.crud, '/write-checkpoint2.json', '/sync/stream'])
    if (chance.isLikely(0.4)) {
      control.fault({ path, answer: chance.oneOf(['lost', 'silent']) })
      return
    }
    const status = chance.oneOf([400, 400, 401, 413, 429, 500])
    // Without a word of its own it is not the service that refuses.
    const isRefusal = status === 400 && chance.isLikely(0.5)
    control.fault({ path, status, body: isRefusal ? { message: ['refused'] } : {} })
    if (!isRefusal) return
    refusals.refuseBatches()
    repeats.doubt([ann, ben])
  }

  async function troubleStreams(): Promise<void> {
    chance.oneOf([control.breakStreams, control.holdStreams, control.releaseStreams])()
    if (chance.isLikely(0.3)) control.expireAccessTokens()
  }

  const refresh = ({ device }: Place) => device.run('requestSync')

  // ---- People --------------------------------------------------------------------------------

  /** Signs out, and in again as the same person or, rarely, as the other. */
  async function changeSession(place: Place): Promise<void> {
    await place.device.run('signOut')
    // Another's sign-in may wipe it.
    await refusals.read(place.device, place.user.id)
    if (chance.isLikely(0.3)) await restart(place)
    const next = chance.isLikely(0.7) ? place.user : chance.oneOf([ann, ben])
    await signIn(place, next, chance.isLikely(0.3))
  }

  /** Puts a new device in the place of an old one, and uses it before the sign-in. */
  async function changeDevice(place: Place): Promise<void> {
    const { device, user } = place
    if ((await device.run('uploadQueueCount')) > 0) return
    await refusals.read(device, user.id)
    await device.replace()
    await device.run('updateUserSettings', { mainCurrency: 'EUR' })
    await enter(device, user, PERSONAL_SCOPE)
    await signIn(place, user, chance.isLikely(0.5))
  }

  async function signIn(place: Place, user: Person, isCutShort = false): Promise<void> {
    const { device } = place
    const ownerBefore = await device.run('owner')
    const signingIn = device.run('signIn', user.email, PASSWORD).catch(unlessOffline)
    if (isCutShort) await endDuring(device, signingIn)
    else expect(await signingIn).not.toBe('undecidable')

    const owner = await device.run('owner')
    const now = [ann, ben].find(({ id }) => id === owner)
    if (!now) return
    place.user = now
    const hadAccount = [ann, ben].some(({ id }) => id === ownerBefore)
    if (ownerBefore && !hadAccount) ledger.broughtAlong(ownerBefore, now.id)
  }

  async function erase({ device, user }: Place): Promise<void> {
    const before = epochOf(user)
    const erasing = device.run('erasePersonalData', PASSWORD).catch(unlessOffline)
    if (chance.isLikely(0.3)) await endDuring(device, erasing)
    else await erasing
    if (epochOf(user) === before) return
    ledger.erased(user.id)
    refusals.loseRows(user.id)
    repeats.doubt([user])
  }

  const epochOf = ({ id }: Person) =>
    control.rows({ table: 'user_settings' }).find((row) => row.id === id)?.personal_epoch

  /** Lets Ben leave the shared budget, or has Ann remove him; or brings him back. */
  async function changeMembership(): Promise<void> {
    const owner = places.find(({ user }) => user === ann)?.device
    const guests = places.filter(({ user }) => user === ben).map(({ device }) => device)
    const [guest] = guests
    if (!owner || !guest) return
    repeats.doubt([ben])
    if (!isMember(ben)) return void (await invite(spaceId, owner, guest).catch(unlessOffline))

    const unsent = await Promise.all(guests.map(unsentExpenses))
    const leaving = chance.isLikely(0.5)
      ? guest.run('leaveSpace', spaceId)
      : owner.run('revokeMember', spaceId, ben.id)
    await leaving.catch(unlessOffline)
    if (isMember(ben)) return
    ledger.doubt(unsent.flat())
    refusals.loseRows(ben.id)
  }

  const isMember = ({ id }: Person): boolean => spacesOf(service, id).length > 0

  /** A device may not know yet that its user has left the shared budget. */
  function doubtOutsider(user: Person, id: string): void {
    if (ledger.isShared(id) && !isMember(user)) ledger.doubt([id])
  }

  const events: ((place: Place) => Promise<unknown>)[] = [
    ...[create, create, create, create, edit, edit, edit, edit, remove, move, move],
    ...[plan, plan, changePlan, sleepForWeeks, planMonth, agree],
    ...[changeNetwork, changeNetwork, troubleService, troubleService, troubleStreams],
    ...[changeClock, restart, refresh, changeSession, changeDevice, erase, changeMembership],
  ]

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
      for (const { device } of places) {
        await eventually(async () => expect(await device.run('uploadQueueCount')).toBe(0))
      }
      for (const { device } of places) {
        await eventually(async () =>
          expect(await device.run('requestSync')).toEqual({ kind: 'synced' }),
        )
      }
      for (const { device, user } of places) {
        await eventually(() => expectServiceRows(service, device, user.id))
      }
      for (const { device, user } of places) await refusals.read(device, user.id)
      const entries = control.rows({ table: 'transactions' })
      const entered = entries.filter((row) => !row.recurring_id && !row.contribution_id)
      ledger.settle(entered, refusals.take())
      const members = control.rows({ table: 'space_members' })
      repeats.settle(control.rows({ table: 'recurring_transactions' }), entries, members)
      expectNamedRows(service)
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

/** The writes that wait for their upload on a device. */
const unsentExpenses = async (device: Device): Promise<string[]> =>
  (
    await device.run(
      'query',
      `SELECT data ->> 'id' AS id FROM ps_crud WHERE data ->> 'type' = 'transactions'`,
    )
  ).map(({ id }) => String(id))

const rowsOf = (scope: Scope): string =>
  scope.kind === 'space' ? `space_id = '${scope.spaceId}'` : 'space_id IS NULL'

const NEEDS_SERVICE = [
  'ApiError',
  'NetworkRequiredError',
  'UnsentWritesError',
  'ContributionPendingSyncError',
]

/** Null for what cannot be done without the service, or with unsent writes. */
function unlessOffline(error: unknown): null {
  const { name } = error instanceof Error ? error : { name: '' }
  expect(NEEDS_SERVICE, String(error)).toContain(name)
  return null
}
