/*
 * Groups expenses by category and turns the sums into a ranked list with shares and changes. The
 * same grouping runs for the reported range and for the one before it, and rankCategories then
 * matches the two by category id. Percentages are given only while the sums are exact integers;
 * past that the amounts stay and the percentages become null.
 */
import type { AmountMinor } from '../money/money'
import { percentOf, percentShares } from '../money/moneyText'
import {
  type ReportCategory,
  type ReportChange,
  type ReportInput,
  type ReportModel,
  TOP_CATEGORIES,
} from './reportModel'
import type { BudgetAllocationRow, BudgetPeriodRow, ReportRow } from './rows'
import { compareTexts } from './textOrder'

/** Expenses by category; those that the report can't name share the entry null. */
type CategoryAmounts = ReadonlyMap<string | null, AmountMinor>

export function expenseByCategory<
  T extends ReportRow,
  P extends BudgetPeriodRow,
  A extends BudgetAllocationRow,
>(rows: readonly T[], currency: string, input: ReportInput<T, P, A>): CategoryAmounts {
  const amounts = new Map<string | null, AmountMinor>()
  for (const row of rows) {
    // Contribution halves are summed up elsewhere in the report, and amounts in another main
    // currency can't be added to these.
    if (row.type !== 'expense' || row.mainCurrency !== currency || input.isContribution(row))
      continue
    const known = row.categoryId !== null && input.knownCategory(row.categoryId)
    // Null gathers both the rows without a category and those whose category is unknown, so they
    // rank as one entry.
    const key = known ? row.categoryId : null
    amounts.set(key, (amounts.get(key) ?? 0) + row.amountMain)
  }
  return amounts
}

/** The largest categories and the sum of the rest, with shares that add up to 100 percent. */
export function rankCategories(
  amounts: CategoryAmounts,
  previous: CategoryAmounts | null,
): Pick<ReportModel, 'categories' | 'other'> {
  // Ties need a fixed order, or equal amounts could swap places at the cut between the top and the
  // rest.
  const ranked = [...amounts].sort(([idA, a], [idB, b]) => b - a || compareCategoryIds(idA, idB))
  const top = ranked.slice(0, TOP_CATEGORIES)
  const rest = ranked.slice(TOP_CATEGORIES)
  const restAmount = rest.reduce((sum, [, amount]) => sum + amount, 0)
  const parts = top.map(([, amount]) => amount)
  // The rest joins as the last part, so the shares reach 100 with it included, and its share is
  // then found at index top.length.
  if (rest.length > 0) parts.push(restAmount)
  const shares = parts.every(Number.isSafeInteger) ? percentShares(parts) : null

  // A category absent from the previous range counts as 0 there; with no previous range at all the
  // change is null.
  const categories = top.map(
    ([categoryId, amount], place): ReportCategory => ({
      categoryId,
      amount,
      percent: shares?.[place] ?? null,
      change: previous && changeFrom(previous.get(categoryId) ?? 0, amount),
    }),
  )
  const other =
    rest.length > 0
      ? { amount: restAmount, percent: shares?.[top.length] ?? null, count: rest.length }
      : null
  return { categories, other }
}

/**
 * The percentage is relative to the earlier amount: from 40 to 50 is 10 more, or 25 percent.
 */
export function changeFrom(before: AmountMinor, now: AmountMinor): ReportChange {
  const diff = now - before
  return { diff, percent: percentOfSums(diff, before) }
}

/** Sums of huge amounts may pass the exact numbers, and then nobody knows their percentage. */
export function percentOfSums(part: AmountMinor, whole: AmountMinor): number | null {
  return [part, whole].every(Number.isSafeInteger) ? percentOf(part, whole) : null
}

function compareCategoryIds(a: string | null, b: string | null): number {
  // Null goes after every id, and two nulls are equal.
  if (a === null || b === null) return Number(a === null) - Number(b === null)
  return compareTexts(a, b)
}
