/*
 * Runs the report from its date ranges up to the finished model, using small rows made by the
 * helpers in testRows. The first blocks check the parts that the report leans on: ranges, period
 * sums and the choice of currency. The buildReport block then changes a few fields of one shared
 * input at a time and compares only the part of the model they affect. The last table covers
 * percentages as text.
 */
import { describe, expect, it } from 'vitest'
import { contributionOf, summarizePeriod, summaryRange } from './periodSummary'
import { NO_PLANNED } from './planned'
import { buildReport, percentValueText } from './report'
import { reportCurrency } from './reportCurrency'
import type { ReportInput } from './reportModel'
import { allocation, dayOf, expense, month, type TestRow } from './testRows'

/**
 * Contribution halves are told apart by id alone, so a test turns a row into one by naming it
 * "half-…".
 */
const isContribution = (row: TestRow) => row.id.startsWith('half')

/**
 * With today on 2025-04-09 and offset -1, the default report covers March 2025 and is compared
 * with February. Tests that leave these fields alone rely on that when they choose their days.
 */
function input(fields: Partial<ReportInput<TestRow>> = {}): ReportInput<TestRow> {
  return {
    kind: 'month',
    offset: -1,
    today: '2025-04-09',
    weekStart: 'monday',
    scope: 'personal',
    currentMain: 'EUR',
    periods: [],
    allocations: [],
    transactions: [],
    broken: [],
    dayOf,
    // Any id but "archived" counts as known, so that one stands for a category the report can't
    // name.
    knownCategory: (id) => id !== 'archived',
    isContribution,
    reserve: () => NO_PLANNED,
    ...fields,
  }
}

describe('summaryRange', () => {
  // The end is the first day after the range. 2025-03-12 is a Wednesday, so the week before it
  // starts on March 3 when weeks begin on Monday and on March 2 when they begin on Sunday.
  it.each([
    ['week', '2025-03-12', -1, 'monday', '2025-03-03', '2025-03-10'],
    ['week', '2025-03-12', -1, 'sunday', '2025-03-02', '2025-03-09'],
    ['month', '2025-01-31', -1, 'monday', '2024-12-01', '2025-01-01'],
    ['quarter', '2025-02-10', -1, 'monday', '2024-10-01', '2025-01-01'],
    ['quarter', '2025-12-31', 1, 'monday', '2026-01-01', '2026-04-01'],
    ['year', '2025-02-10', 1, 'monday', '2026-01-01', '2027-01-01'],
  ] as const)(
    '%s of %s moved by %i, weeks from %s',
    (kind, today, offset, weekStart, start, end) => {
      expect(summaryRange(kind, today, offset, weekStart)).toEqual({ kind, start, end })
    },
  )
})

it('sums up a period, with contribution halves and other currencies apart', () => {
  const rows = [
    expense('2025-03-01', 1),
    expense('2025-03-01', 10, { type: 'income' }),
    expense('2025-03-01', 100, { id: 'half-1' }),
    expense('2025-03-01', 1_000, { id: 'half-2', type: 'income' }),
    expense('2025-03-01', 5, { type: 'transfer', mainCurrency: 'USD' }),
    expense('2025-03-01', 5, { mainCurrency: 'USD' }),
  ]
  // Net is 10 - 1 + 1,000 - 100 = 909: halves count by their direction there, but add up to 1,100
  // as contributions. Of the two USD rows only the expense reaches otherMain, because transfers
  // are left out.
  expect(summarizePeriod(rows, 'EUR', isContribution)).toEqual({
    expense: 1,
    income: 10,
    contributions: 1_100,
    net: 909,
    otherMain: 1,
  })
  expect(contributionOf({})).toBeNull()
})

