import { randomUUID } from 'node:crypto'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { column, PowerSyncDatabase, Schema, Table } from '@powersync/node'
import { afterAll, beforeAll, expect, test } from 'vitest'
import {
  API_PATHS,
  authResultResponseSchema,
  createInviteResponseSchema,
  powerSyncTokenResponseSchema,
  SPACE_PATHS,
} from '@/core'
import { type Service, startService } from './server'
import { call } from './testClient'

const schema = new Schema({
  account_groups: new Table({
    user_id: column.text,
    name: column.text,
    sort_order: column.integer,
    created_at: column.text,
    updated_at: column.text,
  }),
  spaces: new Table({ name: column.text }),
  fx_rates: new Table({ currency: column.text }),
})
const password = 'longenough'

let service: Service
const folder = mkdtempSync(join(tmpdir(), 'kavro-sync-'))
beforeAll(async () => {
  service = await startService({ rateDays: 1 })
})
afterAll(async () => {
  await service.close()
  rmSync(folder, { recursive: true })
})

/** Signs a device in, with the smallest connector that the sync client takes. */
async function openDevice(email: string, name: string) {
  const { body } = await call(service, API_PATHS.login, { body: { email, password } })
  const token = authResultResponseSchema.parse(body).tokens.accessToken
  const db = new PowerSyncDatabase({
    schema,
    database: { dbFilename: join(folder, name) },
    // A broken stream would fill the screen.
    logger: { log() {} },
  })
  const connector = {
    async fetchCredentials() {
      const { body } = await call(service, API_PATHS.powerSyncToken, { token })
      return { endpoint: service.syncUrl, token: powerSyncTokenResponseSchema.parse(body).token }
    },
    async uploadData() {
      const batch = await db.getCrudBatch()
      const ops = batch?.crud.map(({ op, table, id, opData: data = null }) => {
        return { op: op.toLowerCase(), table, id, data }
      })
      const { body } = await call(service, API_PATHS.crud, { token, body: { ops } })
      expect(body).toMatchObject({ rejected: [], skipped: [] })
      await batch?.complete()
    },
  }
  db.connect(connector, { retryDelayMs: 50 })
  await db.waitForFirstSync()
  return { db, token }
}

const eventually = (read: () => Promise<unknown>) => expect.poll(read, { timeout: 15_000 })

const namesIn = (db: PowerSyncDatabase, table: 'account_groups' | 'spaces') => async () =>
  (await db.getAll<{ name: string }>(`SELECT name FROM ${table} ORDER BY name`)).map(
    ({ name }) => name,
  )

function addGroup(db: PowerSyncDatabase, name: string) {
  const now = new Date().toISOString()
  return db.execute(
    `INSERT INTO account_groups (id, name, sort_order, created_at, updated_at, user_id)
     VALUES (?, ?, 0, ?, ?, 'me')`,
    [randomUUID(), name, now, now],
  )
}

test('two devices of one person show the same rows, also after a broken stream', async () => {
  const email = 'ann@example.com'
  service.control.createAccount({ email, password })
  const { db: phone } = await openDevice(email, 'phone.db')
  const { db: laptop } = await openDevice(email, 'laptop.db')
  expect((await phone.getAll('SELECT id FROM fx_rates')).length).toBeGreaterThan(100)

  await addGroup(phone, 'cash')
  await eventually(namesIn(laptop, 'account_groups')).toEqual(['cash'])

  service.control.breakStreams()
  await addGroup(laptop, 'savings')
  // The phone takes this in only once the stream has named the checkpoint of its own upload.
  await eventually(namesIn(phone, 'account_groups')).toEqual(['cash', 'savings'])
  await Promise.all([phone.close(), laptop.close()])
})

test('a space comes with its membership and goes with it', async () => {
  for (const name of ['owner', 'guest']) {
    service.control.createAccount({ email: `${name}@example.com`, password })
  }
  const owner = await openDevice('owner@example.com', 'owner.db')
  const guest = await openDevice('guest@example.com', 'guest.db')
  const id = randomUUID()
  const space = { id, name: 'Home', currency: 'EUR', displayName: 'Olga' }
  await call(service, API_PATHS.spaces, { token: owner.token, body: space })
  const invite = { method: 'POST', token: owner.token }
  const { body } = await call(service, SPACE_PATHS.invites(id), invite)

  const { code } = createInviteResponseSchema.parse(body)
  const join = { token: guest.token, body: { code, displayName: 'Gleb' } }
  service.control.holdStreams()
  expect(await call(service, API_PATHS.acceptInvite, join)).toMatchObject({ body: { spaceId: id } })
  expect(await namesIn(guest.db, 'spaces')()).toEqual([])
  service.control.releaseStreams()
  for (const { db } of [owner, guest]) await eventually(namesIn(db, 'spaces')).toEqual(['Home'])

  await call(service, SPACE_PATHS.leave(id), { method: 'POST', token: guest.token })
  await eventually(namesIn(guest.db, 'spaces')).toEqual([])
  expect(await namesIn(owner.db, 'spaces')()).toEqual(['Home'])
  await Promise.all([owner.db.close(), guest.db.close()])
})
