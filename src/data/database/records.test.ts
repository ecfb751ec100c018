import { sql } from 'kysely'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { openTestData, type TestData } from '../../../testing/data/fixture'
import { db, powerSync, repeatedQuery } from '.'
import { repeatedReading } from './recordPlugin'

let data: TestData
beforeEach(async () => {
  data = await openTestData()
})
afterEach(() => data.close())

const times = { createdAt: new Date(1000), updatedAt: new Date(2000) }

/** Changes a stored row as the sync stream would, whatever the app thinks of the values. */
const receive = (table: string, id: string, columns: string) =>
  powerSync.execute(`UPDATE ${table} SET ${columns} WHERE id = ?`, [id])

test('an insert fills in the initial values and comes back as it was given', async () => {
  const row = {
    id: 'a',
    userId: data.ownerId,
    groupId: 'g',
    name: 'Cash',
    type: 'cash' as const,
    currency: 'EUR',
    ...times,
  }
  const inserted = await db.insertInto('accounts').values(row).returningAll().execute()
  expect(inserted).toEqual(await db.selectFrom('accounts').selectAll().execute())
  expect(inserted).toMatchObject([
    { ...row, initialBalance: 0, archived: false, sortOrder: 0, spaceId: null, deletedAt: null },
  ])
})

test('whole numbers reach the queue as such, however large', async () => {
  const { id } = await data.add('accounts')
  const largest = Number.MAX_SAFE_INTEGER
  const changed = { initialBalance: largest, sortOrder: 5, archived: true }
  await db.updateTable('accounts').set(changed).where('id', '=', id).execute()
  const { data: entry } = await powerSync.get<{ data: string }>('SELECT data FROM ps_crud')
  expect(entry).toContain(`"initial_balance":${largest}`)
  expect(entry).toContain('"sort_order":5}')
  expect(await data.queue()).toEqual([
    {
      op: 'PATCH',
      table: 'accounts',
      id,
      data: { initial_balance: largest, sort_order: 5, archived: 1 },
    },
  ])
})

test('a whole number that a phone has stored as a floating one is the same number', async () => {
  const amount = 3_000_000_000
  // The driver takes a plain number as phones do a large one.
  const insert = 'INSERT INTO accounts (id, initial_balance) VALUES (?, ?)'
  await powerSync.execute(insert, ['a', amount])
  const stored = await powerSync.get<{ data: string }>('SELECT data FROM ps_data__accounts')
  expect(stored.data).toContain(`${amount}.0`)

  const accounts = db.selectFrom('accounts').where('initialBalance', '=', amount)
  expect(await accounts.select('initialBalance').execute()).toEqual([{ initialBalance: amount }])
  expect(await accounts.selectAll().execute()).toMatchObject([{ initialBalance: amount }])
  expect(await data.queue()).toMatchObject([{ data: { initial_balance: amount } }])
})

test('moments compare as moments, though the service writes them in another form', async () => {
  const early = await data.add('transactions', { date: new Date('2026-03-01T08:00:00Z') })
  const late = await data.add('transactions')
  await receive('transactions', late.id, `date = '2026-03-01 09:00:00.000Z'`)

  const dated = db.selectFrom('transactions').select(['id', 'date'])
  const noon = new Date('2026-03-01T08:30:00Z')
  expect(await dated.where('date', '>', noon).execute()).toEqual([
    { id: late.id, date: new Date('2026-03-01T09:00:00Z') },
  ])
  const newestFirst = await dated.orderBy('date', 'desc').execute()
  expect(newestFirst.map(({ id }) => id)).toEqual([late.id, early.id])
  const latest = await db
    .selectFrom('transactions')
    .select((eb) => eb.fn.max('date').as('lastDate'))
    .execute()
  expect(latest).toEqual([{ lastDate: new Date('2026-03-01T09:00:00Z') }])
})

test('equal moments leave the order to the next column, however each is written', async () => {
  const date = new Date('2026-03-01T09:00:00Z')
  const newer = await data.add('transactions', { date, createdAt: new Date(2000) })
  const older = await data.add('transactions', { date, createdAt: new Date(1000) })
  await receive('transactions', older.id, `date = '2026-03-01 09:00:00Z'`)

  const byDate = db.selectFrom('transactions').select('id').orderBy('date', 'desc')
  expect(await byDate.orderBy('createdAt', 'desc').execute()).toEqual([
    { id: newer.id },
    { id: older.id },
  ])
})

