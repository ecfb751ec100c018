/*
 * Runs forms through checking and saving against a test database, then looks at the refusal, the
 * stored row or the queue of writes. Every test gets a new set of accounts with EUR as the main
 * currency; a form is built over them, changed like a user would, and saved through one helper.
 * Many edits open the form on a row, correct that row behind its back and then save, which shows
 * what is taken from the form and what from the row as it is by then. The expected amounts are in
 * minor units and follow from the rates of the day.
 */
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { AlreadyRecordedError } from '@/data/access/errors'
import { findVisible } from '@/data/access/rules'
import {
  createTransaction,
  type TransactionPatch,
  transactionsQuery,
  updateTransaction,
} from '@/data/access/transactions'
import { db } from '@/data/database'
import type { TransactionRecord } from '@/data/schema/records'
import { PERSONAL_SCOPE, type Scope } from '@/data/scope/scope'
import { i18n } from '@/i18n'
import { openTestData, type TestData } from '../../../../testing/data/fixture'
import type { Entry } from './entry'
import { checkEntry, type Refusal, saveEntry } from './save'
import { TestForm, type TestScope, TODAY, YESTERDAY } from './testForm'

let data: TestData
/**
 * Some tests replace this with a wider or emptier scope. The form builders read it when called, so
 * the replacement has to come before the form is built.
 */
let scope: TestScope
let euros: string
let dollars: string
let food: string

beforeEach(async () => {
  data = await openTestData({ mainCurrency: 'EUR' })
  // The order matters: the first two become `euros` and `dollars`, and the yen account is reached
  // by its index, 2.
  const accounts = [
    await data.add('accounts', { currency: 'EUR' }),
    await data.add('accounts', { currency: 'USD' }),
    await data.add('accounts', { currency: 'JPY' }),
  ]
  const categories = [await data.add('categories')]
  scope = { accounts, categories }
  ;[euros = '', dollars = ''] = accounts.map(({ id }) => id)
  food = categories[0]?.id ?? ''
})
afterEach(() => data.close())

/**
 * With a row, the form is read against that row instead of on its own.
 */
const check = (form: TestForm, row?: TransactionRecord) => checkEntry(form.read(row), i18n.t)

/** Saves what the form holds; gives the refusal when there is one. */
async function save(form: TestForm, to: Scope = PERSONAL_SCOPE): Promise<Refusal | null> {
  const checked = check(form)
  if (!checked.ok) return checked
  // Compared by identity with the constant. A new transaction in a shared budget is no move, since
  // there is no earlier row to take away.
  const moved = form.subject.kind === 'edit' && to !== PERSONAL_SCOPE
  // The callback lets the save check the form again over a row it passes in. The tests that
  // correct a row after opening the form depend on this.
  await saveEntry(checked, { scope: to, moved }, (row) => check(form, row))
  return null
}

async function stored(form: TestForm): Promise<TransactionRecord | undefined> {
  // Expecting null here makes a refusal show up with its place and text, before the list is read.
  // The tests that use this save a single transaction, so the first of the list is the one.
  expect(await save(form)).toBeNull()
  const [latest] = await transactionsQuery.list().execute()
  return latest
}

/**
 * The patch comes last and wins over the defaults. 20 typed for euros or dollars is 2000 in minor
 * units.
 */
const lunch = (patch: Partial<Entry> = {}) =>
  new TestForm(scope).change({ accountId: euros, amount: '20', ...patch })

