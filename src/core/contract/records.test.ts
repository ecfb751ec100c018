/*
 * Checks the rules that tie the fields of one record together, beyond the form of each field.
 * Valid sample rows come first; each case then spreads one of them, changes a field or two and
 * names the exact issues it expects.
 */
import { expect, test } from 'vitest'
import type { z } from 'zod'
import {
  budgetAllocationSchema,
  budgetPeriodSchema,
  recurringTransactionSchema,
  transactionSchema,
} from './records'

/**
 * One id serves for every reference, so the samples can't show whether two ids have to differ.
 */
const id = '0190a1b2-c3d4-0000-0000-000000000001'
const base = { id, userId: id, createdAt: 0, updatedAt: 0, deletedAt: null }

/**
 * Leaves out tags, spaceId, transferAmount and contributionId on purpose: the test of defaults
 * needs them absent.
 */
const transaction = {
  ...base,
  type: 'expense',
  amount: 1000,
  currency: 'USD',
  amountMain: 1000,
  mainCurrency: 'USD',
  fxRate: '1',
  accountId: id,
  transferAccountId: null,
  categoryId: null,
  date: 0,
  note: null,
  recurringId: null,
}
const original = { amount: 900, currency: 'EUR', fxRate: '1.1' }
const period = {
  ...base,
  periodType: 'monthly',
  periodStart: '2024-02-01',
  periodEnd: '2024-02-29',
  totalLimit: null,
  currency: 'USD',
}
/**
 * Has no carryOver, which parsing must fill with true.
 */
const allocation = {
  ...base,
  budgetPeriodId: id,
  categoryId: id,
  plannedAmount: 500,
  kind: 'fixed',
}
/**
 * A valid contribution: no category, but a target account. Changing the type to 'expense' alone
 * makes that target an error.
 */
const template = {
  ...base,
  type: 'contribution',
  amount: 100,
  currency: 'USD',
  accountId: id,
  categoryId: null,
  rrule: 'FREQ=MONTHLY',
  nextDate: '2024-02-01',
  note: null,
  autoPost: true,
  targetAccountId: id,
}

test('absent fields get their defaults and unknown ones go', () => {
  // The extra field must not cause a refusal; it is dropped from the parsed row.
  const row = transactionSchema.parse({ ...transaction, colour: 'red' })
  expect(row).toMatchObject({ tags: [], spaceId: null, transferAmount: null, contributionId: null })
  expect(row).not.toHaveProperty('colour')
  expect(budgetAllocationSchema.parse(allocation).carryOver).toBe(true)
})

const ORIGINAL_KIND = 'original is allowed only on income and expense'
const PLANNED = 'plannedAmount must be null iff kind is discretionary'

// An empty list means that the row is accepted. The contribution case keeps the type 'expense', so
// contributionId alone rules out the original there. 'usd' against 'USD' shows that currencies are
// compared without regard to letter case, and a planned amount of 0 still counts as an amount.
test.each<[string, z.ZodType, object, string[]]>([
  ['original on an expense', transactionSchema, { ...transaction, original }, []],
  [
    'null original on a transfer',
    transactionSchema,
    { ...transaction, type: 'transfer', original: null },
    [],
  ],
  [
    'original on a transfer',
    transactionSchema,
    { ...transaction, type: 'transfer', original },
    [`original: ${ORIGINAL_KIND}`],
  ],
  [
    'original on a contribution',
    transactionSchema,
    { ...transaction, contributionId: id, original },
    [`original: ${ORIGINAL_KIND}`],
  ],
  [
    'original in the account currency',
    transactionSchema,
    { ...transaction, original: { ...original, currency: 'usd' } },
    ['original: original currency must differ from the account currency'],
  ],
  [
    'period that ends before it starts',
    budgetPeriodSchema,
    { ...period, periodEnd: '2024-01-31' },
    ['periodEnd: periodStart must be on or before periodEnd'],
  ],
  [
    'fixed allocation without amount',
    budgetAllocationSchema,
    { ...allocation, plannedAmount: null },
    [`plannedAmount: ${PLANNED}`],
  ],
  [
    'discretionary allocation with an amount',
    budgetAllocationSchema,
    { ...allocation, kind: 'discretionary', plannedAmount: 0 },
    [`plannedAmount: ${PLANNED}`],
  ],
  ['contribution template', recurringTransactionSchema, template, []],
  [
    'contribution template with a category',
    recurringTransactionSchema,
    { ...template, categoryId: id },
    ['categoryId: contribution template has no category'],
  ],
  [
    'expense template with a target account',
    recurringTransactionSchema,
    { ...template, type: 'expense' },
    ['targetAccountId: targetAccountId must be set iff type is contribution'],
  ],
])('%s', (_name, schema, row, expected) => {
  // An accepted row has no error, which gives the empty list.
  const issues = schema.safeParse(row).error?.issues ?? []
  // The whole list is compared, so an additional issue or one reported on another field fails the
  // case.
  expect(issues.map((issue) => `${issue.path.join('.')}: ${issue.message}`)).toEqual(expected)
})
