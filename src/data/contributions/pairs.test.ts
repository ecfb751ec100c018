import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { contributionCategoryId } from '../access/categories'
import { findVisible } from '../access/rules'
import { occurrenceIdOf } from '../access/transactions'
import { db, powerSync } from '../database'
import { localOwner } from '../owner/owner'
import type { AccountRecord, RecurringTransactionRecord } from '../schema/records'
import {
  type ContributionInput,
  confirmRecurringContribution,
  contributionQuery,
  contributionSpacesQuery,
  createContribution,
  deleteContribution,
  isDeletedSpaceContribution,
  setContributionAmount,
  setContributionNote,
} from './pairs'

let data: TestData
let spaceId: string
let mine: AccountRecord
let ours: AccountRecord

beforeEach(async () => {
  data = await openTestData({ mainCurrency: 'RUB' })
  spaceId = await data.addSpace({ currency: 'EUR' })
  mine = await data.add('accounts', { currency: 'USD' })
  ours = await data.add('accounts', { spaceId, currency: 'EUR' })
})

afterEach(() => data.close())

const input = (fields: Partial<ContributionInput> = {}): ContributionInput => ({
  from: { accountId: mine.id, amount: 1_000, fxRate: '90', pricedIn: 'RUB' },
  to: { accountId: ours.id, amount: 900, fxRate: '5', pricedIn: 'EUR' },
  date: new Date(2026, 2, 5, 9),
  note: 'rent',
  ...fields,
})

const create = (fields?: Partial<ContributionInput>): Promise<string> =>
  createContribution(input(fields))

/** What is left to do for the sync: all writes so far have reached the service. */
const uploadAll = () => powerSync.execute('DELETE FROM ps_crud')

const count = async () => (await db.selectFrom('transactions').select('id').execute()).length

describe('a contribution', () => {
  it('is an expense of the owner and an income of the space', async () => {
    const id = await create()
    const categoryId = await contributionCategoryId(data.ownerId)
    const common = { contributionId: id, userId: data.ownerId, note: 'rent', recurringId: null }
    const halves = await contributionQuery(id).execute()
    expect(halves).toHaveLength(2)
    expect(halves).toEqual(
      expect.arrayContaining([
        expect.objectContaining({
          ...common,
          spaceId: null,
          type: 'expense',
          amount: 1_000,
          amountMain: 90_000,
          mainCurrency: 'RUB',
          categoryId,
        }),
        expect.objectContaining({
          ...common,
          spaceId,
          type: 'income',
          amount: 900,
          amountMain: 900,
          fxRate: '1',
          mainCurrency: 'EUR',
          categoryId: null,
        }),
      ]),
    )
    expect(await contributionSpacesQuery().execute()).toEqual([{ pair: id, spaceId }])
  })

  it('goes from an own account to one of a space, and loses nothing on the way', async () => {
    const dollars = await data.add('accounts', { spaceId, currency: 'usd' })
    const side = { amount: 900, fxRate: '1' }
    await expect(create({ from: { ...side, accountId: ours.id } })).rejects.toMatchObject({
      table: 'accounts',
      id: ours.id,
    })
    await expect(create({ to: { ...side, accountId: mine.id } })).rejects.toMatchObject({
      table: 'accounts',
      id: mine.id,
    })
    await expect(create({ to: { ...side, accountId: dollars.id } })).rejects.toThrow(
      'same-currency contribution requires equal amounts',
    )
    const formerMain = { accountId: ours.id, amount: 900, fxRate: '1', pricedIn: 'USD' }
    const pounds = await data.add('accounts', { spaceId, currency: 'GBP' })
    await expect(create({ to: { ...formerMain, accountId: pounds.id } })).rejects.toMatchObject({
      name: 'MainCurrencyChangedError',
    })
    expect(await count()).toBe(0)
  })

  it('changes its note and ends on both sides', async () => {
    const id = await create()
    await setContributionNote(id, null)
    expect(await contributionQuery(id).execute()).toMatchObject([{ note: null }, { note: null }])
    await deleteContribution(id)
    expect(await contributionQuery(id).execute()).toEqual([])
    expect(await count()).toBe(2)
  })

  it('changes its amounts once the service knows it', async () => {
    const id = await create()
    const amounts = {
      personal: { amount: 2_000, fxRate: '80' },
      shared: { amount: 1_800, fxRate: '1' },
    }
    await expect(setContributionAmount(id, amounts)).rejects.toMatchObject({
      name: 'ContributionPendingSyncError',
      contributionId: id,
    })
    await uploadAll()
    const nothing = { ...amounts, shared: { amount: 0, fxRate: '1' } }
    await expect(setContributionAmount(id, nothing)).rejects.toThrow('must be positive')
    await setContributionAmount(id, amounts)
    const halves = await contributionQuery(id).execute()
    expect(halves.find((half) => half.spaceId === null)).toMatchObject({
      amount: 2_000,
      amountMain: 160_000,
      fxRate: '80',
    })
    expect(halves.find((half) => half.spaceId !== null)).toMatchObject({ amount: 1_800 })
  })

  it('shows a partner only the half of the space, and nothing to change', async () => {
    const id = await create()
    await data.add('spaceMembers', { spaceId, userId: 'partner' })
    localOwner.set('partner')
    expect(await contributionQuery(id, data.ownerId).execute()).toMatchObject([{ spaceId }])
    const missing = { name: 'NotFoundError', id }
    await expect(deleteContribution(id)).rejects.toMatchObject(missing)
    await expect(setContributionNote(id, 'mine')).rejects.toMatchObject(missing)
  })

  it('is a plain expense of its category after its space was deleted', () => {
    const row = { spaceId: null, type: 'expense', contributionId: null, categoryId: 'c' } as const
    expect(isDeletedSpaceContribution(row, 'c')).toBe(true)
    expect(isDeletedSpaceContribution({ ...row, categoryId: null }, null)).toBe(false)
    expect(isDeletedSpaceContribution({ ...row, contributionId: 'pair' }, 'c')).toBe(false)
  })
})

