import { sql } from 'kysely'
import { allocationsQuery, budgetPeriodsQuery } from '@/data/access/budget'
import { categoriesQuery } from '@/data/access/categories'
import { createTransaction, transactionsQuery } from '@/data/access/transactions'
import { db, powerSync } from '@/data/database'
import type { LiveQuery } from '@/data/live/liveRows'
import type { TransactionRecord } from '@/data/schema/records'
import { randomUuid } from '@/platform/random'
import { openTestData, type TestData } from '../../testing/data/fixture'
import { type Figure, measureAgainst } from './figure'

const TRANSACTIONS = 100_000
const MONTHS = 24
const CATEGORIES = 50
const WRITES = 20

/** What the rules of the data layer cost on top of the database itself. */
export async function dataFigures(): Promise<Figure[]> {
  const data = await openTestData()
  const model = await addHousehold(data)
  const figures = [
    ...(await writeFigures(model)),
    ...(await readFigures('transactions list', [transactionsQuery.list()], ['transactions'])),
    ...(await readFigures(
      "month's budget",
      [
        budgetPeriodsQuery.list(),
        allocationsQuery.all(),
        categoriesQuery.list(),
        transactionsQuery.list(),
      ],
      ['budget_periods', 'budget_allocations', 'categories', 'transactions'],
    )),
  ]
  await data.close()
  return figures
}

/** A new transaction with all its checks, against a bare insert of the same row. */
function writeFigures({ accountId, categoryId }: TransactionRecord): Promise<Figure[]> {
  const entry = {
    type: 'expense',
    amount: 1_000,
    currency: 'EUR',
    fxRate: '1',
    accountId,
    categoryId,
    date: new Date(),
    note: 'lunch',
  } as const
  const insert = `INSERT INTO transactions (id, user_id, type, amount, currency, amount_main,
    main_currency, fx_rate, account_id, category_id, date, note, tags, created_at, updated_at)
    VALUES (?, ?, 'expense', 1000, 'EUR', 1000, 'EUR', '1', ?, ?, ?, 'lunch', '[]', ?, ?)`
  const bareInsert = () => {
    const now = new Date().toISOString()
    return powerSync.execute(insert, [randomUuid(), 'owner', accountId, categoryId, now, now, now])
  }
  return measureAgainst({ name: 'bare insert', run: times(WRITES, bareInsert) }, [
    { name: 'createTransaction', limit: 6, run: times(WRITES, () => createTransaction(entry)) },
  ])
}

/** Rows read as records, against plain SQL on the same tables. */
function readFigures(
  name: string,
  queries: LiveQuery<unknown>[],
  tables: string[],
): Promise<Figure[]> {
  const bare = async () => {
    for (const table of tables) {
      await powerSync.getAll(`SELECT * FROM ${table} WHERE deleted_at IS NULL ORDER BY created_at`)
    }
  }
  const mapped = async () => {
    for (const query of queries) await query.execute()
  }
  return measureAgainst({ name: 'plain SQL', run: bare }, [{ name, limit: 1.5, run: mapped }], 3)
}

const times = (count: number, run: () => Promise<unknown>) => async () => {
  for (let turn = 0; turn < count; turn += 1) await run()
}

/** Two years of a busy household; gives one of its transactions. */
async function addHousehold(data: TestData): Promise<TransactionRecord> {
  const { id: accountId } = await data.add('accounts')
  const categoryIds: string[] = []
  for (let index = 0; index < CATEGORIES; index += 1) {
    categoryIds.push((await data.add('categories')).id)
  }
  for (let month = 0; month < MONTHS; month += 1) {
    const period = await data.add('budgetPeriods')
    for (const categoryId of categoryIds) {
      await data.add('budgetAllocations', { budgetPeriodId: period.id, categoryId })
    }
  }
  const model = await data.add('transactions', { accountId, categoryId: categoryIds[0] })
  // Copies inside the database, since a hundred thousand single inserts would take minutes.
  await db.transaction().execute(async (tx) => {
    await sql`
      with recursive counted(n) as (select 1 union all select n + 1 from counted where n < ${TRANSACTIONS})
      insert into transactions (id, user_id, type, amount, currency, amount_main, main_currency,
        fx_rate, account_id, category_id, date, tags, created_at, updated_at)
      select 'copy-' || n, user_id, type, n, currency, n, main_currency, fx_rate, account_id,
        category_id, strftime('%Y-%m-%dT%H:%M:%fZ', date, (n % 720) || ' days'), tags, created_at,
        updated_at
      from transactions, counted where id = ${model.id}`.execute(tx)
    await sql`delete from ps_crud`.execute(tx)
  })
  return model
}
