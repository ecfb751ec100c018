import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { clearSession } from '@/services'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { answerOldRates } from '../../../testing/data/oldRates'
import { findVisible, updateRow } from '../access/rules'
import { transactionsQuery } from '../access/transactions'
import { agreementCheckpoint } from '../contributions/agreementCheckpoint'
import { db } from '../database'
import type { NewRecord, RecurringTransactionRecord } from '../schema/records'
import { PERSONAL_SCOPE } from '../scope/scope'
import { runRecurringCatchUp } from './catchUp'

const TODAY = new Date(2026, 3, 10, 15)

let data: TestData
let spaceId: string
let template: RecurringTransactionRecord

beforeEach(async () => {
  data = await openTestData()
  agreementCheckpoint.set(true)
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const space = await data.add('spaces')
  spaceId = space.id
  await data.add('spaceMembers', { spaceId, joinedDay: '2026-02-20' })
})

afterEach(async () => {
  vi.restoreAllMocks()
  await data.close()
})

/** Gives 100 a month to the space, since January: one month more than the owner is a member. */
async function addContribution(fields: Partial<NewRecord<'recurringTransactions'>> = {}) {
  const from = await data.add('accounts')
  const to = await data.add('accounts', { spaceId })
  template = await data.add('recurringTransactions', {
    type: 'contribution',
    accountId: from.id,
    targetAccountId: to.id,
    autoPost: true,
    nextDate: '2026-01-01',
    ...fields,
  })
}

const nextDate = async () => (await findVisible(db, 'recurringTransactions', template.id))?.nextDate

/** What the owner gave, and what the space got. */
const halves = async () => ({
  given: (await transactionsQuery.list(PERSONAL_SCOPE).execute()).map(({ date }) => date),
  received: (await transactionsQuery.list({ kind: 'space', spaceId }).execute()).map(
    ({ amount }) => amount,
  ),
})

it('contributes from the month after the owner joined', async () => {
  await addContribution()
  const result = await runRecurringCatchUp(TODAY)
  // Two contributions, and one step past the two months before.
  expect(result).toEqual({ posted: 2, advanced: 3, completed: true, blocked: [] })
  expect(await halves()).toEqual({
    given: [new Date(2026, 3, 1, 12), new Date(2026, 2, 1, 12)],
    received: [100, 100],
  })
  expect(await nextDate()).toBe('2026-05-01')

  // As after a crash between a posting and the template's step.
  await updateRow(db, 'recurringTransactions', template, { nextDate: '2026-04-01' })
  expect(await runRecurringCatchUp(TODAY)).toMatchObject({ posted: 0, advanced: 1 })
})

it('contributes nothing to a space that the owner has left', async () => {
  await addContribution()
  await db.updateTable('spaceMembers').set({ revokedAt: new Date() }).execute()
  const { posted, blocked } = await runRecurringCatchUp(TODAY)
  expect(posted).toBe(0)
  expect(blocked).toMatchObject([{ reason: 'space-unavailable', stuckAt: '2026-01-01' }])
})

it.each([false, true])('is deleted while a rate is looked for, agreed on: %s', async (agreed) => {
  const { id: accountId } = await data.add('accounts', { currency: 'USD' })
  await addContribution({ accountId, currency: 'USD', agreementSpaceId: agreed ? spaceId : null })
  const terms = { contributionAmount: 250, contributionCurrency: 'EUR' }
  await db.updateTable('spaceMembers').set(terms).execute()
  const service = await answerOldRates(data, () =>
    db.updateTable('recurringTransactions').set({ deletedAt: new Date() }).execute(),
  )
  const result = await runRecurringCatchUp(TODAY)
  await clearSession()
  expect(service.calls).toHaveLength(1)
  expect(result).toEqual({ posted: 0, advanced: 1, completed: true, blocked: [] })
  expect(await halves()).toEqual({ given: [], received: [] })
})

it('posts an agreed contribution once there are terms, whatever the engine has queued', async () => {
  await addContribution({ agreementSpaceId: spaceId })
  await db.insertInto('localUser').values({ id: 'current', boundUserId: data.ownerId }).execute()
  expect(await runRecurringCatchUp(TODAY)).toMatchObject({ posted: 0, advanced: 1, blocked: [] })

  const terms = { contributionAmount: 250, contributionCurrency: 'EUR' }
  await db.updateTable('spaceMembers').set(terms).execute()
  await updateRow(db, 'recurringTransactions', template, { amount: 250 })
  // They may have changed elsewhere, which a device that has just connected can't know.
  agreementCheckpoint.set(false)
  expect(await runRecurringCatchUp(TODAY)).toMatchObject({ posted: 0, advanced: 0, blocked: [] })
  agreementCheckpoint.set(true)
  expect(await runRecurringCatchUp(TODAY)).toMatchObject({ posted: 2, advanced: 2, blocked: [] })
  expect(await halves()).toEqual({
    given: [new Date(2026, 3, 1, 12), new Date(2026, 2, 1, 12)],
    received: [250, 250],
  })
})