describe('a due contribution', () => {
  let template: RecurringTransactionRecord
  const nextDate = async () =>
    (await findVisible(db, 'recurringTransactions', template.id))?.nextDate
  const confirm = (fields?: Partial<ContributionInput>) =>
    confirmRecurringContribution(template.id, '2026-03-05', input(fields))

  beforeEach(async () => {
    template = await data.add('recurringTransactions', {
      type: 'contribution',
      currency: 'USD',
      accountId: mine.id,
      targetAccountId: ours.id,
      rrule: 'FREQ=MONTHLY;BYMONTHDAY=5',
      nextDate: '2026-03-05',
    })
  })

  const recorded = async () => {
    const id = await occurrenceIdOf(template.id, '2026-03-05')
    const rows = await db.selectFrom('transactions').select(['id', 'recurringId']).execute()
    return rows.map((row) => ({ ...row, isOccurrence: row.id === id }))
  }

  it('is recorded once, and moves its template on', async () => {
    expect(await confirm()).toEqual({ posted: true })
    expect(await confirm()).toEqual({ posted: false })
    expect(await nextDate()).toBe('2026-04-05')
    expect(await recorded()).toEqual(
      expect.arrayContaining([
        expect.objectContaining({ recurringId: template.id, isOccurrence: true }),
        expect.objectContaining({ recurringId: null }),
      ]),
    )
  })

  it('gets ids of its own when the user moves it', async () => {
    expect(await confirm({ date: new Date(2026, 2, 6) })).toEqual({ posted: true })
    expect(await confirm({ date: new Date(2026, 2, 7) })).toEqual({ posted: false })
    expect(await nextDate()).toBe('2026-04-05')
    expect((await recorded()).some((row) => row.isOccurrence)).toBe(false)
  })

  it('is not recorded while its template cannot move on', async () => {
    await db.updateTable('recurringTransactions').set({ rrule: 'unreadable' }).execute()
    await expect(confirm()).rejects.toThrow()
    expect(await recorded()).toEqual([])
  })

  it('is confirmed only by its author, and only from a contribution', async () => {
    const expense = await data.add('recurringTransactions')
    await expect(confirmRecurringContribution(expense.id, '2026-03-05', input())).rejects.toThrow(
      'the template is not a contribution',
    )
    const theirs = await data.add('recurringTransactions', { spaceId, userId: 'partner' })
    await expect(confirmRecurringContribution(theirs.id, '2026-03-05', input())).rejects.toThrow(
      'only the author confirms',
    )
  })
})
