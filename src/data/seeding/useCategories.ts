/*
 * Joins the live category rows with the reader's language and the stored seed indexes. Rows that
 * lack an index start its loading, and the finished index reaches the hook through the store.
 * Until none is missing the hook reports loading, so names don't change language before the
 * reader's eyes.
 */
import { useEffect, useMemo, useState } from 'react'
import { defaultLocale } from '@/core'
import { useLanguage } from '@/i18n'
import { useStore } from '@/platform/store'
import { categoriesQuery } from '../access/categories'
import type { Load } from '../live/load'
import { useScopedQuery } from '../live/useScopedQuery'
import type { CategoryRecord } from '../schema/records'
import type { Scope } from '../scope/scope'
import {
  loadSeedIndex,
  missingSeedIndexes,
  presentCategories,
  seedIndexes,
} from './categoryPresentation'

/**
 * The categories of a scope, by default the active one, as screens show them: seeded ones in the
 * reader's language. Archived ones are among them.
 */
export function useCategories(scope?: Scope): Load<readonly CategoryRecord[]> {
  const load = useScopedQuery(categoriesQuery.list, scope)
  const locale = defaultLocale(useLanguage())
  const indexes = useStore(seedIndexes)
  // Taken at the first render and kept, so later renders report the same start.
  const [since] = useState(Date.now)

  const rows = load.status === 'ready' ? load.value : NO_ROWS
  useEffect(() => {
    for (const key of missingSeedIndexes(rows)) void loadSeedIndex(key)
  }, [rows])
  const shown = useMemo(() => presentCategories(rows, locale, indexes), [rows, locale, indexes])

  if (load.status !== 'ready') return load
  if (missingSeedIndexes(rows, indexes).length > 0) return { status: 'loading', since }
  return { ...load, value: shown }
}

/**
 * One shared array keeps the effect and the memo from running anew on each render without rows.
 */
const NO_ROWS: readonly CategoryRecord[] = []
