import { type AmountMinor, parseMoneyInput } from '@/core'
import { presetOf } from '@/data/recurring/presets'
import { recurringRowText } from '@/data/recurring/texts'
import type { BudgetAllocationRecord, CategoryRecord } from '@/data/schema/records'
import type { Translate } from '@/i18n'
import type { PlannedItem } from './localDayMath'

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

type TypedAmount<Amount> =
  | { ok: true; amount: Amount }
  | { ok: false; reason: 'fraction'; maxFraction: number }
  | { ok: false; reason: 'invalid-amount' }

/** Reads a planned amount; 0 is one. */
export function parsePlanned(text: string, currency: string): TypedAmount<AmountMinor> {
  const typed = parseMoneyInput(text, currency)
  if (typed.ok && typed.minor >= 0) return { ok: true, amount: typed.minor }
  if (!typed.ok && typed.reason === 'fraction') {
    return { ok: false, reason: 'fraction', maxFraction: typed.maxFraction }
  }
  return { ok: false, reason: 'invalid-amount' }
}

/** Reads the limit of a period; an empty text stands for none. */
export const parseLimit = (text: string, currency: string): TypedAmount<AmountMinor | null> =>
  text.trim() === '' ? { ok: true, amount: null } : parsePlanned(text, currency)

/** What money is set aside for: the template's note, else its category, else how often it is due. */
export function reserveTitleOf(
  { template, spaceName }: PlannedItem,
  categories: readonly CategoryRecord[],
  t: Translate,
): string {
  const contribution = spaceName
    ? t('recurring.contributionTitle', { space: spaceName })
    : t('recurring.contributionTitleUnknown')
  const category =
    template.type === 'contribution'
      ? contribution
      : categories.find(({ id }) => id === template.categoryId)?.name
  const frequency = t(`recurring.preset.${presetOf(template.rrule)}`)
  return recurringRowText({ note: template.note, category, frequency }).title
}
