import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db } from '../database'
import type { RecurringTransactionRecord } from '../schema/records'
import { subscribeRecurringRetry } from '../signals/recurringRetry'
import {
  advanceRecurringCursorPast,
  confirmRecurringOccurrence,
  createRecurringTransaction,
  createTransactionWithRecurring,
  listRecurringTemplatesToPost,
  type NewRecurringTransaction,
  recurringQuery,
  skipRecurringOccurrence,
  updateRecurringTransaction,
} from './recurring'
import { findVisible } from './rules'
import { type NewTransaction, occurrenceIdOf, transactionsQuery } from './transactions'

let data: TestData
let accountId: string

beforeEach(async () => {
  data = await openTestData()
  accountId = (await data.add('accounts')).id
})

afterEach(() => data.close())

const rent = (fields: Partial<NewRecurringTransaction> = {}): NewRecurringTransaction => ({
  type: 'expense',
  amount: 90_000,
  currency: 'EUR',
  accountId,
  rrule: 'FREQ=MONTHLY;BYMONTHDAY=5',
  nextDate: '2026-03-05',
  ...fields,
})

const payment = (fields: Partial<NewTransaction> = {}): NewTransaction => ({
  type: 'expense',
  amount: 90_000,
  currency: 'EUR',
  fxRate: '1',
  accountId,
  date: new Date(2026, 2, 5, 9),
  ...fields,
})

describe('a template', () => {
  it('for a contribution is personal and leads to an account of a space', async () => {
    const spaceId = await data.addSpace()
    const shared = await data.add('accounts', { spaceId })
    const scope = { kind: 'space', spaceId } as const
    const contribution = rent({ type: 'contribution', targetAccountId: shared.id })

    expect(await createRecurringTransaction(contribution)).toMatchObject({ spaceId: null })
    await expect(createRecurringTransaction(contribution, { scope })).rejects.toMatchObject({
      id: accountId,
    })
    await expect(
      createRecurringTransaction({ ...contribution, accountId: shared.id }, { scope }),
    ).rejects.toThrow('a contribution template is personal')
    await expect(
      createRecurringTransaction({ ...contribution, targetAccountId: accountId }),
    ).rejects.toMatchObject({ name: 'NotFoundError', id: accountId })
    await expect(
      createRecurringTransaction({ ...contribution, categoryId: accountId }),
    ).rejects.toThrow('contribution template has no category')
  })

  it('may have something to post as soon as it is made or changed', async () => {
    const heard = vi.fn()
    const unsubscribe = subscribeRecurringRetry(heard)
    const { id } = await createRecurringTransaction(rent())
    await updateRecurringTransaction(id, { autoPost: true })
    await createTransactionWithRecurring(payment(), rent())
    expect(heard.mock.calls).toEqual([['templates'], ['templates'], ['templates']])
    unsubscribe()
  })

  it('is made together with its first transaction, or not at all', async () => {
    const row = await createTransactionWithRecurring(payment(), rent({ autoPost: true }))
    const [template] = await recurringQuery.list().execute()
    expect(row.recurringId).toBe(template?.id)
    await expect(
      createTransactionWithRecurring(payment({ accountId: 'gone' }), rent()),
    ).rejects.toThrow()
    expect(await recurringQuery.list().execute()).toEqual([template])
  })

  it('is posted by its author, in every scope that they are in', async () => {
    const spaceId = await data.addSpace()
    const left = await data.addSpace()
    await data.add('recurringTransactions', { spaceId, userId: 'partner' })
    await data.add('recurringTransactions', { spaceId: 'left before' })
    const later = await data.add('recurringTransactions', { spaceId: left, nextDate: '2026-05-01' })
    const sooner = await data.add('recurringTransactions', { nextDate: '2026-04-01' })
    expect(await listRecurringTemplatesToPost()).toEqual([sooner, later])
  })
})

describe('a due occurrence', () => {
  let template: RecurringTransactionRecord
  const nextDate = async () =>
    (await findVisible(db, 'recurringTransactions', template.id))?.nextDate

  beforeEach(async () => {
    template = await createRecurringTransaction(rent())
  })

  it('is confirmed once', async () => {
    const confirm = () => confirmRecurringOccurrence(template.id, '2026-03-05', payment())
    expect(await confirm()).toEqual({ posted: true })
    expect(await nextDate()).toBe('2026-04-05')
    expect(await confirm()).toEqual({ posted: false })
    expect(await nextDate()).toBe('2026-04-05')
    expect(await transactionsQuery.list().execute()).toMatchObject([
      { id: await occurrenceIdOf(template.id, '2026-03-05'), recurringId: template.id },
    ])
  })

  it('gets an id of its own when the user moves it, and is still confirmed once', async () => {
    const confirm = (day: number) =>
      confirmRecurringOccurrence(
        template.id,
        '2026-03-05',
        payment({ date: new Date(2026, 2, day) }),
      )
    expect(await confirm(6)).toEqual({ posted: true })
    expect(await nextDate()).toBe('2026-04-05')
    expect([await confirm(7), await confirm(5)]).toEqual([{ posted: false }, { posted: false }])

    const [row, ...others] = await transactionsQuery.list().execute()
    expect(others).toEqual([])
    expect(row).toMatchObject({ recurringId: template.id, date: new Date(2026, 2, 6) })
    expect(row?.id).not.toBe(await occurrenceIdOf(template.id, '2026-03-05'))
  })

  it('leaves nothing behind when the template can not go on', async () => {
    await updateRecurringTransaction(template.id, { rrule: 'FREQ=NEVER' })
    await expect(
      confirmRecurringOccurrence(template.id, '2026-03-05', payment()),
    ).rejects.toMatchObject({ name: 'RRuleError' })
    expect(await transactionsQuery.list().execute()).toEqual([])
  })

  it('is skipped once, and never when it posts itself', async () => {
    expect(await skipRecurringOccurrence(template.id, '2026-03-05')).toEqual({ skipped: true })
    expect(await skipRecurringOccurrence(template.id, '2026-03-05')).toEqual({ skipped: false })
    expect(await nextDate()).toBe('2026-04-05')
    await updateRecurringTransaction(template.id, { autoPost: true })
    await expect(skipRecurringOccurrence(template.id, '2026-04-05')).rejects.toThrow(
      'an auto-posted recurring occurrence cannot be skipped',
    )
    await expect(advanceRecurringCursorPast(template.id, '2026-04-05')).rejects.toThrow(
      'the cursor is advanced separately only for a contribution',
    )
  })

  it("is the author's to confirm or skip, though all members may edit the template", async () => {
    const spaceId = await data.addSpace()
    const theirs = await data.add('recurringTransactions', { spaceId, userId: 'partner' })
    expect(await updateRecurringTransaction(theirs.id, { note: 'ours' })).toMatchObject({
      userId: 'partner',
    })
    await expect(confirmRecurringOccurrence(theirs.id, '2026-03-05', payment())).rejects.toThrow(
      'only the author confirms',
    )
    await expect(skipRecurringOccurrence(theirs.id, '2026-03-05')).rejects.toThrow(
      'only the author skips',
    )
  })
})
