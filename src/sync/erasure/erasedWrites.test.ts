import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { findOrCreateCurrentMonthlyPeriod } from '@/data/access/budget'
import { mirrorAgreementAmount } from '@/data/contributions/agreementTemplates'
import { db } from '@/data/database'
import { runRecurringCatchUp } from '@/data/recurring/catchUp'
import { seedIfEmpty } from '@/data/seeding/seed'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { fromRejected, recordRejections } from '../upload/rejections'
import { learnAccountEpoch } from './epoch'
import { purgeErasedPersonal, redactErasedJournal } from './erasedWrites'

let data: TestData
beforeEach(async () => {
  data = await openTestData()
})
afterEach(() => data.close())

/** The settings arrive as another device's erasure has left them. */
async function receiveErasure(personalEpoch: number): Promise<void> {
  await data.add('userSettings', { personalEpoch })
}

const queuedIds = async () => (await data.queue()).map(({ id }) => id)

test('what was personal before the erasure leaves the queue, and its content the device', async () => {
  const spaceId = await data.addSpace()
  const shared = await data.add('transactions', { spaceId })
  const personal = await data.add('transactions')
  for (const { id } of [personal, shared]) {
    await db.updateTable('transactions').set({ note: 'secret' }).where('id', '=', id).execute()
  }
  await data.write('quickQueries', { label: 'secret' })
  const kept = [await data.write('accounts', { spaceId }), await data.write('fxRateOverrides')]
  expect(await purgeErasedPersonal()).toEqual({ epoch: 0, purged: 0 })

  await receiveErasure(1)
  const later = await data.write('accounts')
  expect(await purgeErasedPersonal()).toEqual({ epoch: 1, purged: 2 })
  expect(await queuedIds()).toEqual([shared.id, ...kept, later])
  expect(await purgeErasedPersonal()).toEqual({ epoch: 1, purged: 0 })
  const journal = await db.selectFrom('syncRejections').selectAll().execute()
  expect(journal).toMatchObject([
    { rowId: personal.id, op: 'patch', code: 'personal_erased', payload: 'null' },
    { tableName: 'quick_queries', op: 'put', payload: 'null' },
  ])
})

test('what a sign-in brings into the account is not taken for older than its erasure', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const brought = await data.write('accounts')
  // The service can't be asked for the epoch yet, but its settings are here already.
  await learnAccountEpoch({ userId: data.ownerId, restampQueue: true })
  await receiveErasure(1)
  expect(await purgeErasedPersonal()).toEqual({ epoch: 1, purged: 0 })
  expect(await queuedIds()).toEqual([brought])
})

test('what the app wrote leaves without a word, unlike what somebody entered', async () => {
  await seedIfEmpty()
  const { id: accountId } = await data.add('accounts')
  await data.add('recurringTransactions', { accountId, nextDate: '2026-02-01', autoPost: true })
  expect(await runRecurringCatchUp(new Date(2026, 1, 2))).toMatchObject({ posted: 1 })
  await findOrCreateCurrentMonthlyPeriod(new Date())
  const agreed = await data.add('recurringTransactions', { agreementSpaceId: 'space' })
  expect(await mirrorAgreementAmount(agreed, 500, 'EUR')).toBe(true)
  const { id: replaced } = await data.add('categories')
  await db.deleteFrom('categories').where('id', '=', replaced).execute()
  const own = await data.write('categories')
  await receiveErasure(1)
  expect((await purgeErasedPersonal()).purged).toBeGreaterThan(20)
  const journal = await db.selectFrom('syncRejections').select('rowId').execute()
  expect(journal).toEqual([{ rowId: own }])
})

test('a half of a contribution or of a move takes the other half along', async () => {
  const spaceId = await data.addSpace()
  await data.write('transactions', { contributionId: 'c' })
  await data.write('transactions', { contributionId: 'c', spaceId, type: 'income' })
  const unrelated = await data.write('transactions', { contributionId: 'other', spaceId })

  const old = await data.add('transactions', { spaceId })
  const movedHere = await data.write('transactions')
  await db.updateTable('transactions').set({ note: '' }).where('id', '=', old.id).execute()
  await db.insertInto('moveLinks').values({ id: movedHere, oldId: old.id }).execute()

  await receiveErasure(1)
  expect(await purgeErasedPersonal()).toMatchObject({ purged: 4 })
  expect(await queuedIds()).toEqual([unrelated])
})

test('the journal loses the content of personal rows alone', async () => {
  const spaceId = await data.addSpace()
  const refuse = (id: string, columns: Record<string, unknown>, table = 'accounts') =>
    recordRejections(
      fromRejected(
        [{ op: 'put', table, id, data: columns }],
        [{ index: 0, table, id, code: '23503', message: '' }],
        new Date(),
      ),
    )
  await refuse('personal', { name: 'secret' })
  await refuse('shared', { name: 'ours', space_id: spaceId })
  await refuse('rate', { rate: '2' }, 'fx_rate_overrides')

  expect(await redactErasedJournal()).toBe(1)
  expect(await redactErasedJournal()).toBe(0)
  const journal = await db.selectFrom('syncRejections').selectAll().orderBy('rowId').execute()
  expect(journal).toMatchObject([
    { rowId: 'personal', payload: 'null', fingerprint: 'accounts|personal|put|23503|null' },
    { rowId: 'rate', payload: '{"rate":"2"}' },
    { rowId: 'shared' },
  ])
  expect(journal[2]?.payload).toContain('ours')
})
