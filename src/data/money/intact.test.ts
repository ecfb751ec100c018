import { describe, expect, it } from 'vitest'
import { accountRecord, recurringRecord, transactionRecord } from '../../../testing/data/records'
import type { BudgetAllocationRecord, BudgetPeriodRecord } from '../schema/records'
import {
  isIntactAccount,
  isIntactAllocation,
  isIntactPeriod,
  isIntactQuickQuery,
  isIntactTemplate,
  isIntactTransaction,
  splitIntact,
} from './intact'

const { id, userId, spaceId, createdAt, updatedAt, deletedAt } = accountRecord()
const common = { id, userId, spaceId, createdAt, updatedAt, deletedAt }

/** What the service may send, whatever the record's type says. */
const damaged = <Row extends object>(row: Row, damage: Record<string, unknown>): Row =>
  Object.assign({ ...row }, damage)

const transfer = {
  type: 'transfer',
  transferAccountId: 'other',
  transferAmount: 0,
  transferFxRate: '1',
} as const

it.each([
  [true, {}],
  [true, { amountMain: 0 }],
  [true, transfer],
  [false, { amount: 0 }],
  [false, { amountMain: null }],
  [false, { tags: null }],
  [false, { type: 'gift' }],
  [false, { mainCurrency: '' }],
  [false, { date: new Date('no date') }],
  [false, { transferAmount: 5 }],
  [false, { ...transfer, transferAmount: null }],
  [false, { ...transfer, categoryId: 'food' }],
])('tells intact transactions: %s for %o', (intact, fields) => {
  expect(isIntactTransaction(damaged(transactionRecord(), fields))).toBe(intact)
})

it('wants every required column of an account', () => {
  const rows = [{}, { name: null }, { archived: null }, { initialBalance: null }, { groupId: null }]
  const accounts = rows.map((fields) => damaged(accountRecord(), fields))
  const [intact, ...broken] = accounts
  const split = splitIntact(accounts, isIntactAccount)
  expect(split).toEqual({ intact: [intact], broken })
  // What is made of a list lasts as long as the list does.
  expect(splitIntact(split.intact, isIntactAccount).intact).toBe(split.intact)
})

it.each([
  [true, {}],
  [false, { rrule: null }],
  [false, { currency: '' }],
  [false, { nextDate: '2027-02-30' }],
  [true, { type: 'of a newer version' }],
])('tells intact templates: %s for %o', (intact, fields) => {
  expect(isIntactTemplate(damaged(recurringRecord(), fields))).toBe(intact)
})

it.each([
  [true, {}],
  [false, { currency: null }],
  [false, { amount: null }],
])('tells intact checks: %s for %o', (intact, fields) => {
  const check = {
    ...common,
    label: null,
    amount: 5,
    currency: 'EUR',
    categoryId: null,
    sortOrder: 0,
  }
  expect(isIntactQuickQuery(damaged(check, fields))).toBe(intact)
})

describe('budgets', () => {
  const period: BudgetPeriodRecord = {
    ...common,
    periodType: 'monthly',
    periodStart: '2024-02-01',
    periodEnd: '2024-02-29',
    totalLimit: null,
    currency: 'EUR',
  }
  const allocation: BudgetAllocationRecord = {
    ...common,
    budgetPeriodId: 'period',
    categoryId: 'food',
    plannedAmount: null,
    kind: 'discretionary',
    carryOver: true,
  }

  it.each([
    [true, {}],
    [false, { periodStart: '2024-03-01' }],
    [false, { periodStart: '2024-2-01' }],
    [false, { periodEnd: '2024-02-30' }],
    [false, { currency: '' }],
  ])('tells intact periods: %s for %o', (intact, fields) => {
    expect(isIntactPeriod(damaged(period, fields))).toBe(intact)
  })

  it.each([
    [true, {}],
    [false, { plannedAmount: Number.NaN }],
    [false, { carryOver: null }],
    [false, { kind: 'of a newer version' }],
  ])('tells intact allocations: %s for %o', (intact, fields) => {
    expect(isIntactAllocation(damaged(allocation, fields))).toBe(intact)
  })
})
