import { TABLES } from '@/data/schema/tables'
import { starterRowIds } from '@/data/seeding/seed'

type Write = { op: string; table: string; id: string; data?: Record<string, unknown> | null }

/** Rows that get other ids when their owner does; users only ever mark theirs as deleted. */
const REISSUED: readonly string[] = [
  TABLES.accountGroups.name,
  TABLES.categories.name,
  TABLES.budgetPeriods.name,
  TABLES.budgetAllocations.name,
]

/**
 * The writes by which the app itself has given a budget its first rows, or taken back what it gave
 * an owner without an account. Nobody entered these, so nobody misses them once their budget has
 * been erased or left.
 */
export async function starterRowsIn<Each extends Write>(
  writes: readonly Each[],
): Promise<ReadonlySet<Each>> {
  const idsByBudget = new Map<string, ReadonlySet<string>>()

  async function isStarter({ op, table, id, data }: Write): Promise<boolean> {
    if (op.toLowerCase() === 'delete') return REISSUED.includes(table)
    if (op.toLowerCase() !== 'put' || !data) return false
    if (table === TABLES.budgetPeriods.name && data.total_limit == null) return true
    const budget = String(data.space_id ?? data.user_id)
    const ids = idsByBudget.get(budget) ?? (await starterRowIds(budget))
    idsByBudget.set(budget, ids)
    return ids.has(id)
  }

  const starters = new Set<Each>()
  for (const write of writes) if (await isStarter(write)) starters.add(write)
  return starters
}
