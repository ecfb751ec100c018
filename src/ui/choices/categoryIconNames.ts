/** The icon names that category records store, by the groups of the icon picker. */
export const CATEGORY_ICON_GROUPS = [
  {
    id: 'food',
    names: ['shopping-basket', 'shopping-cart', 'coffee', 'utensils', 'pizza', 'wine', 'cake'],
  },
  { id: 'home', names: ['home', 'sofa', 'zap', 'wifi', 'smartphone', 'key', 'wrench'] },
  { id: 'transport', names: ['car', 'bus', 'fuel', 'bike', 'plane'] },
  {
    id: 'health',
    names: ['heart-pulse', 'pill', 'stethoscope', 'dumbbell', 'sparkles', 'scissors'],
  },
  {
    id: 'money',
    names: [
      'briefcase',
      'laptop',
      'receipt',
      'banknote',
      'wallet',
      'piggy-bank',
      'credit-card',
      'landmark',
    ],
  },
  {
    id: 'leisure',
    names: [
      'film',
      'gamepad-2',
      'ticket',
      'music',
      'book-open',
      'graduation-cap',
      'gift',
      'shirt',
      'paw-print',
      'baby',
      'hand-heart',
      'repeat',
      'tag',
      'more-horizontal',
      'users',
    ],
  },
] as const

type CategoryIconGroup = (typeof CATEGORY_ICON_GROUPS)[number]
export type CategoryIconName = CategoryIconGroup['names'][number]

export const CATEGORY_ICON_NAMES: readonly CategoryIconName[] = CATEGORY_ICON_GROUPS.flatMap(
  ({ names }): readonly CategoryIconName[] => names,
)

const KNOWN = new Set<string>(CATEGORY_ICON_NAMES)

export function isCategoryIconName(name: string | null | undefined): name is CategoryIconName {
  return !!name && KNOWN.has(name)
}

/** Of categories, and of the records without one that are drawn beside them. */
export type CategoryType = 'income' | 'expense' | 'transfer' | 'contribution'

/** The icon of a category that has none of its own. */
export function defaultCategoryIcon(type: CategoryType | null | undefined): CategoryIconName {
  return type === 'income' ? 'banknote' : 'tag'
}
