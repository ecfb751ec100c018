import { useEffect, useMemo, useState } from 'react'
import { defaultLocale } from '@/core'
import { useLanguage } from '@/i18n'
import { useStore } from '@/platform/store'
import type { LoadState } from '../live/loadState'
import { useScopedQuery } from '../live/useScopedQuery'
import type { LiveQuery } from '../live/watchQuery'
import type { CategoryRecord } from '../schema/records'
import {
  loadSeedIndex,
  missingSeedIndexes,
  presentCategories,
  seedIndexes,
} from './categoryPresentation'

/** Categories as screens show them: seeded ones in the reader's language. */
export function useCategories(
  build: () => LiveQuery<CategoryRecord>,
  options?: { holdOnRelink?: boolean },
): LoadState<CategoryRecord> {
  const load = useScopedQuery(build, options)
  const locale = defaultLocale(useLanguage())
  const indexes = useStore(seedIndexes)
  const [since] = useState(Date.now)

  const rows = load.status === 'ready' ? load.rows : NO_ROWS
  useEffect(() => {
    for (const key of missingSeedIndexes(rows)) void loadSeedIndex(key)
  }, [rows])
  const shown = useMemo(() => presentCategories(rows, locale, indexes), [rows, locale, indexes])

  if (load.status !== 'ready') return load
  if (missingSeedIndexes(rows, indexes).length > 0) return { status: 'loading', since }
  return { ...load, rows: shown }
}

const NO_ROWS: readonly CategoryRecord[] = []
