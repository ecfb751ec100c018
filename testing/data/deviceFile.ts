import { sql } from 'kysely'
import { createAccount } from '@/data/access/accounts'
import { findOrCreateCurrentMonthlyPeriod, updateBudgetPeriod } from '@/data/access/budget'
import { createTransaction } from '@/data/access/transactions'
import { db, powerSync } from '@/data/database'
import { seedIfEmpty } from '@/data/seeding/seed'
import { appNow } from '@/i18n'
import { openTestData } from './fixture'

export type DeviceOptions = {
  /** The limit of this month in minor units; none by default. */
  totalLimit?: number
  /** The currency of this month's budget. */
  currency?: string
  /** The main currency, when it was changed since the month began. */
  mainCurrency?: string
  /** How many expenses of 0.01 this month has. */
  expenses?: number
}

/** Writes the database of a device in use to a new file, for a browser to start with. */
export async function writeDeviceFile(
  file: string,
  { totalLimit, currency = 'USD', mainCurrency, expenses = 0 }: DeviceOptions = {},
): Promise<void> {
  const data = await openTestData({ mainCurrency: currency })
  await seedIfEmpty()
  const period = await findOrCreateCurrentMonthlyPeriod(appNow())
  if (totalLimit !== undefined) await updateBudgetPeriod(period.id, { totalLimit })
  if (expenses > 0) await addExpenses(expenses, currency)
  if (mainCurrency) await db.updateTable('userSettings').set({ mainCurrency }).execute()
  await powerSync.execute('DELETE FROM ps_crud')
  // A plain copy in one file: browsers can't read the write-ahead log that Node keeps.
  await powerSync.execute('VACUUM INTO ?', [file])
  await data.close()
}

async function addExpenses(count: number, currency: string): Promise<void> {
  const { id: groupId } = await db
    .selectFrom('accountGroups')
    .select('id')
    .executeTakeFirstOrThrow()
  const { id: categoryId } = await db
    .selectFrom('categories')
    .select('id')
    .where('type', '=', 'expense')
    .executeTakeFirstOrThrow()
  const account = await createAccount({
    groupId,
    name: 'Card',
    type: 'card',
    currency,
    initialBalance: 0,
  })
  const first = await createTransaction({
    type: 'expense',
    amount: 1,
    currency,
    fxRate: '1',
    accountId: account.id,
    categoryId,
    date: appNow(),
  })
  // Copies inside the database, since a hundred thousand single inserts would take minutes.
  await sql`
    with recursive counted(n) as (select 2 union all select n + 1 from counted where n < ${count})
    insert into transactions (id, user_id, type, amount, currency, amount_main, main_currency,
      fx_rate, account_id, category_id, date, tags, created_at, updated_at)
    select 'copy-' || n, user_id, type, amount, currency, amount_main, main_currency, fx_rate,
      account_id, category_id, date, tags, created_at, updated_at
    from transactions, counted where id = ${first.id} and n <= ${count}`.execute(db)
}