test('each table has its own idea of a column that shares its name', async () => {
  await data.add('transactions', { date: new Date('2026-03-01T08:00:00Z') })
  await data.add('fxRates', { date: '2026-03-01' })
  const joined = await db
    .selectFrom('transactions as t')
    .innerJoin('fxRates as quotes', 'quotes.currency', 't.currency')
    .select(['t.date as paidAt', 'quotes.date', 't.tags'])
    .execute()
  expect(joined).toEqual([
    { paidAt: new Date('2026-03-01T08:00:00Z'), date: '2026-03-01', tags: [] },
  ])
})

test('moments that stay on the device are kept and compared in milliseconds', async () => {
  const refusal = {
    tableName: 'accounts',
    rowId: 'a',
    op: 'put',
    payload: '{}',
    code: 'c',
    message: 'm',
  }
  const occurredAt = new Date(5000)
  await db
    .insertInto('syncRejections')
    .values({ id: 'r', occurredAt, fingerprint: 'f', ...refusal })
    .execute()
  expect(await powerSync.getAll('SELECT occurred_at FROM sync_rejections')).toEqual([
    { occurred_at: 5000 },
  ])
  const found = db.selectFrom('syncRejections').select('occurredAt')
  expect(await found.where('occurredAt', '<=', occurredAt).execute()).toEqual([{ occurredAt }])
  expect(await data.queue()).toEqual([])
})

test('a whole row says what its columns say one by one, however the service wrote them', async () => {
  const stored = {
    user_id: data.ownerId,
    type: 'expense',
    amount: '500',
    amount_main: 499.9,
    note: 7,
    tags: ['a', 'b'],
    date: '2026-03-01 09:00:00.000Z',
    transfer_amount: true,
  }
  const json = JSON.stringify(stored)
  await powerSync.execute('INSERT INTO ps_data__transactions (id, data) VALUES (?, ?)', ['t', json])
  const [whole] = await db.selectFrom('transactions').selectAll().execute()
  expect(whole).toMatchObject({ id: 't', amount: 500, note: '7', tags: ['a', 'b'], fxRate: null })
  expect(await db.selectFrom('transactions').selectAll('transactions').execute()).toEqual([whole])
})

test('a broken row stays recognisable as broken', async () => {
  const { id } = await data.add('transactions')
  await receive('transactions', id, `tags = '[oops', date = NULL, created_at = 'soon'`)
  const row = await db.selectFrom('transactions').selectAll().executeTakeFirstOrThrow()
  expect(row).toMatchObject({ tags: null, date: null })
  expect(row.createdAt.getTime()).toBeNaN()
})

test('a transaction that fails leaves neither rows nor queued writes', async () => {
  const failing = db.transaction().execute(async (tx) => {
    await tx.insertInto('moveLinks').values({ id: 'n', oldId: 'o' }).execute()
    await tx.deleteFrom('userSettings').execute()
    throw new Error('stop')
  })
  await expect(failing).rejects.toThrow('stop')
  expect(await db.selectFrom('moveLinks').selectAll().execute()).toEqual([])
  expect(await db.selectFrom('userSettings').select('id').execute()).toEqual([{ id: data.ownerId }])
  expect(await data.queue()).toEqual([])
})

test('presses are heard while years of rows are read', async () => {
  const read = repeatedReading(db.selectFrom('accounts').select('id').compile())
  const rows = Array.from({ length: 1500 }, (_, index) => ({ id: `${index}` }))
  const pressed = new Promise((resolve) => setTimeout(() => resolve('pressed')))
  expect(await Promise.race([pressed, read(rows)])).toBe('pressed')
})

test('two readings of one query give the same records, though the second begins meanwhile', async () => {
  await sql`
    insert into accounts (id, name)
    with recursive counted(n) as (select 1 union all select n + 1 from counted where n < 1500)
    select 'id ' || n, 'Account ' || n from counted`.execute(db)
  const read = repeatedQuery(db.selectFrom('accounts').selectAll().compile())
  const [first, second] = await Promise.all([read(), read()])
  expect(first).toHaveLength(1500)
  expect(second).toBe(first)
})
