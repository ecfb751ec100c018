import { databaseClient } from '@/data/database/client'

// The least that showing a new expense takes: an insert, and a live query of its month. Beside it,
// the reading of all years.

const database = databaseClient.open('kavro.db')
let expenses = 0
let seen = () => {}

async function watchMonth() {
  await database.waitForReady()
  const month = new Date().toISOString().slice(0, 7)
  const sql = 'SELECT * FROM transactions WHERE date >= ? ORDER BY date DESC'
  database.watchWithCallback(sql, [month], { onResult: () => seen() })
}

async function addExpense() {
  const shown = new Promise<void>((resolve) => {
    seen = resolve
  })
  const now = new Date().toISOString()
  expenses += 1
  await database.execute(
    `INSERT INTO transactions (id, user_id, type, amount, currency, amount_main, main_currency,
      fx_rate, account_id, date, tags, created_at, updated_at)
    VALUES (?, 'owner', 'expense', 1, 'USD', 1, 'USD', '1', 'account', ?, '[]', ?, ?)`,
    [`bare-${expenses}-${now}`, now, now, now],
  )
  await shown
}

const readPlain = () => database.getAll('SELECT * FROM transactions').then(() => {})

Object.assign(globalThis, { watchMonth, addExpense, readPlain })
