import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db, powerSync } from '../database'
import type { AccountRecord } from '../schema/records'
import { activeScope } from '../scope/scope'
import { noteStaleUploads, overwriteView, resolveArrivedRows } from '../signals/overwriteNotices'
import { findVisible } from './rules'
import {
  createTransaction,
  type NewTransaction,
  occurrenceIdOf,
  softDeleteTransaction,
  transactionsQuery,
  updateTransaction,
} from './transactions'

let data: TestData
let dollars: AccountRecord
let euros: AccountRecord

beforeEach(async () => {
  data = await openTestData({ mainCurrency: 'eur' })
  dollars = await data.add('accounts', { currency: 'USD' })
  euros = await data.add('accounts')
})

afterEach(() => data.close())

const lunch = (fields: Partial<NewTransaction> = {}): NewTransaction => ({
  type: 'expense',
  amount: 1_000,
  currency: 'USD',
  fxRate: '0.9',
  accountId: dollars.id,
  date: new Date('2026-03-01T12:00:00Z'),
  ...fields,
})

const transfer = (fields: Partial<NewTransaction> = {}): NewTransaction =>
  lunch({
    type: 'transfer',
    transferAccountId: euros.id,
    transferAmount: 920,
    transferFxRate: '0.92',
    ...fields,
  })

describe('a new transaction', () => {
  it('is stored, priced in the main currency and queued for upload', async () => {
    const row = await createTransaction(lunch({ pricedIn: 'EUR', tags: ['food'] }))
    expect(row).toMatchObject({
      userId: data.ownerId,
      spaceId: null,
      amountMain: 900,
      mainCurrency: 'EUR',
      fxRate: '0.9',
      tags: ['food'],
    })
    expect(await findVisible(db, 'transactions', row.id)).toEqual(row)
    expect(await data.queue()).toMatchObject([
      { op: 'PUT', table: 'transactions', id: row.id, data: { amount: 1_000, tags: '["food"]' } },
    ])
  })

  it.each([
    [
      'in the main currency, whatever rate is given',
      { currency: 'eur', fxRate: '0.5' },
      1_000,
      '1',
    ],
    ['half a cent down to the even one', { amount: 5, fxRate: '0.5' }, 2, '0.5'],
    ['half a cent up to the even one', { amount: 15, fxRate: '0.5' }, 8, '0.5'],
  ])('counts %s', async (_, fields, amountMain, fxRate) => {
    expect(await createTransaction(lunch(fields))).toMatchObject({ amountMain, fxRate })
  })

  it.each<[string, () => Partial<NewTransaction>]>([
    ['transfer requires', () => transfer({ transferFxRate: null })],
    ['transfer requires', () => transfer({ transferAccountId: dollars.id })],
    ['transfer requires', () => transfer({ categoryId: euros.id })],
    ['transfer requires', () => lunch({ type: 'income', transferAmount: 5 })],
    ['fxRate must be', () => lunch({ fxRate: '0' })],
    [
      'original is allowed only on income and expense',
      () => transfer({ original: { amount: 1, currency: 'GBP', fxRate: '1' } }),
    ],
    [
      'original currency must differ',
      () => lunch({ original: { amount: 1_000, currency: 'usd', fxRate: '1' } }),
    ],
    [
      'original does not match amount',
      () => lunch({ original: { amount: 1_000, currency: 'GBP', fxRate: '1.3' } }),
    ],
    ['priced in RUB, while the main currency is', () => lunch({ pricedIn: 'RUB' })],
  ])('is refused: %s', async (message, fields) => {
    await expect(createTransaction(lunch(fields()))).rejects.toThrow(message)
    expect(await data.queue()).toEqual([])
  })

  it('takes a category of its own type', async () => {
    const salary = await data.add('categories', { type: 'income' })
    await expect(createTransaction(lunch({ categoryId: salary.id }))).rejects.toThrow(
      'Transaction type expense cannot use category of type income',
    )
  })

  it('keeps to one scope', async () => {
    const spaceId = await data.addSpace({ currency: 'GBP' })
    const shared = await data.add('accounts', { spaceId, userId: 'partner', currency: 'USD' })
    await expect(createTransaction(lunch({ accountId: shared.id }))).rejects.toMatchObject({
      name: 'NotFoundError',
      table: 'accounts',
      id: shared.id,
    })
    activeScope.set({ kind: 'space', spaceId })
    const row = await createTransaction(lunch({ accountId: shared.id }))
    expect(row).toMatchObject({ spaceId, mainCurrency: 'GBP' })
  })

  it('records an occurrence of a template only once', async () => {
    const entry = lunch({ date: new Date(2026, 2, 1) })
    const options = { recurringId: 'template', occurrenceDay: '2026-03-01' }
    const row = await createTransaction(entry, options)
    expect(row.id).toBe(await occurrenceIdOf('template', '2026-03-01'))
    await expect(createTransaction(entry, options)).rejects.toThrow()
    await expect(createTransaction(entry, { ...options, id: 'own' })).rejects.toThrow(
      'an explicit id excludes occurrenceDay',
    )
  })
})

