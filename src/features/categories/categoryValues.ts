import { CATEGORY_DESCRIPTION_MAX } from '@/core'
import type { CategoryPatch } from '@/data/access/categories'
import type { Load } from '@/data/live/load'
import type { CategoryRecord } from '@/data/schema/records'
import type { PlainMessageKey, Translate } from '@/i18n'
import { changedFields } from '@/shell/leaving/formChanges'
import { defaultCategoryIcon } from '@/ui/choices/categoryIconNames'

export const CATEGORY_TYPES = ['expense', 'income'] as const

/** Stored with every new category, and shown nowhere yet. */
export const DEFAULT_CATEGORY_COLOR = '#6b7280'

type CategoryTexts = { name: string; description: string; type: CategoryRecord['type'] }

/** What the form holds; an icon of null follows the type. */
export type CategoryValues = CategoryTexts & { icon: string | null }

/** A category as the reader sees it; a new one is an expense. */
export function valuesAtOpen(category: CategoryRecord | undefined): CategoryValues {
  if (!category) return { name: '', description: '', type: 'expense', icon: null }
  const { name, description, type, icon } = category
  return { name, description: description ?? '', type, icon }
}

export const iconOf = ({ icon, type }: CategoryValues): string => icon ?? defaultCategoryIcon(type)

/** Why the type can't be changed; null when it can, since nothing needs it as it is. */
export function typeLock(
  { id, type }: Pick<CategoryRecord, 'id' | 'type'>,
  uses: Load<readonly unknown[]>,
  /** Null while it isn't known. */
  contributionCategoryId: string | null,
): PlainMessageKey | null {
  if (id === contributionCategoryId && type === 'expense') return 'categories.typeOfContributions'
  if (uses.status === 'loading') return 'categories.typeLockedChecking'
  if (uses.status !== 'ready') return 'categories.typeLockedUnknown'
  return uses.value.length > 0 ? 'categories.typeLocked' : null
}

type CategoryEntry = CategoryTexts & { icon: string }

type CheckedCategory =
  { ok: true; category: CategoryEntry } | { ok: false; place: 'name' | 'description'; text: string }

/** The category to save, or the first thing wrong with it. */
export function checkCategory(values: CategoryValues, t: Translate): CheckedCategory {
  const name = values.name.trim()
  if (!name) return { ok: false, place: 'name', text: t('categories.nameRequired') }
  const description = values.description.trim()
  if (description.length > CATEGORY_DESCRIPTION_MAX) {
    const text = t('categories.descriptionTooLong', { max: CATEGORY_DESCRIPTION_MAX })
    return { ok: false, place: 'description', text }
  }
  return { ok: true, category: { name, description, type: values.type, icon: iconOf(values) } }
}

/**
 * What an edit writes. Texts are compared as they were shown: stored in one reader's language, a
 * seeded category would keep it for all.
 */
export function categoryPatch(
  atOpen: CategoryValues,
  category: CategoryEntry,
  typeLocked: boolean,
): CategoryPatch {
  const type = typeLocked ? atOpen.type : category.type
  return changedFields({ ...atOpen, icon: iconOf(atOpen) }, { ...category, type })
}
