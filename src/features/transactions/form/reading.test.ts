import { describe, expect, test } from 'vitest'
import type { TransactionRecord } from '@/data/schema/records'
import { accountRecord, recurringRecord, transactionRecord } from '../../../../testing/data/records'
import { editOf, isEntryChanged, openEntry, settleEntry, sidesOf } from './entry'
import { nextStep } from './steps'
import { TestForm, TODAY, YESTERDAY } from './testForm'

const accounts = [
  accountRecord({ id: 'euros', currency: 'EUR' }),
  accountRecord({ id: 'dollars', currency: 'USD' }),
  accountRecord({ id: 'pounds', currency: 'GBP' }),
]
const open = () => new TestForm({ accounts })
const edit = (row: Partial<TransactionRecord>) =>
  TestForm.edit({ accounts }, transactionRecord({ date: YESTERDAY, ...row }))

describe('an amount keeps the currency that it was typed in', () => {
  test('when an expense moves to another account, at the automatic rate', () => {
    const form = open().change({ accountId: 'euros' }).change({ amount: '20' })
    const { asks, crossPreview } = form.change({ accountId: 'dollars' }).read()
    expect(asks).toEqual([])
    expect(crossPreview).toMatchObject({ debited: '22.00\u00a0USD', rate: '1.1' })
    expect(form.change({ accountId: 'euros' }).read()).toMatchObject({ cross: null, amount: 2000 })
  })

  test('an empty one follows the account', () => {
    const form = open().change({ accountId: 'euros' }).change({ amount: '20' })
    form.change({ amount: '' }).change({ accountId: 'dollars' })
    expect(form.read()).toMatchObject({ currency: 'USD', cross: null })
  })

  test('a transfer asks instead, and so does an expense that becomes one', () => {
    const paid = open().change({ accountId: 'dollars', amountCurrency: 'EUR', amount: '20' })
    const form = paid.change({ type: 'transfer' })
    expect(form.read().asks).toEqual([{ kind: 'amount', amount: '20', from: 'EUR', to: 'USD' }])
    expect(form.answer('keep').read()).toMatchObject({ asks: [], amount: 2000, currency: 'USD' })
    expect(form.change({ accountId: 'euros' }).answer('reenter').entry.amount).toBe('')
  })
})

describe('what was typed for two currencies', () => {
  const typed = (by: 'rate' | 'debited', text: string) => {
    const form = open().change({ accountId: 'dollars', amountCurrency: 'EUR', amount: '20' })
    return form.change({ cross: { by, text, pair: { from: 'EUR', to: 'USD' } } })
  }

  test('is put aside with a question for others, and back with the first', () => {
    const form = typed('rate', '1.25').change({ accountId: 'pounds' })
    expect(form.read()).toMatchObject({
      asks: [{ kind: 'cross', said: { text: '1.25' }, history: '0.8' }],
      crossPreview: null,
    })
    form.change({ accountId: 'dollars' })
    expect(form.read()).toMatchObject({ asks: [], crossPreview: { debited: '25.00\u00a0USD' } })
    form.change({ accountId: 'pounds' }).answer('keep')
    expect(form.read()).toMatchObject({ asks: [], crossPreview: { debited: '16.00\u00a0GBP' } })
  })

  test('gives way to the automatic rate once it is erased', () => {
    expect(typed('debited', '30').read().crossPreview?.rate).toBe('1.5')
    expect(typed('debited', '').read().crossPreview?.rate).toBe('1.1')
  })

  test('can grow beyond every amount without harm', () => {
    expect(typed('rate', '999999999999').change({ amount: '10000' }).read().crossPreview).toBeNull()
  })

  test('without an automatic rate a rate or the account’s amount is missing', () => {
    const form = open().change({ accountId: 'pounds', amountCurrency: 'RSD', amount: '20' })
    expect(form.read().missingRate).toEqual({ from: 'RSD', to: 'GBP', cross: true, canKeep: false })
  })
})

test('a transfer’s rate is asked about when the destination changes', () => {
  const form = open().change({ type: 'transfer', accountId: 'euros', amount: '20' })
  form.change({ transferAccountId: 'dollars' })
  form.change({ transferRate: '1.2', transferPair: form.read().transfer })
  expect(form.read()).toMatchObject({ asks: [], credited: '24.00\u00a0USD' })
  form.change({ transferAccountId: 'pounds' })
  expect(form.read().asks).toMatchObject([{ kind: 'rate', rate: '1.2' }])
  expect(form.answer('reenter').read()).toMatchObject({ asks: [], credited: null })
})

