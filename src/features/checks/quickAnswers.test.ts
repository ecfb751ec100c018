import { expect, test } from 'vitest'
import { budgetChainOf, budgetOfMonth } from '@/data/budget/budget'
import type { QuickQueryRecord } from '@/data/schema/records'
import { answerQuickQueries, quickAnswerFor, quickCardLabel } from './quickAnswers'

const NOW = new Date(2026, 11, 17)
const common = { userId: 'me', spaceId: null, createdAt: NOW, updatedAt: NOW, deletedAt: null }

/** December with a limit of 500.00 and 30.00 planned for lunches, in the given currency. */
function december({ totalLimit = 50_000 as number | null, currency = 'USD', main = 'USD' } = {}) {
  const months = budgetChainOf(
    [
      {
        ...common,
        id: 'december',
        periodType: 'monthly',
        periodStart: '2026-12-01',
        periodEnd: '2026-12-31',
        totalLimit,
        currency,
      },
    ],
    [
      {
        ...common,
        id: 'lunches',
        budgetPeriodId: 'december',
        categoryId: 'lunch',
        kind: 'flexible',
        plannedAmount: 3000,
        carryOver: false,
      },
    ],
    [],
    NOW,
  )
  const [month] = months.chain
  if (!month) throw new Error('no month')
  return budgetOfMonth(months, month, main, NOW)
}

const check = (fields: Partial<QuickQueryRecord> = {}): QuickQueryRecord => ({
  ...common,
  id: 'check',
  label: null,
  amount: 1500,
  currency: 'USD',
  categoryId: null,
  sortOrder: 0,
  ...fields,
})

const noRate = () => null

test('a check is judged by the free money, and by the envelope of its category', () => {
  const answer = (fields: Partial<QuickQueryRecord>, budget = december()) =>
    quickAnswerFor(check(fields), budget, 'Lunch', noRate)

  expect(answer({ amount: 60_000 })).toMatchObject({ verdict: 'NO', freeAfter: -10_000 })
  expect(answer({ amount: 4000 })).toMatchObject({ verdict: 'YES', freeAfter: 46_000 })
  expect(answer({ amount: 4000, categoryId: 'lunch' })).toMatchObject({ verdict: 'YES_BUT' })

  const unlimited = december({ totalLimit: null })
  expect(answer({ categoryId: 'lunch' }, unlimited)).toMatchObject({
    verdict: 'YES',
    freeAfter: null,
  })
  expect(answer({}, unlimited)).toEqual({ status: 'no-grounds' })
})

test('a check says why it has no answer, the first reason first', () => {
  const inEuros = december({ currency: 'EUR' })
  // There may well be a limit, in a month that is damaged.
  const unread = quickAnswerFor(check(), null, null, noRate)
  expect(unread).toEqual({ status: 'not-computed' })
  // No rate can tell what the user would say in the new currency.
  const old = check({ currency: 'EUR', categoryId: 'gone' })
  expect(quickAnswerFor(old, december(), null, () => '1.1')).toEqual({
    status: 'currency-mismatch',
    presetCurrency: 'EUR',
    mainCurrency: 'USD',
  })
  expect(quickAnswerFor(check({ categoryId: 'gone' }), inEuros, null, noRate)).toEqual({
    status: 'category-missing',
  })
  expect(quickAnswerFor(check(), inEuros, null, noRate)).toEqual({
    status: 'no-rate',
    presetCurrency: 'USD',
    periodCurrency: 'EUR',
  })
  expect(quickAnswerFor(check(), inEuros, null, () => '0.9')).toEqual({
    status: 'answered',
    verdict: 'YES',
    freeAfter: 48_650,
    currency: 'EUR',
    otherMain: 0,
  })
})

test('each check is shown with its own category', () => {
  const lunch = {
    ...common,
    id: 'lunch',
    name: 'Lunch',
    type: 'expense',
    icon: 'pizza',
    color: '#888888',
    description: null,
    parentId: null,
    sortOrder: 0,
    archived: false,
  } as const
  const checks = [check({ categoryId: 'lunch' }), check({ categoryId: 'gone' }), check()]
  const items = answerQuickQueries(checks, [lunch], december(), noRate)
  expect(
    items.map(({ categoryName, categoryIcon, answer }) => [
      categoryName,
      categoryIcon,
      answer.status,
    ]),
  ).toEqual([
    ['Lunch', 'pizza', 'answered'],
    [null, null, 'category-missing'],
    [null, null, 'answered'],
  ])
})

test('a check is read out with its amount and its answer', () => {
  const lunch = { title: 'Lunch', amount: 1500, currency: 'USD', locale: 'en' } as const
  const answer = { verdict: 'Yes', freeAfter: 48_500 }
  expect(quickCardLabel({ ...lunch, category: null, answer })).toBe(
    'Lunch, 15.00\u00a0USD. Yes 485.00\u00a0USD',
  )
  expect(
    quickCardLabel({ ...lunch, category: 'Food', answer: { ...answer, freeAfterCurrency: 'EUR' } }),
  ).toBe('Lunch, Food, 15.00\u00a0USD. Yes 485.00\u00a0EUR')
  expect(quickCardLabel({ ...lunch, category: null, answer: { reason: 'No rate.' } })).toBe(
    'Lunch, 15.00\u00a0USD. No rate.',
  )
})
