import { describe, expect, it } from 'vitest'
import {
  agreementOccurrenceInput,
  contributionOccurrenceInput,
  occurrenceDebit,
} from './occurrenceInputs'

describe('what an occurrence takes from its account', () => {
  const debit = (fields: Partial<Parameters<typeof occurrenceDebit>[0]>) =>
    occurrenceDebit({
      amount: 1_000,
      templateCurrency: 'usd',
      accountCurrency: 'EUR',
      crossRate: '0.9',
      ...fields,
    })

  it.each<[string, Parameters<typeof debit>[0], object]>([
    [
      'the same in one currency',
      { accountCurrency: 'USD', crossRate: null },
      { ok: true, amount: 1_000, currency: 'USD', original: null },
    ],
    [
      'the converted amount, with the original beside it',
      {},
      {
        ok: true,
        amount: 900,
        currency: 'EUR',
        original: { amount: 1_000, currency: 'USD', fxRate: '0.9' },
      },
    ],
    ['nothing without a rate', { crossRate: null }, { ok: false, message: 'нет курса USD -> EUR' }],
    [
      'nothing at a rate that leaves nothing',
      { crossRate: '0.0001' },
      { ok: false, message: 'курс 0.0001 USD -> EUR непригоден (too_small)' },
    ],
  ])('%s', (_, fields, result) => {
    expect(debit(fields)).toEqual(result)
  })
})

const date = new Date('2026-03-01')
const mains = { personalMain: 'RUB', spaceMain: 'EUR', date }

describe('a contribution', () => {
  const occurrence = {
    ...mains,
    amount: 1_000,
    from: { accountId: 'mine', currency: 'USD' },
    to: { accountId: 'ours', currency: 'GBP' },
    transferRate: '0.8',
    fromMainRate: '90',
    toMainRate: '1.2',
    note: 'rent',
  }

  it('states each half in its own currency, with the rate into its main one', () => {
    expect(contributionOccurrenceInput(occurrence)).toEqual({
      ok: true,
      input: {
        from: { accountId: 'mine', amount: 1_000, fxRate: '90', pricedIn: 'RUB' },
        to: { accountId: 'ours', amount: 800, fxRate: '1.2', pricedIn: 'EUR' },
        date,
        note: 'rent',
      },
    })
  })

  it.each([
    [{ transferRate: null }, 'нет курса USD -> GBP'],
    [{ transferRate: '0.0001' }, 'курс USD -> GBP непригоден (rate-rounds-to-zero)'],
    [{ fromMainRate: null }, 'нет курса USD -> RUB'],
    [{ toMainRate: 'x' }, 'курс GBP -> EUR непригоден (invalid-rate)'],
  ])('is refused: %o', (fields, message) => {
    expect(contributionOccurrenceInput({ ...occurrence, ...fields })).toEqual({
      ok: false,
      message,
    })
  })
})

describe('an agreed contribution', () => {
  const agreed = {
    ...mains,
    amount: 1_000,
    budgetCurrency: 'EUR',
    from: { accountId: 'mine', currency: 'USD' },
    to: { accountId: 'ours', currency: 'EUR' },
    budgetToFromRate: '1.1',
    budgetToTargetRate: null,
    fromMainRate: '90',
    toMainRate: null,
  }

  it('counts both halves from the agreed amount', () => {
    expect(agreementOccurrenceInput(agreed)).toMatchObject({
      input: {
        from: { amount: 1_100, fxRate: '90' },
        to: { amount: 1_000, fxRate: '1' },
        note: null,
      },
    })
  })

  it('is refused without a rate into the paying account', () => {
    expect(
      agreementOccurrenceInput({ ...agreed, budgetToFromRate: null, fromMainRate: null }),
    ).toEqual({ ok: false, message: 'нет курса EUR -> USD' })
  })
})