// Some rows have two causes at once: the one without an account has no amount either, and the one
// without a destination also lacks a transfer rate. The earlier cause must win.
describe('a refusal stands where its cause is, the first one first', () => {
  const transfer = (patch: Partial<Entry> = {}) =>
    lunch({ type: 'transfer', transferAccountId: dollars, ...patch })
  const pair = { from: 'EUR', to: 'USD' }
  // A price in euros on a dollar account, so a rate from EUR to USD is needed. At 0.0001, 20 EUR
  // would charge 0.002 USD, which rounds to no cents.
  const abroad = (patch: Partial<Entry>) =>
    lunch({ accountId: dollars, amountCurrency: 'EUR', ...patch })

  // The last column holds functions because the table is built while tests are collected, before
  // `beforeEach` has filled the scope and the account ids.
  test.each<[string, Refusal['place'], string, () => TestForm]>([
    [
      'an open question',
      'form',
      'First choose',
      () => lunch().change({ accountId: dollars, type: 'transfer' }),
    ],
    ['no account', 'account', 'Select an account', () => lunch({ accountId: null, amount: '' })],
    ['no amount', 'amount', 'Enter a valid amount', () => lunch({ amount: '0' })],
    [
      'decimals of yen',
      'amount',
      'no fractional part',
      () => lunch({ amountCurrency: 'JPY', amount: '1.5' }),
    ],
    [
      'a rate of nothing',
      'cross',
      'Enter a valid rate',
      () => abroad({ cross: { by: 'rate', text: '0', pair } }),
    ],
    [
      'nothing charged',
      'cross',
      'in USD rounds to zero',
      () => abroad({ cross: { by: 'rate', text: '0.0001', pair } }),
    ],
    [
      'two separators',
      'cross',
      'Enter a valid amount',
      () => abroad({ cross: { by: 'debited', text: '1.2.3', pair } }),
    ],
    [
      'an amount beyond all',
      'cross',
      'Enter a valid rate',
      () => abroad({ amount: '100000', cross: { by: 'rate', text: '999999999999', pair } }),
    ],
    [
      'no rate into the main currency',
      'form',
      'without a rate',
      () => lunch({ accountId: scope.accounts[2]?.id ?? '' }),
    ],
    [
      'no destination',
      'toAccount',
      'different destination',
      () => transfer({ transferAccountId: euros }),
    ],
    ['no transfer rate', 'transferRate', 'rate greater than zero', () => transfer()],
    [
      'nothing credited',
      'transferRate',
      'in USD rounds to zero',
      () => transfer({ transferRate: '0.0001', transferPair: pair }),
    ],
  ])('%s', async (_cause, place, text, form) => {
    expect(await save(form())).toMatchObject({ place, text: expect.stringContaining(text) })
    // A refused entry must leave no write behind; the accounts added by the set-up don't show in
    // the queue.
    expect(await data.queue()).toEqual([])
  })
})

describe('a new transaction', () => {
  test('is saved with its trimmed note, priced in the main currency', async () => {
    const form = lunch({ accountId: dollars, note: ' soup ' }).change({
      categoryIds: { expense: food, income: null },
    })
    // 20 USD at the day's rate of 0.9 makes 18 EUR, hence 1800.
    expect(await stored(form)).toMatchObject({
      amount: 2000,
      currency: 'USD',
      amountMain: 1800,
      categoryId: food,
      note: 'soup',
      date: TODAY,
    })
  })

  test('paid in another currency keeps what was paid', async () => {
    const form = lunch({ accountId: dollars, amountCurrency: 'EUR' })
    // `amount` is what the account is charged: 2000 × 1.1 = 2200. The typed price stays beside it
    // with its currency and rate.
    expect(await stored(form)).toMatchObject({
      amount: 2200,
      originalAmount: 2000,
      originalCurrency: 'EUR',
      originalFxRate: '1.1',
    })
  })

  test('begins a recurring one, which is next due after it', async () => {
    await save(lunch({ repeat: 'monthly', accountId: dollars, amountCurrency: 'EUR' }))
    const template = await db.selectFrom('recurringTransactions').selectAll().executeTakeFirst()
    // The template repeats the price of 20 EUR, not the 22 USD that this one payment was charged.
    expect(template).toMatchObject({ amount: 2000, currency: 'EUR', autoPost: true })
    expect(template?.rrule).toBe('FREQ=MONTHLY;BYMONTHDAY=10')
    // Cutting off the year and month leaves the day, which must agree with the rule above.
    expect(template?.nextDate.slice(8)).toBe('10')
    const [transaction] = await transactionsQuery.list().execute()
    expect(transaction?.recurringId).toBe(template?.id)
  })

  test('transfers within one currency at 1', async () => {
    const wallet = await data.add('accounts', { currency: 'EUR' })
    scope = { ...scope, accounts: [...scope.accounts, wallet] }
    const form = lunch({ type: 'transfer', transferAccountId: wallet.id })
    // No rate was typed; between equal currencies none is asked for, and 1 is stored.
    expect(await stored(form)).toMatchObject({ transferAmount: 2000, transferFxRate: '1' })
  })
})

