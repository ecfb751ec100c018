import { monitorEventLoopDelay } from 'node:perf_hooks'
import { PowerSyncDatabase } from '@powersync/node'
import { sql } from 'kysely'
import { API_PATHS, CRUD_BATCH_MAX_OPS } from '@/core'
import { createAccount, createAccountGroup } from '@/data/access/accounts'
import { createTransaction } from '@/data/access/transactions'
import { db, type KavroPowerSyncDatabase, powerSync } from '@/data/database'
import { APP_SCHEMA } from '@/data/schema/syncSchema'
import { login } from '@/services'
import { startSync, stopSync } from '@/sync'
import { KavroConnector } from '@/sync/upload/connector'

/** Stops the sync and queues a new account with this many expenses. */
async function queueExpenses(count: number): Promise<void> {
  await powerSync.waitForFirstSync()
  await stopSync()
  const { id: groupId } = await createAccountGroup({ name: 'Group' })
  const account = await createAccount({ groupId, name: 'Cash', type: 'cash', currency: 'EUR' })
  const { id } = await createTransaction({
    type: 'expense',
    amount: 100,
    currency: 'EUR',
    fxRate: '1',
    accountId: account.id,
    date: new Date(),
  })
  await sql`
    with recursive counted(n) as (select 2 union all select n + 1 from counted where n < ${count})
    insert into transactions (id, user_id, type, amount, currency, amount_main, main_currency,
      fx_rate, account_id, date, tags, created_at, updated_at)
    select uuid(), user_id, type, n, currency, n, main_currency, fx_rate, account_id, date, tags,
      created_at, updated_at
    from transactions, counted where id = ${id}`.execute(db)
  // As if they had been written one by one: what was written together goes up together.
  await powerSync.execute('UPDATE ps_crud SET tx_id = id')
}

/** The batches of the last upload, as they went out. */
let batches: Parameters<typeof fetch>[] = []

/** Connects, and waits until nothing is queued any more. */
async function uploadQueue(): Promise<void> {
  const send = globalThis.fetch
  batches = []
  globalThis.fetch = (...request) => {
    if (String(request[0]).endsWith(API_PATHS.crud)) batches.push(request)
    return send(...request)
  }
  const drained = new Promise<void>((resolve) => {
    const unlisten = powerSync.registerListener({
      async statusChanged({ uploading }) {
        if (uploading || (await powerSync.getOptional('SELECT id FROM ps_crud LIMIT 1'))) return
        unlisten()
        resolve()
      },
    })
  })
  await startSync()
  await drained
  globalThis.fetch = send
}

/** Empties the queue by the sync client alone; posts what the last upload has sent. */
async function uploadBare(): Promise<void> {
  for (const request of batches) {
    const batch = await powerSync.getCrudBatch(CRUD_BATCH_MAX_OPS)
    if (!batch) return
    const answer = await fetch(...request)
    const text = await answer.text()
    if (!answer.ok) throw new Error(text)
    await batch.complete()
  }
  if (await powerSync.getCrudBatch(1)) throw new Error('the queue is longer than the last one')
}

let bare: KavroPowerSyncDatabase | null = null

/** Connects a database of the sync client's own, which nothing of the app looks after. */
async function connectBare(email: string, password: string): Promise<void> {
  await login({ email, password })
  bare = new PowerSyncDatabase({ schema: APP_SCHEMA, database: { dbFilename: 'bare.db' } })
  await bare.connect(new KavroConnector())
}

/** Waits for the first download; gives the number of transactions. */
async function firstDownload(): Promise<number> {
  const database = bare ?? powerSync
  await database.waitForFirstSync()
  const { count } = await database.get<{ count: number }>(
    'SELECT count(*) AS count FROM transactions',
  )
  return count
}

const loop = monitorEventLoopDelay({ resolution: 1 })

/** What measurements have a device do. */
export const timedCommands = {
  queueExpenses,
  uploadQueue,
  uploadBare,
  connectBare,
  firstDownload,
  watchLoop(): void {
    loop.reset()
    loop.enable()
  },
  /** The longest time since the watch began in which nothing else had its turn. */
  longestBlockMs: () => loop.max / 1_000_000,
}
