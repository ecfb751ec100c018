import { useMemo } from 'react'
import type { ReportModel } from '@/core'
import { useBudgetRecords } from '@/data/budget/useBudgetRecords'
import { all, type Load } from '@/data/live/load'
import { useSettled } from '@/data/live/settled'
import type { CategoryRecord } from '@/data/schema/records'
import type { Scope } from '@/data/scope/scope'
import { useCategories } from '@/data/seeding/useCategories'
import { type ReportChoice, reportOf, soundRecords } from './reportData'

export type Report = ReportModel & {
  scope: Scope['kind']
  /** Finds a category that still exists. */
  categoryOf: (id: string | null) => CategoryRecord | undefined
}

/** The report of a completed month or week. Its figures hold still while records are read anew. */
export function useReport(choice: ReportChoice, scope: Scope): Load<Report> {
  const { kind, offset, weekStart } = choice
  return useSettled(useChangingReport(choice, scope), [scope.kind, kind, offset, weekStart].join())
}

function useChangingReport(
  { kind, offset, today, weekStart }: ReportChoice,
  scope: Scope,
): Load<Report> {
  const load = all(useBudgetRecords(scope), useCategories(scope))
  const [records, categories] = load.status === 'ready' ? load.value : NOTHING_YET

  const sound = useMemo(() => records && soundRecords(records), [records])

  const report = useMemo((): Report | null => {
    if (!sound) return null
    const byId = new Map(categories.map((category) => [category.id, category]))
    const choice = { kind, offset, today, weekStart }
    const model = reportOf(sound, choice, scope.kind, (id) => byId.has(id))
    return model && { ...model, scope: scope.kind, categoryOf: (id) => byId.get(id ?? '') }
  }, [sound, categories, kind, offset, today, weekStart, scope.kind])

  if (load.status !== 'ready') return load
  return report ? { ...load, value: report } : { status: 'no-currency' }
}

const NOTHING_YET = [null, []] as const
