import { db } from '@/data/database'
import type { DataHandle } from '@/data/schema/records'
import { ERASABLE_TABLES } from '@/data/schema/tableGroups'
import { TABLES } from '@/data/schema/tables'
import { appWritesIn } from '../upload/appWrites'
import { localSpaceOf } from '../upload/localSpace'
import { type MoveLinks, readMoveLinks } from '../upload/moveLinks'
import {
  fromEpochPurge,
  REDACTED_PAYLOAD,
  recordRejectionsIn,
  redactedFingerprint,
} from '../upload/rejections'
import {
  isAnyStampedBefore,
  parseObject,
  type QueuedWrite,
  readQueue,
  removeFromQueue,
} from '../upload/uploadQueue'
import { localEpoch, stampedUpTo } from './epoch'

/** The column through which a queued half of a contribution names its other half. */
const CONTRIBUTION_COLUMN = 'contribution_id'

/*
 * Once the user has erased their personal data on another device, what this one had still queued of
 * it must neither come back to the service nor stay readable here.
 */

/** Takes personal writes from before the latest erasure off the queue and journals them. */
export function purgeErasedPersonal(now = new Date()): Promise<{ epoch: number; purged: number }> {
  return db.transaction().execute(async (tx) => {
    const epoch = await localEpoch(tx)
    // Nearly always so: then a long queue need not be read, and before any erasure not even searched.
    if (epoch === 0 || !(await isAnyStampedBefore(tx, epoch))) return { epoch, purged: 0 }

    const queue = (await readQueue(tx)).filter(({ table }) => ERASABLE_TABLES.includes(table))
    const lastStamped = await stampedUpTo(tx)
    const leaving = new Set<QueuedWrite>()
    for (const write of queue) {
      const isOld = write.epoch !== null && write.epoch < epoch && write.queueId <= lastStamped
      if (isOld && (await isPersonal(tx, write))) leaving.add(write)
    }
    if (leaving.size === 0) return { epoch, purged: 0 }
    for (const write of await contributionPartners(tx, queue, leaving)) leaving.add(write)
    for (const write of movePartners(queue, leaving, await readMoveLinks(tx))) leaving.add(write)

    const purged = queue.filter((write) => leaving.has(write))
    const appWrites = await appWritesIn(purged, tx)
    const told = purged.filter((write) => !appWrites.has(write))
    await recordRejectionsIn(tx, fromEpochPurge(told, now))
    await removeFromQueue(
      tx,
      purged.map(({ queueId }) => queueId),
    )
    for (const { table, op, id } of purged) {
      console.warn(`[sync] эпоха ${epoch}: снята с очереди личная ${table} ${op} ${id}`)
    }
    return { epoch, purged: purged.length }
  })
}

/** Removes the content of personal rows from the journal of refusals; gives how many had any. */
export function redactErasedJournal(): Promise<number> {
  return db.transaction().execute(async (tx) => {
    const journal = await tx
      .selectFrom('syncRejections')
      .select(['id', 'tableName', 'rowId', 'op', 'code', 'payload'])
      .where('payload', '!=', REDACTED_PAYLOAD)
      .where('tableName', 'in', ERASABLE_TABLES)
      .execute()
    let redacted = 0
    for (const { id, tableName, rowId, op, code, payload } of journal) {
      const write = { table: tableName, id: rowId, data: parseObject(payload) }
      if (!(await isPersonal(tx, write))) continue
      const fingerprint = redactedFingerprint(tableName, rowId, op, code)
      await tx
        .updateTable('syncRejections')
        .set({ payload: REDACTED_PAYLOAD, fingerprint })
        .where('id', '=', id)
        .execute()
      redacted += 1
    }
    return redacted
  })
}

type Write = Pick<QueuedWrite, 'table' | 'id' | 'data'>

/** A write that doesn't name its space belongs where its row lies; a row that is gone was personal. */
async function isPersonal(tx: DataHandle, { table, id, data }: Write): Promise<boolean> {
  if (data && 'space_id' in data) return data.space_id === null
  return (await localSpaceOf(table, id, tx)) === null
}

/** The other halves of contributions that lose one: also those that belong to a space. */
async function contributionPartners(
  tx: DataHandle,
  queue: readonly QueuedWrite[],
  leaving: ReadonlySet<QueuedWrite>,
): Promise<QueuedWrite[]> {
  const contributions = new Set<string>()
  for (const write of leaving) {
    const contribution = await contributionIdOf(tx, write)
    if (contribution !== null) contributions.add(contribution)
  }
  if (contributions.size === 0) return []

  const partners: QueuedWrite[] = []
  for (const write of queue) {
    if (leaving.has(write)) continue
    const contribution = await contributionIdOf(tx, write)
    if (contribution !== null && contributions.has(contribution)) partners.push(write)
  }
  return partners
}

async function contributionIdOf(tx: DataHandle, { table, id, data }: Write) {
  if (table !== TABLES.transactions.name) return null
  if (data && CONTRIBUTION_COLUMN in data) {
    const contribution = data[CONTRIBUTION_COLUMN]
    return typeof contribution === 'string' ? contribution : null
  }
  const row = await tx
    .selectFrom('transactions')
    .select('contributionId')
    .where('id', '=', id)
    .executeTakeFirst()
  return row?.contributionId ?? null
}

/** The other halves of transactions that were moved between scopes. */
function movePartners(
  queue: readonly QueuedWrite[],
  leaving: ReadonlySet<QueuedWrite>,
  links: MoveLinks,
): QueuedWrite[] {
  const newIds = new Map([...links].map(([newId, oldId]) => [oldId, newId]))
  const wanted = new Set<string>()
  for (const write of leaving) {
    if (write.table !== TABLES.transactions.name) continue
    const op = write.op.toUpperCase()
    if (op === 'PUT' && links.has(write.id)) wanted.add(`PATCH ${links.get(write.id)}`)
    if (op === 'PATCH' && newIds.has(write.id)) wanted.add(`PUT ${newIds.get(write.id)}`)
  }
  return queue.filter(
    ({ table, op, id }) =>
      table === TABLES.transactions.name && wanted.has(`${op.toUpperCase()} ${id}`),
  )
}