describe('an edit', () => {
  /** As the service leaves it: written under a main currency that has changed since. */
  const priced = () =>
    data.add('transactions', {
      currency: 'USD',
      accountId: dollars.id,
      amount: 1_000,
      amountMain: 90_000,
      mainCurrency: 'RUB',
      fxRate: '90.0',
      note: 'lunch',
      tags: ['food'],
    })

  it('writes what it names and nothing else', async () => {
    const row = await priced()
    const edited = await updateTransaction(row.id, { note: null, fxRate: '90', pricedIn: 'RUB' })
    expect(edited).toEqual({ ...row, note: null, updatedAt: edited.updatedAt })
    const [write] = await data.queue()
    expect(Object.keys(write?.data ?? {}).sort()).toEqual(['note', 'updated_at'])
  })

  it('prices new money in the main currency of today', async () => {
    const row = await priced()
    await expect(updateTransaction(row.id, { amount: 2_000 })).rejects.toMatchObject({
      name: 'MainCurrencyChangedError',
      pricedIn: 'RUB',
      currentMain: 'EUR',
    })
    const change = { amount: 2_000, fxRate: '0.9', pricedIn: 'EUR' }
    expect(await updateTransaction(row.id, change)).toMatchObject({
      amountMain: 1_800,
      mainCurrency: 'EUR',
      fxRate: '0.9',
    })
    expect(await updateTransaction(row.id, { amount: 1_000 })).toMatchObject({ amountMain: 900 })
  })

  it('wants a new rate for a new currency', async () => {
    const row = await priced()
    await expect(updateTransaction(row.id, { currency: 'GBP' })).rejects.toThrow(
      'changing currency requires a matching fxRate',
    )
  })

  it('leaves what a transfer credited until its money, accounts or rate change', async () => {
    const row = await createTransaction(transfer({ transferFxRate: '0.9200' }))
    const same = await updateTransaction(row.id, { transferAmount: 919, transferFxRate: '0.92' })
    expect(same).toMatchObject({ transferAmount: 920, transferFxRate: '0.9200' })
    const other = await updateTransaction(row.id, { transferAmount: 930, transferFxRate: '0.93' })
    expect(other).toMatchObject({ transferAmount: 930, transferFxRate: '0.93' })
  })

  it('can not turn a transfer into one to its own account', async () => {
    const row = await createTransaction(transfer())
    for (const patch of [{ transferAccountId: dollars.id }, { accountId: euros.id }]) {
      await expect(updateTransaction(row.id, patch)).rejects.toThrow(
        'transferAccountId must differ from accountId',
      )
    }
    const swapped = { accountId: euros.id, transferAccountId: dollars.id }
    expect(await updateTransaction(row.id, swapped)).toMatchObject(swapped)
  })

  it('scales the debit with the price in a foreign currency', async () => {
    const original = { amount: 10_000, currency: 'GBP', fxRate: '1.3' }
    const row = await createTransaction(lunch({ amount: 13_000, original }))
    const half = await updateTransaction(row.id, { original: { ...original, amount: 5_000 } })
    expect(half).toMatchObject({ amount: 6_500, amountMain: 5_850, originalAmount: 5_000 })
    expect(await updateTransaction(row.id, { amount: 1_000 })).toMatchObject({
      originalAmount: null,
      originalCurrency: null,
      originalFxRate: null,
    })
  })

  it('happens in the scope of the row, and needs a live membership there', async () => {
    const spaceId = await data.addSpace()
    const theirs = await data.add('transactions', { spaceId, userId: 'partner' })
    expect(await updateTransaction(theirs.id, { note: 'ours' })).toMatchObject({
      spaceId,
      userId: 'partner',
    })
    await expect(updateTransaction(theirs.id, { accountId: euros.id })).rejects.toMatchObject({
      name: 'NotFoundError',
    })
  })

  it('ends the notice that another device had replaced the last one', async () => {
    const [first, second] = [await priced(), await priced()]
    const stale = { sentUpdatedAt: 5, sentData: null }
    noteStaleUploads([first, second].map(({ id }) => ({ id, ...stale })))
    resolveArrivedRows([first, second])
    expect(overwriteView().count).toBe(2)
    await updateTransaction(first.id, { note: 'mine' })
    await softDeleteTransaction(second.id)
    expect(overwriteView().count).toBe(0)
  })
})

it('lists the newest first, also among rows that the service wrote', async () => {
  const morning = await data.add('transactions', { date: new Date('2026-03-01T08:00:00Z') })
  const noon = await data.add('transactions', { date: new Date('2026-03-01T12:00:00Z') })
  await powerSync.execute(`UPDATE transactions SET date = replace(date, 'T', ' ') WHERE id = ?`, [
    noon.id,
  ])
  const into = await createTransaction(transfer({ date: new Date('2026-03-02T00:00:00Z') }))
  await softDeleteTransaction((await data.add('transactions')).id)
  const rows = await transactionsQuery.list().execute()
  expect(rows.map(({ id }) => id)).toEqual([into.id, noon.id, morning.id])
})
