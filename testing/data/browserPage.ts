import { clearLocalDatabase, db, ensureDatabaseReady } from '@/data/database'

// The app's own database on a bare page: the browser tests call these by their names.

async function owners(): Promise<string[]> {
  await ensureDatabaseReady()
  const rows = await db.selectFrom('userSettings').select('userId').execute()
  return rows.map(({ userId }) => userId)
}

async function addOwner(userId: string): Promise<string[]> {
  await ensureDatabaseReady()
  const now = new Date()
  await db
    .insertInto('userSettings')
    .values({
      id: userId,
      userId,
      mainCurrency: 'EUR',
      locale: 'en',
      createdAt: now,
      updatedAt: now,
    })
    .execute()
  return owners()
}

Object.assign(globalThis, { owners, addOwner, wipe: clearLocalDatabase })
