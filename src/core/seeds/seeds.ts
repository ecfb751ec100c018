/** The languages that seeded rows are named in. */
export type SeedLocale = 'ru' | 'en'

/** One name in both languages. */
export type SeedNamePair = Readonly<Record<SeedLocale, string>>

/** A category that every new scope starts with. */
export type SeedCategory = {
  readonly key: string
  readonly type: 'expense' | 'income'
  readonly icon: string
  readonly color: string
}

export const SEED_GROUP_KEY = 'default'
export const SEED_GROUP_NAME: SeedNamePair = { ru: 'Мои счета', en: 'My accounts' }

export const CONTRIBUTION_CATEGORY_KEY = 'contribution'
export const CONTRIBUTION_CATEGORY_NAME: SeedNamePair = { ru: 'Общий бюджет', en: 'Shared budget' }

export const SEED_SPACE_ACCOUNT_KEY = 'shared'
export const SEED_SPACE_ACCOUNT_NAME: SeedNamePair = { ru: 'Общий счёт', en: 'Shared account' }

/** The default categories; their order is their sort order when seeded. */
export const SEED_CATEGORIES = [
  { key: 'restaurants', type: 'expense', icon: 'coffee', color: '#f59e0b' },
  { key: 'groceries', type: 'expense', icon: 'shopping-basket', color: '#ef4444' },
  { key: 'subscriptions', type: 'expense', icon: 'repeat', color: '#6366f1' },
  { key: 'work-tools', type: 'expense', icon: 'briefcase', color: '#0f766e' },
  { key: 'transport', type: 'expense', icon: 'car', color: '#06b6d4' },
  { key: 'sport', type: 'expense', icon: 'dumbbell', color: '#f97316' },
  { key: 'food-delivery', type: 'expense', icon: 'pizza', color: '#ea580c' },
  { key: 'health', type: 'expense', icon: 'heart-pulse', color: '#f43f5e' },
  { key: 'pharmacy', type: 'expense', icon: 'pill', color: '#14b8a6' },
  { key: 'tech', type: 'expense', icon: 'laptop', color: '#64748b' },
  { key: 'gifts-expense', type: 'expense', icon: 'gift', color: '#a855f7' },
  { key: 'mobile', type: 'expense', icon: 'smartphone', color: '#38bdf8' },
  { key: 'beauty', type: 'expense', icon: 'sparkles', color: '#d946ef' },
  { key: 'taxes', type: 'expense', icon: 'receipt', color: '#78716c' },
  { key: 'leisure', type: 'expense', icon: 'gamepad-2', color: '#e11d48' },
  { key: 'household', type: 'expense', icon: 'sofa', color: '#a16207' },
  { key: 'clothing', type: 'expense', icon: 'shirt', color: '#84cc16' },
  { key: 'pets', type: 'expense', icon: 'paw-print', color: '#b45309' },
  { key: 'utilities', type: 'expense', icon: 'zap', color: '#fbbf24' },
  { key: 'housing', type: 'expense', icon: 'home', color: '#8b5cf6' },
  { key: 'entertainment', type: 'expense', icon: 'film', color: '#ec4899' },
  { key: 'travel', type: 'expense', icon: 'plane', color: '#0284c7' },
  { key: 'education', type: 'expense', icon: 'book-open', color: '#3b82f6' },
  { key: 'charity', type: 'expense', icon: 'hand-heart', color: '#db2777' },
  { key: 'other-expense', type: 'expense', icon: 'more-horizontal', color: '#6b7280' },
  { key: 'salary', type: 'income', icon: 'banknote', color: '#10b981' },
  { key: 'gifts-income', type: 'income', icon: 'gift', color: '#22c55e' },
  { key: 'other-income', type: 'income', icon: 'more-horizontal', color: '#6b7280' },
] as const satisfies readonly SeedCategory[]

/** The key of a default category. Keys are hashed into row ids, so they never change. */
export type SeedCategoryKey = (typeof SEED_CATEGORIES)[number]['key']

/** The language to seed in; a regional code such as "ru-RU" counts as English. */
export function seedLocale(language: string): SeedLocale {
  return language === 'ru' ? 'ru' : 'en'
}
