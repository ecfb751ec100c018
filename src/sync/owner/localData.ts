import { db } from '@/data/database'
import { type OwnedTable, USER_DATA_TABLES } from '@/data/schema/tableGroups'
import { autoseedRowIds } from '@/data/seeding/seed'

/** What the device holds of an owner, apart from what every new owner starts with. */
export type LocalData = { hasLocalData: boolean; mainCurrency: string | null }

export async function localDataOf(userId: string): Promise<LocalData> {
  const settings = await db
    .selectFrom('userSettings')
    .select('mainCurrency')
    .where('userId', '=', userId)
    .executeTakeFirst()
  return { hasLocalData: await hasOwnData(userId), mainCurrency: settings?.mainCurrency ?? null }
}

/** Whether the user has entered anything themselves; deleted rows count too. */
export async function hasOwnData(userId: string): Promise<boolean> {
  for (const table of USER_DATA_TABLES) {
    const row = await db
      .selectFrom<OwnedTable>(table)
      .select('id')
      .where('userId', '=', userId)
      .limit(1)
      .executeTakeFirst()
    if (row) return true
  }
  return (await hasLimit(userId)) || (await hasOwnCategory(userId))
}

async function hasLimit(userId: string): Promise<boolean> {
  const period = await db
    .selectFrom('budgetPeriods')
    .select('id')
    .where('userId', '=', userId)
    .where('totalLimit', 'is not', null)
    .limit(1)
    .executeTakeFirst()
  return period !== undefined
}

async function hasOwnCategory(userId: string): Promise<boolean> {
  const seeded = await autoseedRowIds(userId)
  const category = await db
    .selectFrom('categories')
    .select('id')
    .where('userId', '=', userId)
    .where('id', 'not in', [...seeded.categories.values()])
    .limit(1)
    .executeTakeFirst()
  return category !== undefined
}
