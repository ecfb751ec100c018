import { describe, expect, it } from 'vitest'
import { transactionRecord } from '../../../testing/data/records'
import { NO_ORIGINAL, originalColumns, resolveOriginalEdit } from './originals'

describe('an edit of 90.00 EUR that were paid as 100.00 USD', () => {
  const original = { amount: 10_000, currency: 'USD', fxRate: '0.9' }
  const row = transactionRecord({ amount: 9_000, ...originalColumns(original) })
  const half = { ...original, amount: 5_000 }

  it.each([
    ['a new note keeps the original', {}, { ok: true }],
    ['a new amount drops it', { amount: 8_000 }, { ok: true, amount: 8_000, columns: NO_ORIGINAL }],
    ['half the price halves the debit', { original: half }, { amount: 4_500 }],
    [
      'at a rate of its own, too',
      { original: { ...half, fxRate: '0.8' } },
      { amount: 4_000, columns: { originalFxRate: '0.8' } },
    ],
    ['a typed debit must fit', { amount: 9_000, original: half }, { reason: 'inconsistent' }],
    [
      'another currency keeps the debit',
      { currency: 'GBP', original: half },
      { reason: 'inconsistent' },
    ],
    ['null removes the original', { original: null }, { ok: true, columns: NO_ORIGINAL }],
  ])('%s', (_, edit, expected) => {
    expect(resolveOriginalEdit(row, edit)).toMatchObject(expected)
  })

  it('prices a new amount at its rate, from which the rounded debit may be far', () => {
    const taxi = { amount: 12_000, currency: 'RSD', fxRate: '0.00853242320819' }
    const booked = transactionRecord({ amount: 102, ...originalColumns(taxi) })
    const original = { ...taxi, amount: 120_000 }
    expect(resolveOriginalEdit(booked, { original })).toEqual({
      ok: true,
      amount: 1_024,
      columns: originalColumns(original),
    })
  })

  it('is refused for a transfer', () => {
    expect(resolveOriginalEdit({ ...row, type: 'transfer' }, { original })).toEqual({
      ok: false,
      reason: 'not_allowed',
    })
  })

  it('clears an original of which only a part is left', () => {
    const partial = { ...row, originalFxRate: null }
    expect(resolveOriginalEdit(partial, {})).toMatchObject({ columns: NO_ORIGINAL })
  })

  it('leaves a row without an original alone', () => {
    expect(resolveOriginalEdit(transactionRecord(), { amount: 5 })).toEqual({ ok: true, amount: 5 })
  })
})
