import { describe, expect, it } from 'vitest'
import type { RateResolution } from '@/core'
import { planEdit } from './editPlan'

const auto = (rate: string): RateResolution => ({ kind: 'auto', rate, date: '2025-03-12' })

describe('the pricing of an edited record', () => {
  // 100.00 USD, debited from a EUR account, in a budget in RUB.
  const saved = {
    currency: 'EUR',
    amount: 9_200,
    original: { amount: 10_000, currency: 'USD', fxRate: '0.92' },
    mainCurrency: 'RUB',
    fxRate: '98',
    accountId: 'card',
    date: '2025-03-09',
  }
  const edited = {
    opCurrency: 'usd',
    currency: 'EUR',
    mainCurrency: 'RUB',
    amount: 10_000,
    accountId: 'card',
    date: '2025-03-09',
  }
  const fresh = { main: auto('99'), cross: auto('0.93') }

  it('stays as it is when nothing moved', () => {
    expect(planEdit({ saved, edited, fresh })).toMatchObject({ source: 'unchanged', amount: 9_200 })
  })

  it('scales the debit when only the amount moved', () => {
    expect(planEdit({ saved, edited: { ...edited, amount: 5_000 }, fresh })).toMatchObject({
      source: 'record',
      fxRate: '98',
      amount: 4_600,
      original: { amount: 5_000, fxRate: '0.92' },
      notices: [{ kind: 'debited', before: 9_200, after: 4_600 }],
    })
  })

  it('takes the rates of a new day, unless the user keeps the old ones', () => {
    const moved = { ...edited, date: '2025-03-12' }
    expect(planEdit({ saved, edited: moved, fresh })).toMatchObject({
      source: 'fresh',
      fxRate: '99',
      amount: 9_300,
      notices: [
        { kind: 'cross-rate', before: '0.92', after: '0.93' },
        { kind: 'debited', before: 9_200, after: 9_300 },
        { kind: 'main-rate', before: '98', after: '99' },
      ],
      canKeepRecordRate: true,
    })
    expect(planEdit({ saved, edited: moved, fresh, keepRecordRate: true })).toMatchObject({
      source: 'record',
      amount: 9_200,
    })
  })

  it('names the pair whose rate is missing', () => {
    const inYen = { ...edited, opCurrency: 'JPY' }
    expect(planEdit({ saved, edited: inYen, fresh: { main: auto('99'), cross: null } })).toEqual({
      ok: false,
      reason: 'missing-rate',
      from: 'JPY',
      to: 'EUR',
    })
  })
})