describe('reportCurrency', () => {
  const range = summaryRange('month', '2025-03-01', 0, 'monday')
  const usd = { currency: 'USD' }

  it('prefers the period that started last, then the smaller id', () => {
    // All three cover March 31. The one with id "0" has the smallest id but started in February,
    // so it loses before ids are compared; "A" then beats "b".
    const periods = [
      month('2025-03', { id: 'b', currency: 'GBP' }),
      month('2025-03', { id: 'A', ...usd }),
      month('2025-02', { id: '0', periodEnd: '2025-03-31' }),
    ]
    expect(reportCurrency(range, input({ periods }))).toEqual({ currency: 'USD', source: 'period' })
  })

  it('takes the latest transaction when there was no period, else the current currency', () => {
    // The USD row is neither first nor last in the list, so only its date can select it. The April
    // row is later still but lies outside the range.
    const transactions = [
      expense('2025-03-02', 1),
      expense('2025-03-05', 1, { mainCurrency: 'USD' }),
      expense('2025-03-04', 1),
      expense('2025-04-01', 1, { mainCurrency: 'GBP' }),
    ]
    const found = reportCurrency(range, input({ transactions }))
    expect(found).toEqual({ currency: 'USD', source: 'transaction' })
    expect(reportCurrency(range, input())).toEqual({ currency: 'EUR', source: 'fallback' })
  })

  it('is the space currency in a space', () => {
    // The USD period would win in the personal scope; a space never looks at it.
    const space = input({ scope: 'space', periods: [month('2025-03', usd)] })
    expect(reportCurrency(range, space)).toEqual({ currency: 'EUR', source: 'space' })
    // The period doesn't help here either: without a current currency a space has no report.
    expect(buildReport({ ...space, currentMain: null })).toBeNull()
  })
})

