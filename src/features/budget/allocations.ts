import type { PlannedItem } from '@/data/budget/localDayMath'
import type { BudgetAllocationRecord, CategoryRecord } from '@/data/schema/records'
import type { Translate } from '@/i18n'
import { recurringTexts } from '../recurring/rowText'

export type AllocationKind = BudgetAllocationRecord['kind']

/** The ways to plan a category's money, in the order in which screens list them. */
export const ALLOCATION_KINDS = [
  'fixed',
  'flexible',
  'discretionary',
] as const satisfies AllocationKind[]

/** The expense categories by what is planned for them, each group in the order of the list. */
export function groupByKind(
  categories: readonly CategoryRecord[],
  allocations: readonly BudgetAllocationRecord[],
): Record<AllocationKind | 'unbudgeted', CategoryRecord[]> {
  const kinds = new Map(allocations.map(({ categoryId, kind }) => [categoryId, kind]))
  const groups: ReturnType<typeof groupByKind> = {
    fixed: [],
    flexible: [],
    discretionary: [],
    unbudgeted: [],
  }
  for (const category of categories) {
    if (category.type === 'expense') groups[kinds.get(category.id) ?? 'unbudgeted'].push(category)
  }
  return groups
}

/** What money is set aside for. */
export function reserveTitleOf(
  { template, spaceName }: PlannedItem,
  categories: readonly CategoryRecord[],
  t: Translate,
): string {
  const category = categories.find(({ id }) => id === template.categoryId)?.name
  return recurringTexts(template, { category, space: spaceName }, t).title
}
