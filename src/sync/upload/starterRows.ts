import { TABLES } from '@/data/schema/tables'
import { starterRowIds } from '@/data/seeding/seed'

type Write = { op: string; table: string; id: string; data?: Record<string, unknown> | null }

/**
 * The writes by which the app itself has given a budget its first rows. Nobody entered these, so
 * nobody misses them once their budget has been erased or left.
 */
export async function starterRowsIn<Each extends Write>(
  writes: readonly Each[],
): Promise<ReadonlySet<Each>> {
  const idsByBudget = new Map<string, ReadonlySet<string>>()
  const starters = new Set<Each>()
  for (const write of writes) {
    const { op, table, id, data } = write
    if (op.toLowerCase() !== 'put' || !data) continue
    const budget = String(data.space_id ?? data.user_id)
    const ids = idsByBudget.get(budget) ?? (await starterRowIds(budget))
    idsByBudget.set(budget, ids)
    const isEmptyMonth = table === TABLES.budgetPeriods.name && data.total_limit == null
    if (isEmptyMonth || ids.has(id)) starters.add(write)
  }
  return starters
}
