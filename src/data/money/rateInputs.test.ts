import { describe, expect, it } from 'vitest'
import { i18n } from '@/i18n'
import {
  type FxRateRefusal,
  needsFxRate,
  rateRefusalText,
  resolveFxRate,
  resolveTransfer,
} from './rateInputs'

const toEuro = (fxRateInput: string, fields: { amount?: number; verbatim?: boolean } = {}) =>
  resolveFxRate({ txCurrency: 'USD', mainCurrency: 'EUR', amount: 100, fxRateInput, ...fields })

describe('the rate into the main currency', () => {
  it.each([
    [' 1,5 ', '1.5'],
    ['.5', '0.5'],
    ['5.', '5'],
    ['1.123456789012345', '1.12345678901'],
  ])('reads "%s" as %s', (input, fxRate) => {
    expect(toEuro(input)).toEqual({ ok: true, fxRate })
  })

  it.each([
    '',
    '0',
    '0,0',
    '1.2.3',
    '1,2,3',
    '-1',
    '12345678901234',
    `0.${'0'.repeat(10)}12345678901`,
  ])('refuses "%s"', (input) => {
    expect(toEuro(input)).toEqual({ ok: false, reason: 'invalid-rate' })
  })

  it('refuses a rate at which the amount is more than a record can hold', () => {
    expect(toEuro('999999999999', { amount: 10_000 })).toMatchObject({ reason: 'invalid-rate' })
  })

  it('keeps a rate that is already one to the last digit', () => {
    expect(toEuro(' 0.123456789012345 ', { verbatim: true })).toMatchObject({
      fxRate: '0.123456789012345',
    })
  })

  it('refuses a rate at which the amount vanishes', () => {
    const yen = { txCurrency: 'JPY', mainCurrency: 'EUR', fxRateInput: '0.004' }
    expect(resolveFxRate({ ...yen, amount: 1 })).toMatchObject({ reason: 'rate-rounds-to-zero' })
    expect(resolveFxRate({ ...yen, amount: 100 })).toEqual({ ok: true, fxRate: '0.004' })
    expect(resolveFxRate({ ...yen, amount: 0 })).toMatchObject({ ok: true })
  })

  it('needs none within one currency, and a main currency to lead to', () => {
    const rate = { txCurrency: 'usd', fxRateInput: '?', amount: 1 }
    expect(resolveFxRate({ ...rate, mainCurrency: 'USD' })).toEqual({ ok: true, fxRate: '1' })
    expect(resolveFxRate({ ...rate, mainCurrency: null })).toMatchObject({
      reason: 'no-main-currency',
    })
    expect([
      needsFxRate('usd', 'USD'),
      needsFxRate('USD', null),
      needsFxRate('USD', 'EUR'),
    ]).toEqual([false, false, true])
  })
})

describe('a transfer', () => {
  it.each([
    [10_000, 'JPY', '151.2345', { ok: true, transferAmount: 15_123, transferFxRate: '151.2345' }],
    [10_000, 'JPY', '0.00001', { ok: false, reason: 'rate-rounds-to-zero' }],
    [0, 'JPY', '150', { ok: false, reason: 'invalid-rate' }],
    [0, 'usd', '', { ok: true, transferAmount: 0, transferFxRate: '1' }],
  ])('of %i USD to %s at "%s"', (amount, destinationCurrency, rateInput, expected) => {
    const transfer = { amount, sourceCurrency: 'USD', destinationCurrency, rateInput }
    expect(resolveTransfer(transfer)).toEqual(expected)
  })

  it('credits what it did before as long as its amount stays', () => {
    const stored = { amount: 10_000, transferAmount: 15_000 }
    const credited = (amount: number, rateInput = '151.2') =>
      resolveTransfer({
        amount,
        sourceCurrency: 'USD',
        destinationCurrency: 'JPY',
        rateInput,
        stored,
      })
    expect(credited(10_000)).toMatchObject({ transferAmount: 15_000, transferFxRate: '151.2' })
    expect(credited(20_000)).toMatchObject({ transferAmount: 30_240 })
    expect(credited(10_000, '?')).toEqual({ ok: false, reason: 'invalid-rate' })
  })
})

it('says in which currency an amount vanished', () => {
  const text = (reason: FxRateRefusal, currency: string) =>
    rateRefusalText(reason, currency, 'form.fxRateInvalid', i18n.t)
  expect(text('rate-rounds-to-zero', 'EUR')).toContain('EUR')
  expect(text('rate-rounds-to-zero', '')).toBe('Enter a valid rate')
  expect(text('invalid-rate', 'EUR')).toBe('Enter a valid rate')
})
