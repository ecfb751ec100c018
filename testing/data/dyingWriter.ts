import { createTransactionWithRecurring } from '@/data/access/recurring'
import { confirmRecurringContribution } from '@/data/contributions/pairs'
import { db, ensureDatabaseReady, moveDatabaseTo, powerSync } from '@/data/database'
import { ensureOwner } from '@/data/owner/owner'
import { runRecurringCatchUp } from '@/data/recurring/catchUp'

// A process that changes a database and is killed before one of its writing statements, or, if it
// gets through them all, at the end.

const [file = '', operation, lastStatement] = process.argv.slice(2)
let statementsLeft = Number(lastStatement)

const die = () => process.kill(process.pid, 'SIGKILL')

await moveDatabaseTo(file)
await ensureDatabaseReady()
await ensureOwner()
const template = await db.selectFrom('recurringTransactions').selectAll().executeTakeFirstOrThrow()
const { id, accountId, categoryId, targetAccountId, nextDate } = template
const date = new Date(`${nextDate}T00:00`)

await powerSync.writeLock(async (writer) => {
  const executeRaw = writer.executeRaw.bind(writer)
  writer.executeRaw = (sql, parameters) => {
    if (!/^\s*(select|begin)/i.test(sql) && statementsLeft-- === 0) die()
    return executeRaw(sql, parameters)
  }
})

const money = { amount: 100, currency: 'EUR' }
if (operation === 'entry') {
  const expense = { ...money, type: 'expense', accountId, categoryId } as const
  await createTransactionWithRecurring(
    { ...expense, fxRate: '1', date },
    { ...expense, rrule: 'FREQ=DAILY', nextDate },
  )
} else if (operation === 'pass') await runRecurringCatchUp(date)
else if (operation === 'contribution') {
  const side = { amount: 100, fxRate: '1' }
  await confirmRecurringContribution(id, nextDate, {
    from: { ...side, accountId },
    to: { ...side, accountId: targetAccountId ?? '' },
    date,
    note: null,
  })
}
die()
