import { describe, expect, it } from 'vitest'
import { accountRecord, transactionRecord } from '../../../testing/data/records'
import { accountBalance, dashboardFigures, pickableAccounts } from './balances'

const dollars = accountRecord({
  id: 'dollars',
  currency: 'USD',
  initialBalance: 5_000,
  initialFxRate: '0.9',
  initialBalanceMain: 4_500,
  initialMainCurrency: 'EUR',
})
const euros = accountRecord({ id: 'euros', archived: true })

const transfer = transactionRecord({
  type: 'transfer',
  accountId: dollars.id,
  amount: 10_000,
  amountMain: 9_000,
  transferAccountId: euros.id,
  transferAmount: 9_200,
  transferFxRate: '0.92',
})
const expense = transactionRecord({ accountId: dollars.id, amount: 1_000, amountMain: 900 })

describe('the dashboard', () => {
  it('counts each side of a transfer on its account, and none in the total', () => {
    const figures = dashboardFigures([dollars, euros], [transfer, expense], 'eur')
    expect(figures).toMatchObject({
      accounts: [{ account: dollars, balance: -6_000 }],
      archived: [{ account: euros, balance: 9_200 }],
      total: 3_600,
      exclusions: { otherMainCount: 0, withoutInitialRate: 0 },
      broken: 0,
    })
  })

  it('says what a new main currency leaves out of the total', () => {
    const inRoubles = transactionRecord({ type: 'income', amountMain: 700, mainCurrency: 'RUB' })
    expect(dashboardFigures([dollars], [transfer, expense, inRoubles], 'RUB')).toMatchObject({
      total: 700,
      exclusions: { otherMainCount: 1, withoutInitialRate: 1 },
    })
  })

  it('computes balances without a main currency, and from sound rows only', () => {
    const damaged = transactionRecord({ accountId: dollars.id, amount: Number.NaN })
    const rows = [damaged, ...Array.from({ length: 10 }, () => expense)]
    expect(dashboardFigures([dollars], rows, null)).toMatchObject({
      accounts: [{ balance: -5_000 }],
      total: null,
      exclusions: { otherMainCount: 0, withoutInitialRate: 0 },
      broken: 1,
    })
  })
})

it('refuses to guess what a transfer credited', () => {
  expect(() => accountBalance(euros, [{ ...transfer, transferAmount: null }])).toThrow(
    'balance: перевод transaction без transfer_amount',
  )
})

it('offers an archived account only to the record that uses it', () => {
  expect(pickableAccounts([dollars, euros])).toEqual([dollars])
  expect(pickableAccounts([dollars, euros], ['euros'])).toEqual([dollars, euros])
})
