import { sql } from 'kysely'
import { createAccount } from '@/data/access/accounts'
import { findOrCreateCurrentMonthlyPeriod, updateBudgetPeriod } from '@/data/access/budget'
import { createTransaction } from '@/data/access/transactions'
import { db, powerSync } from '@/data/database'
import type { AccountRecord } from '@/data/schema/records'
import { seedIfEmpty, seedSpaceIfEmpty } from '@/data/seeding/seed'
import { appNow, localDayOf } from '@/i18n'
import { openTestData, type TestData } from './fixture'

export type DeviceOptions = {
  locale?: 'en' | 'ru'
  /** The limit of this month in minor units; none by default. */
  totalLimit?: number
  /** The currency of this month's budget. */
  currency?: string
  /** The main currency, when it was changed since the month began. */
  mainCurrency?: string
  /** How many expenses of 0.01 there are. */
  expenses?: number
  /** How many of them each day has, from today back; by default all are of today. */
  perDay?: number
  /** Accounts by name, with their currencies. */
  accounts?: Record<string, string>
  /** Today's published rates: units of each currency per US dollar. */
  perUsd?: Record<string, string>
  /** The name of a budget that the user shares, which has an account "Joint". */
  space?: string
  /** Whether its writes still wait for an account, as they do on a device that never had one. */
  unsent?: boolean
  /** Adds rows of the test's own. */
  fill?: (data: TestData) => Promise<unknown>
  /** Statements that come last: what the app would never write, but a sync may deliver. */
  damage?: readonly string[]
}

/** Writes the database of a device in use to a new file, for a browser to start with. */
export async function writeDeviceFile(file: string, options: DeviceOptions = {}): Promise<void> {
  const { totalLimit, locale, currency = 'USD', mainCurrency, expenses = 0, space } = options
  const data = await openTestData({ mainCurrency: currency, ...(locale && { locale }) })
  await seedIfEmpty()
  for (const [name, own] of Object.entries(options.accounts ?? {})) await addAccount(name, own)
  for (const [quoted, perUsd] of Object.entries(options.perUsd ?? {})) {
    await data.add('fxRates', { currency: quoted, date: localDayOf(appNow()), perUsd })
  }
  if (space) {
    const spaceId = await data.addSpace({ name: space, currency })
    await seedSpaceIfEmpty(spaceId)
    await data.add('accounts', { name: 'Joint', currency, spaceId })
  }
  const period = await findOrCreateCurrentMonthlyPeriod(appNow())
  if (totalLimit !== undefined) await updateBudgetPeriod(period.id, { totalLimit })
  if (expenses > 0) await addExpenses(expenses, options.perDay ?? expenses, currency)
  await options.fill?.(data)
  for (const statement of options.damage ?? []) await powerSync.execute(statement)
  if (mainCurrency) await db.updateTable('userSettings').set({ mainCurrency }).execute()
  if (!options.unsent) await powerSync.execute('DELETE FROM ps_crud')
  // A plain copy in one file: browsers can't read the write-ahead log that Node keeps.
  await powerSync.execute('VACUUM INTO ?', [file])
  await data.close()
}

async function addAccount(name: string, currency: string): Promise<AccountRecord> {
  const { id: groupId } = await db
    .selectFrom('accountGroups')
    .select('id')
    .executeTakeFirstOrThrow()
  return createAccount({ groupId, name, type: 'card', currency, initialBalance: 0 })
}

async function addExpenses(count: number, perDay: number, currency: string): Promise<void> {
  const { id: categoryId } = await db
    .selectFrom('categories')
    .select('id')
    .where('type', '=', 'expense')
    .executeTakeFirstOrThrow()
  const account = await addAccount('Card', currency)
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
    select hex(randomblob(4)) || '-0000-4000-8000-' || printf('%012d', n), user_id, type, amount,
      currency, amount_main, main_currency, fx_rate, account_id, category_id,
      strftime('%Y-%m-%dT%H:%M:%fZ', date, printf('-%d days', (n - 1) / ${perDay})), tags,
      created_at, updated_at
    from transactions, counted where id = ${first.id} and n <= ${count}`.execute(db)
}
