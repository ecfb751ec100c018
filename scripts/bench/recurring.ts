import { sql } from 'kysely'
import { db, powerSync } from '@/data/database'
import { runRecurringCatchUp } from '@/data/recurring/catchUp'
import { openTestData } from '../../testing/data/fixture'
import { type Figure, measureAgainst } from './figure'

const TEMPLATES = 500
const TRANSACTIONS = 100_000
const LIMIT = 1.5

/** A pass that finds nothing due: its time must not grow with the transactions. */
export async function recurringFigures(): Promise<Figure[]> {
  const data = await openTestData()
  const { id: accountId } = await data.add('accounts')
  for (let index = 0; index < TEMPLATES; index += 1) {
    await data.add('recurringTransactions', { accountId, autoPost: true, nextDate: '2026-05-01' })
  }
  const { id: model } = await data.add('transactions', { accountId })

  const few = await passFigure('few transactions')
  await sql`
    with recursive counted(n) as (select 1 union all select n + 1 from counted where n < ${TRANSACTIONS})
    insert into transactions (id, user_id, type, amount, account_id, date, recurring_id)
    select 'copy-' || n, user_id, type, n, account_id, date, 'template-' || n % ${TEMPLATES}
    from transactions, counted where id = ${model}`.execute(db)
  const many = await passFigure(`${TRANSACTIONS} transactions`)
  await data.close()
  return [
    {
      name: 'recurring pass, 100,000 transactions to few',
      ratio: many.ratio / few.ratio,
      limit: LIMIT,
      times: `${few.times}; ${many.times}`,
    },
  ]
}

/** Both states are measured against the same plain read, which a busy machine slows alike. */
async function passFigure(over: string): Promise<Figure> {
  const readTemplates = () => powerSync.getAll('SELECT * FROM recurring_transactions')
  const pass = () => runRecurringCatchUp(new Date(2026, 3, 10))
  const [figure] = await measureAgainst({ name: 'templates read', run: readTemplates }, [
    { name: `recurring pass over ${over}`, limit: LIMIT, run: pass },
  ])
  if (!figure) throw new Error('nothing was measured')
  return figure
}
