/*
 * Checks the overspend reason, the bar tone and the usage at their boundaries.
 */
import { expect, test } from 'vitest'
import { allocation, budgetOf, spend } from '../../../testing/data/marchBudget'
import { overspend, periodFigures } from './limitFigures'

// With 601 spent the limit still holds (601 - 1000 is negative), so the reserve of 400 is named;
// with 1100 the excess of 100 is.
test.each([
  // 400 are set aside for rent, which is still to be paid.
  { spent: 600, over: null, barTone: 'brand' },
  { spent: 601, over: { reason: 'reserve', amount: 400 }, barTone: 'warning' },
  { spent: 1100, over: { reason: 'limit', amount: 100 }, barTone: 'danger' },
])('$spent of 1000 spent with 400 set aside', ({ spent, over, barTone }) => {
  const budget = budgetOf([spend(spent)], { allocations: [allocation('fixed', 400)] })
  expect(overspend(budget)).toEqual(over)
  expect(periodFigures(budget)).toMatchObject({ spent, over, barTone, usage: spent / 1000 })
})

// With a limit of 0 there is nothing to divide by: usage is 1 once anything is spent, else 0.
test('a budget without a limit has no figures, a limit of 0 has', () => {
  expect(periodFigures(budgetOf([spend(5)], { totalLimit: null }))).toBeNull()
  expect(periodFigures(budgetOf([spend(5)], { totalLimit: 0 }))?.usage).toBe(1)
  expect(periodFigures(budgetOf([], { totalLimit: 0 }))?.usage).toBe(0)
})
