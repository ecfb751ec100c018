import { yieldingUpdatedAt } from '@/data/access/rules'
import { db } from '@/data/database'
import { MERGE_YIELD_AT } from '@/data/owner/clock'
import type { DataHandle } from '@/data/schema/records'
import { TABLES } from '@/data/schema/tables'
import { starterRowIds } from '@/data/seeding/seed'
import { sentUpdatedAtMs } from '@/data/signals/overwriteNotices'
import type { PreviousValues } from './uploadBatch'

type Write = {
  op: string
  table: string
  id: string
  data?: Record<string, unknown> | null
  previousValues?: PreviousValues
}

/** Rows that get other ids when their owner does; users only ever mark theirs as deleted. */
const REISSUED: readonly string[] = [
  TABLES.accountGroups.name,
  TABLES.categories.name,
  TABLES.budgetPeriods.name,
  TABLES.budgetAllocations.name,
]

/**
 * The writes that the app has made by itself: a budget's first rows and its months, what repeats and
 * agreements post, keep or take back, and how they move on. Nobody entered these, so nobody has to
 * hear that they were refused, as they are once their budget has been erased or left.
 */
export async function appWritesIn<Each extends Write>(
  writes: readonly Each[],
  handle: DataHandle = db,
): Promise<ReadonlySet<Each>> {
  const idsByBudget = new Map<string, ReadonlySet<string>>()

  async function isStarter(id: string, data: Record<string, unknown>): Promise<boolean> {
    const budget = String(data.space_id ?? data.user_id)
    const ids = idsByBudget.get(budget) ?? (await starterRowIds(budget))
    idsByBudget.set(budget, ids)
    return ids.has(id)
  }

  async function isAppWrite(write: Write): Promise<boolean> {
    const { op, table, id, data } = write
    if (op.toLowerCase() === 'delete') return REISSUED.includes(table)
    if (!data) return false
    const isRepeat = table === TABLES.recurringTransactions.name
    if (op.toLowerCase() === 'put') {
      if (sentUpdatedAtMs(data.updated_at) === MERGE_YIELD_AT.getTime()) return true
      return isRepeat ? data.agreement_space_id != null : isStarter(id, data)
    }
    if (isRepeat) return gaveWay(write) || (await isAgreed(handle, id))
    if (table === TABLES.transactions.name) return keepsOrTakesBack(write)
    // Nobody chooses the currency of a month.
    return table === TABLES.budgetPeriods.name && 'currency' in data
  }

  const own = new Set<Each>()
  for (const write of writes) if (await isAppWrite(write)) own.add(write)
  return own
}

/** Users' changes bear their time, while the app's still give way to any of them. */
const keepsOrTakesBack = ({ data }: Write): boolean =>
  sentUpdatedAtMs(data?.updated_at) === yieldingUpdatedAt(MERGE_YIELD_AT).getTime()

/** What the app moves on is dated right after the version that it has read; users' changes aren't. */
function gaveWay({ data, previousValues }: Write): boolean {
  const before = sentUpdatedAtMs(previousValues?.updated_at)
  if (before === null) return false
  return sentUpdatedAtMs(data?.updated_at) === yieldingUpdatedAt(new Date(before)).getTime()
}

/** Repeats of an agreement change only with it. */
async function isAgreed(handle: DataHandle, id: string): Promise<boolean> {
  const template = await handle
    .selectFrom('recurringTransactions')
    .select('agreementSpaceId')
    .where('id', '=', id)
    .executeTakeFirst()
  return template != null && template.agreementSpaceId !== null
}