describe('buildReport', () => {
  it('names the five largest categories, merges the rest and shares out 100 percent', () => {
    // "archived" (7) and the row without a category (3) merge into one unnamed entry of 10. It
    // ties with e and f, and e takes the fifth place by id, so f and the unnamed entry make up the
    // other 20.
    const spent = { f: 10, e: 10, archived: 7, d: 20, c: 30, b: 40, a: 50 }
    const report = buildReport(
      input({
        offset: 2,
        transactions: [
          ...Object.entries(spent).map(([categoryId, amount]) =>
            expense('2025-03-10', amount, { categoryId }),
          ),
          expense('2025-03-11', 3, { categoryId: null }),
          expense('2025-03-11', 900, { id: 'half-1' }),
          expense('2025-02-10', 40, { categoryId: 'a' }),
        ],
      }),
    )
    // Offset 2 is cut to -1, the last completed month. Counted is 9 because the contribution half
    // is included, though its 900 stays out of the expenses: 170 against 40 in February gives 130
    // more, or 325 percent.
    expect(report).toMatchObject({
      offset: -1,
      isLatest: true,
      start: '2025-03-01',
      counted: 9,
      other: { amount: 20, count: 2 },
      comparison: { expense: { diff: 130, percent: 325 }, previousEmpty: false },
    })
    // Equal amounts go by id, and what the report can't name comes last: it is in "other".
    expect(report?.categories.map(({ categoryId }) => categoryId)).toEqual([
      'a',
      'b',
      'c',
      'd',
      'e',
    ])
    expect(report?.categories[0]?.change).toEqual({ diff: 10, percent: 25 })
    // Nothing was spent on b in February, and growth from 0 has no percentage.
    expect(report?.categories[1]?.change).toEqual({ diff: 40, percent: null })
    const shares = [...(report?.categories ?? []), report?.other].map((part) => part?.percent ?? 0)
    expect(shares.reduce((sum, share) => sum + share)).toBe(100)
  })

  it('compares with an empty month, but not with a damaged or a foreign one', () => {
    const comparison = (fields: Partial<ReportInput<TestRow>>) =>
      buildReport(input({ currentMain: 'USD', periods: [month('2025-03')], ...fields }))?.comparison
    // February has no currency of its own and falls back to USD while March is in EUR. Being
    // empty, it is still comparable.
    expect(comparison({})).toEqual({ expense: { diff: 0, percent: null }, previousEmpty: true })
    // One damaged row in February means that it can't be called empty, and then the differing
    // currencies rule the comparison out.
    expect(comparison({ broken: [{ first: '2025-02-28', last: '2025-02-28' }] })).toBeNull()
    const foreign = [month('2025-03'), month('2025-02', { currency: 'USD' })]
    expect(comparison({ periods: foreign })).toBeNull()
  })

  it('counts damaged rows that touch the period and those without a day', () => {
    // The second row touches March on its last day alone and counts. The third begins on April 1,
    // the exclusive end, and doesn't. The null has no days and goes to undated.
    const broken = [
      null,
      { first: '2025-02-01', last: '2025-03-01' },
      { first: '2025-04-01', last: '2025-04-30' },
    ]
    expect(buildReport(input({ broken }))?.excluded).toMatchObject({ broken: 1, undated: 1 })
  })

  // March and April share these rows, so the tests can follow what one month passes on to the
  // next. The April expense of 5 must not show up in the sums of March.
  const budgetRows = {
    periods: [month('2025-03', { totalLimit: 400 }), month('2025-04', { totalLimit: 500 })],
    allocations: [
      allocation('2025-03', 100),
      allocation('2025-03', 20, { categoryId: 'rent' }),
      allocation('2025-03', 20, { categoryId: 'fun' }),
      allocation('2025-04', 100),
      allocation('2025-04', 20, { categoryId: 'rent', kind: 'fixed' }),
    ],
    transactions: [
      expense('2025-03-10', 30),
      expense('2025-03-10', 50, { categoryId: 'rent' }),
      expense('2025-03-10', 50, { categoryId: 'fun', id: 'half-1' }),
      expense('2025-04-02', 5),
    ],
  }

  it('shows how the budget of the month ended', () => {
    const { budget, canSpend } = buildReport(input(budgetRows)) ?? {}
    // Spent is 30 + 50 + 50 = 130, so a contribution half uses up the budget although the summary
    // keeps it apart. Both 20 envelopes are over by 30 and are ordered by id. The carry-over of 70
    // is what food has left of its 100 after 30.
    expect(budget).toEqual({
      currency: 'EUR',
      limit: 400,
      spent: 130,
      percent: 33,
      overspent: [
        { categoryId: 'fun', amount: 30 },
        { categoryId: 'rent', amount: 30 },
      ],
      carryOver: 70,
    })
    expect(canSpend).toBeNull()
    const [march] = budgetRows.periods
    // Without an April period there is nothing to carry into, which gives null and not 0.
    const lastBudget = buildReport(input({ ...budgetRows, periods: march ? [march] : [] }))?.budget
    expect(lastBudget?.carryOver).toBeNull()
  })

  it('leaves percentages out once sums pass the exact numbers', () => {
    const largest = (day: string) => expense(day, Number.MAX_SAFE_INTEGER)
    // Two such amounts in each month push both sums past the exact integers, so shares, changes
    // and the budget percentage all have to give up.
    const transactions = ['2025-03-10', '2025-03-11', '2025-02-10', '2025-02-11'].map(largest)
    expect(buildReport(input({ ...budgetRows, transactions }))).toMatchObject({
      budget: { percent: null },
      categories: [{ categoryId: 'food', percent: null, change: { percent: null } }],
    })
  })

  it('shows what may be spent today in the latest weekly report only', () => {
    const weekly = input({
      ...budgetRows,
      kind: 'week',
      reserve: () => ({
        obligations: [{ templateId: 't', categoryId: null, day: '2025-04-20', amountMain: 100 }],
        withoutRate: 2,
      }),
    })
    // The amount comes from April, the running month, and not from the reported week: 500 less 5
    // spent, 100 reserved and 20 planned for rent is 375.
    expect(buildReport(weekly)).toMatchObject({
      budget: null,
      canSpend: { amount: 375, currency: 'EUR', withoutRate: 2 },
    })
    // An older week says nothing about today, so the amount is left out.
    expect(buildReport({ ...weekly, offset: -2 })?.canSpend).toBeNull()
  })
})

// Zero takes no sign even when a sign is asked for, and the minus is the typographic one, not a
// hyphen.
it.each([
  [-5, 'negative', '−5'],
  [5, 'always', '+5'],
  [5, 'negative', '5'],
  [0, 'always', '0'],
] as const)('writes %i percent with the sign mode %s', (value, sign, text) => {
  expect(percentValueText(value, sign)).toBe(text)
})