describe('an edit', () => {
  const edited = async (row: TransactionRecord, patch: Partial<Entry>) => {
    // The form opens on the row as passed in, which may be older than the stored one; the result
    // is read afresh by its id.
    const form = TestForm.edit(scope, row).change(patch)
    expect(await save(form)).toBeNull()
    return findVisible(db, 'transactions', row.id)
  }
  const add = (fields: object = {}) =>
    createTransaction({
      type: 'expense',
      amount: 2000,
      currency: 'EUR',
      fxRate: '1',
      accountId: euros,
      categoryId: food,
      date: YESTERDAY,
      tags: ['work'],
      ...fields,
    })

  test('keeps the type, which the form may only look away from', async () => {
    const row = await add()
    const form = TestForm.edit(scope, row).change({ type: 'transfer' })
    expect(await save(form)).toMatchObject({ place: 'form', text: expect.stringContaining('type') })
    // Each type has its own chosen category in the entry, so looking at a transfer doesn't lose
    // that of the expense.
    expect(form.change({ type: 'expense' }).read().category?.id).toBe(food)
  })

  test('writes only what it changes: another device may have corrected the rest', async () => {
    const lunch = await add()
    const original = { amount: 10000, currency: 'EUR', fxRate: '1.08' }
    const abroad = { accountId: dollars, currency: 'USD', fxRate: '0.9', amount: 10800, original }
    const later = new Date(2026, 2, 9, 15)
    for (const row of [lunch, await add(abroad)]) {
      // The form will still hold the 2000 or 10800 of the older row. As only the date changes, the
      // corrected amount and note must survive.
      await updateTransaction(row.id, { amount: 3000, note: 'soup' })
      const corrected = { amount: 3000, note: 'soup' }
      expect(await edited(row, { date: later })).toMatchObject({ ...corrected, date: later })
    }
    expect(await edited(lunch, { amount: '50' })).toMatchObject({ amount: 5000, note: 'soup' })

    // As the service may write a rate of 1.
    await db.updateTable('transactions').set({ fxRate: '1.00000000' }).execute()
    // Read again so that the form starts from the rate with its zeros. `1.00000000` must not count
    // as a change from 1, or the later correction to 4000 would be overwritten.
    const found = await findVisible(db, 'transactions', lunch.id)
    if (!found) throw new Error('the lunch is gone')
    await updateTransaction(lunch.id, { amount: 4000 })
    expect(await edited(found, { note: 'stew' })).toMatchObject({ amount: 4000, note: 'stew' })

    const writes = await data.queue()
    await edited(await add(), {})
    // The one new write is that of `add`; an edit that changes nothing adds none.
    expect(await data.queue()).toHaveLength(writes.length + 1)
  })

  test('drops an original that no longer agrees with the amount, whatever else it changes', async () => {
    const original = { originalAmount: 10000, originalCurrency: 'EUR', originalFxRate: '1.08' }
    // Written straight into the table, which allows a mismatch: the original makes 10000 × 1.08 =
    // 10800, and the row has the fixture's own amount.
    const row = await data.add('transactions', { accountId: dollars, currency: 'USD', ...original })
    expect(await edited(row, {})).toMatchObject({ amount: row.amount, originalAmount: null })
  })

  test('leaves tags alone, and a category that is gone', async () => {
    const row = await add()
    scope = { ...scope, categories: [] }
    // The category is missing from the form's scope and marked as deleted in the database, yet the
    // row must keep its id.
    await db.updateTable('categories').set({ deletedAt: new Date() }).execute()
    expect(await edited(row, { amount: '30' })).toMatchObject({
      amount: 3000,
      tags: ['work'],
      categoryId: food,
    })
  })

  test('takes an amount that it leaves alone from the row as it is by then', async () => {
    const wallet = await data.add('accounts', { currency: 'EUR' })
    scope = { ...scope, accounts: [...scope.accounts, wallet] }
    const pay = { accountId: dollars, currency: 'USD', fxRate: '0.92' }
    const original = { amount: 10000, currency: 'EUR', fxRate: '1.08' }
    const transfer = {
      type: 'transfer',
      categoryId: null,
      transferAccountId: dollars,
      transferAmount: 2160,
      transferFxRate: '1.08',
    }
    // Each case gives the saved fields, the correction made meanwhile, the form's change and the
    // outcome. The corrected amount is priced anew: 3000 × 1.08 = 3240 on the dollar account, 3000
    // × 0.9 = 2700 in euros, 20000 × 1.1 = 22000 at the new day's rate, and 3000 × 1.2 = 3600
    // credited.
    const cases: [saved: object, correction: TransactionPatch, Partial<Entry>, object][] = [
      [{}, { amount: 3000 }, { accountId: wallet.id }, { amount: 3000 }],
      [{}, { amount: 3000 }, { accountId: dollars }, { originalAmount: 3000, amount: 3240 }],
      [pay, { amount: 3000 }, { date: TODAY }, { amount: 3000, amountMain: 2700 }],
      [
        { ...pay, amount: 10800, original },
        { amount: 21600, original: { ...original, amount: 20000 } },
        { date: TODAY },
        { originalAmount: 20000, amount: 22000 },
      ],
      [
        transfer,
        { amount: 3000, transferAmount: 3240, transferFxRate: '1.08' },
        { transferRate: '1.2' },
        { amount: 3000, transferAmount: 3600 },
      ],
    ]
    for (const [saved, correction, change, result] of cases) {
      const row = await add(saved)
      // Must come after the row was read, so that the form opens on outdated values.
      await updateTransaction(row.id, correction)
      expect(await edited(row, change)).toMatchObject(result)
    }
  })

  test('charges a corrected price at the rate that the row has by then', async () => {
    const original = { amount: 12000, currency: 'RSD', fxRate: '0.00853242320819' }
    const taxi = await add({ amount: 102, original })
    // Ten times the rounded 1.02 would be less than the rate makes of it.
    expect(await edited(taxi, { amount: '1200' })).toMatchObject({
      amount: 1024,
      originalAmount: 120000,
      originalFxRate: original.fxRate,
    })
    // `taxi` still carries the old rate. The expected 60000 × 0.09 = 5400 proves that the stored
    // one is used.
    await updateTransaction(taxi.id, { amount: 1080, original: { ...original, fxRate: '0.09' } })
    expect(await edited(taxi, { amount: '600' })).toMatchObject({ amount: 5400 })
  })

  test('of a transfer credits what the form has shown, at the saved rate to the last digit', async () => {
    // 2000 × 0.92 would be 1840. The saved 1850 differs on purpose, so a credit worked out again
    // would be noticed.
    const row = await add({
      type: 'transfer',
      accountId: dollars,
      currency: 'USD',
      fxRate: '0.92',
      categoryId: null,
      transferAccountId: euros,
      transferAmount: 1850,
      transferFxRate: '0.920000',
    })
    // On its new day the main rate is another one.
    const change = { date: TODAY }
    const { credited } = TestForm.edit(scope, row).change(change).read()
    expect(credited).toBe('18.50\u00a0EUR')
    expect(await edited(row, change)).toMatchObject({
      fxRate: '0.9',
      transferAmount: 1850,
      transferFxRate: '0.920000',
    })
  })

  test('moves to a shared budget with its tags', async () => {
    const spaceId = await data.addSpace()
    const joint = await data.add('accounts', { spaceId, currency: 'EUR' })
    const row = await add()
    const form = TestForm.edit({ accounts: [joint] }, row).change({ accountId: joint.id })
    await updateTransaction(row.id, { amount: 3000 })
    expect(await save(form, { kind: 'space', spaceId })).toBeNull()
    expect(await findVisible(db, 'transactions', row.id)).toBeNull()
    // Matching against a list of one also proves that the move leaves no second copy in the
    // budget. The category stays behind, while the tags and the corrected amount come along.
    expect(await transactionsQuery.list({ kind: 'space', spaceId }).execute()).toMatchObject([
      { accountId: joint.id, categoryId: null, tags: ['work'], amount: 3000 },
    ])
  })
})

test('an occurrence is recorded once', async () => {
  const template = await data.add('recurringTransactions', { accountId: euros, categoryId: food })
  // Builds a new form each time, as if the same occurrence had been opened twice. The second
  // passes the check and fails in the save itself, so it throws instead of returning a refusal.
  const form = () => new TestForm(scope, { kind: 'occurrence', template, day: '2026-02-01' })
  expect(await stored(form())).toMatchObject({ recurringId: template.id, categoryId: food })
  await expect(save(form())).rejects.toThrow(AlreadyRecordedError)
})
