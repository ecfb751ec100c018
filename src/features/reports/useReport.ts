import { useBudgetRecords } from '@/data/budget/useBudgetRecords'
import { all, type Load } from '@/data/live/load'
import { useSettled } from '@/data/live/settled'
import { useMade } from '@/data/live/useMade'
import type { CategoryRecord } from '@/data/schema/records'
import type { Scope } from '@/data/scope/scope'
import { useCategories } from '@/data/seeding/useCategories'
import { type ReportChoice, reportOf, type SoundReport, soundRecords } from './reportData'

export type Report = SoundReport & {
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
  const sound = useMade(all(useBudgetRecords(scope)), ([records]) => soundRecords(records), [])
  const report = useMade(
    all(sound, useCategories(scope)),
    ([records, categories]): Report | null => {
      const byId = new Map(categories.map((category) => [category.id, category]))
      const choice = { kind, offset, today, weekStart }
      const model = reportOf(records, choice, scope.kind, (id) => byId.has(id))
      return model && { ...model, scope: scope.kind, categoryOf: (id) => byId.get(id ?? '') }
    },
    [kind, offset, today, weekStart, scope.kind],
  )
  if (report.status !== 'ready') return report
  return report.value ? { ...report, value: report.value } : { status: 'no-currency' }
}