describe('an edited payment in another currency', () => {
  const hotel = () =>
    edit({
      accountId: 'dollars',
      amount: 10800,
      currency: 'USD',
      amountMain: 9720,
      fxRate: '0.900',
      originalAmount: 10000,
      originalCurrency: 'EUR',
      originalFxRate: '1.08',
    })

  test('opens as it was paid, and grows with its amount', () => {
    expect(hotel().read()).toMatchObject({
      entry: { amount: '100.00' },
      crossPreview: { debited: '108.00\u00a0USD', rescaled: false },
      mainPlan: { kind: 'record', rate: '0.900' },
    })
    const half = hotel().change({ amount: '50' }).read()
    expect(half.crossPreview).toEqual({ debited: '54.00\u00a0USD', rate: '1.08', rescaled: true })
  })

  test('takes the rate of its new day, unless the user keeps the old one or goes back', () => {
    const form = hotel().change({ date: TODAY })
    expect(form.read()).toMatchObject({
      crossPreview: { debited: '110.00\u00a0USD' },
      crossDate: { notice: { before: '1.08', after: '1.1' } },
    })
    expect(form.change({ date: YESTERDAY }).read().crossPreview?.debited).toBe('108.00\u00a0USD')
    form.change({ date: TODAY, keepCrossRate: true })
    expect(form.read().crossPreview?.debited).toBe('108.00\u00a0USD')
  })

  test('stays as it is on another day when the user had set the rate', () => {
    const form = edit({
      accountId: 'dollars',
      amount: 12000,
      currency: 'USD',
      originalAmount: 10000,
      originalCurrency: 'EUR',
      originalFxRate: '1.2',
    })
    expect(form.change({ date: TODAY }).read().crossPreview?.debited).toBe('120.00\u00a0USD')
  })

  test('asks what another account was charged', () => {
    const { asks } = hotel().change({ accountId: 'pounds' }).read()
    expect(asks).toMatchObject([{ kind: 'cross', said: { by: 'debited', text: '108.00' } }])
  })
})

describe('the rate into the main currency', () => {
  const lunch = () => edit({ accountId: 'dollars', amount: 2000, currency: 'USD', fxRate: '0.95' })

  test('stays on the transaction’s own day, else the user may keep it', () => {
    expect(lunch().change({ amount: '30' }).read()).toMatchObject({
      mainPlan: { kind: 'record' },
      rateLine: { basis: { kind: 'record' }, amount: '28.50\u00a0EUR' },
    })
    const moved = lunch().change({ date: TODAY })
    expect(moved.read()).toMatchObject({
      mainPlan: { notice: { before: '0.95', after: '0.9' }, canKeep: true },
      noticeOpen: false,
    })
    expect(moved.change({ keepMainRate: true }).read().mainPlan.kind).toBe('record')
  })

  test('is told in the main currency of its time', () => {
    const old = { accountId: 'dollars', amount: 2000, currency: 'USD', fxRate: '98' }
    const form = edit({ ...old, mainCurrency: 'RUB' })
    expect(form.read()).toMatchObject({
      rateLine: { amount: '1,960.00\u00a0RUB' },
      pricedIn: 'RUB',
    })
    // Once the amount changes, the old rate has no meaning any more.
    expect(form.change({ amount: '30' }).read()).toMatchObject({
      noticeOpen: true,
      pricedIn: 'EUR',
    })
  })
})

test('the form asks for what is empty, one thing after the other', () => {
  const form = open().change({ amount: '20' })
  expect(nextStep('amount', form.read())).toBe('category')
  expect(nextStep('category', form.read())).toBe('account')
  form.change({ accountId: 'pounds', amountCurrency: 'RSD' })
  expect(nextStep('account', form.read())).toBe('cross')
  form.change({ type: 'transfer', accountId: 'euros' })
  expect(nextStep('amount', form.read())).toBe('toAccount')
  expect(nextStep('toAccount', form.change({ transferAccountId: 'dollars' }).read())).toBe(
    'transferRate',
  )
  expect(nextStep('toAccount', form.change({ transferAccountId: 'euros' }).read())).toBeNull()
})

describe('the form’s own choice', () => {
  const card = accountRecord({ id: 'card' })
  const old = accountRecord({ id: 'old', archived: true })
  const blank = openEntry({ kind: 'new' }, [], TODAY, 'en')
  const picks = { picksAccount: true, fixedType: null }

  test('is the only account in use, which is no change by the user', () => {
    const entry = settleEntry(blank, [old, card], picks)
    expect(sidesOf(entry, [old, card]).account).toBe(card)
    expect(isEntryChanged(blank, entry)).toBe(false)
    expect(settleEntry(blank, [old, card], { ...picks, picksAccount: false })).toBe(blank)
    expect(settleEntry(blank, accounts, picks)).toBe(blank)
  })

  test('stands back when the user’s own choice is in the scope again', () => {
    const chosen = { ...blank, accountId: 'euros' }
    const elsewhere = settleEntry(chosen, [card], picks)
    expect(sidesOf(elsewhere, [card]).account).toBe(card)
    expect(sidesOf(elsewhere, accounts).account?.id).toBe('euros')
  })
})

test('a saved transaction has its own type again once its move is taken back', () => {
  const moving = { picksAccount: true, fixedType: null }
  const saved = openEntry(editOf(transactionRecord()), accounts, TODAY, 'en')
  const switched = settleEntry({ ...saved, type: 'income' }, accounts, moving)
  expect(switched.type).toBe('income')
  expect(settleEntry(switched, accounts, { ...moving, fixedType: 'expense' }).type).toBe('expense')
})

test('an occurrence opens on its day with the template’s amount, whatever the account’s currency', () => {
  const template = recurringRecord({ accountId: 'dollars', amount: 5000, currency: 'EUR' })
  const form = new TestForm({ accounts }, { kind: 'occurrence', day: '2026-02-01', template })
  expect(form.entry.date).toEqual(new Date(2026, 1, 1, 12))
  expect(form.read()).toMatchObject({ amount: 5000, cross: { from: 'EUR', to: 'USD' } })
  expect(isEntryChanged(form.opened, form.entry)).toBe(false)
})
