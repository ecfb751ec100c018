import type { CrudBatch } from '@powersync/common'
import { type CrudBatchResult, type CrudEntryDto, crudOpSchema, isWritableTable } from '@/core'
import type { KavroPowerSyncDatabase } from '@/data/database'
import { stampedEpoch, WRITER_REV, writerRev } from '@/data/database/metadata'
import { leadingPart } from '@/data/database/sdkWorkarounds'
import { localOwner } from '@/data/owner/owner'
import { wholeChange } from '@/data/schema/columnGroups'
import { TABLES } from '@/data/schema/tables'
import {
  ApiError,
  CRUD_CAPABILITIES,
  currentSession,
  PRE_AGREEMENT_CAPABILITIES,
  PRE_RECURRING_CURRENCY_CAPABILITIES,
  postCrudBatch,
  sessionChangedError,
} from '@/services'
import type { MoveMark } from './moveLinks'

/** What columns that belong together held before a change, and when the row was last changed. */
export type PreviousValues = Record<string, unknown>

/** A queued write as the sync client hands it over. */
export type UploadEntry = {
  /** Its position in the queue. */
  clientId: number
  op: string
  table: string
  id: string
  opData?: Record<string, unknown>
  previousValues?: PreviousValues
  /** The local transaction that wrote it. */
  transactionId?: number
  metadata?: string
}

// ---- Taking a batch --------------------------------------------------------------------------

/**
 * The next entries of the queue, at most `size`. What was written together goes up together, unless
 * that alone is more than a batch may hold.
 */
export async function takeBatch(
  database: KavroPowerSyncDatabase,
  size: number,
): Promise<CrudBatch | null> {
  const ahead = await database.getCrudBatch(size + 1)
  if (!ahead || ahead.crud.length <= size) return ahead
  return leadingPart(database, ahead, wholeTransactions(ahead.crud, size))
}

/** How many of the first `size` entries make up whole transactions; all of them when none does. */
function wholeTransactions(entries: readonly UploadEntry[], size: number): number {
  const last = entries[size - 1]?.transactionId
  if (last == null || entries[size]?.transactionId !== last) return size
  return entries.findIndex(({ transactionId }) => transactionId === last) || size
}

/** Leaves to the next batch what another version of the app has queued. */
export function cutAtWriterBoundary(
  database: KavroPowerSyncDatabase,
  batch: CrudBatch | null,
): CrudBatch | null {
  if (!batch) return null
  const revisions = batch.crud.map(({ metadata }) => writerRev(metadata))
  const boundary = revisions.findIndex((revision) => revision !== revisions[0])
  return boundary < 0 ? batch : leadingPart(database, batch, boundary)
}

// ---- Putting it into the service's form ------------------------------------------------------

/** What the version of the app that queued these repeats understood of them. */
export function crudCapabilitiesFor(entries: readonly UploadEntry[]): string {
  const revisions = entries
    .filter(({ table }) => table === TABLES.recurringTransactions.name)
    .map(({ metadata }) => writerRev(metadata))
  const oldest = Math.min(WRITER_REV, ...revisions)
  if (oldest < 1) return PRE_RECURRING_CURRENCY_CAPABILITIES
  return oldest < 2 ? PRE_AGREEMENT_CAPABILITIES : CRUD_CAPABILITIES
}

/** What is sent for a write, and beside it what the service needn't know. */
export type OutgoingEntry = CrudEntryDto & { previousValues?: PreviousValues }

/** Fails with an `ApiError` for an entry that the service has no form for. */
export function toCrudEntryDto(
  entry: UploadEntry,
  /** Stands in for a missing stamp. */
  fallbackEpoch: number | null = null,
  move: MoveMark | null = null,
): OutgoingEntry {
  const { table, id, opData = {}, previousValues } = entry
  if (!isWritableTable(table)) throw noSuchForm(`таблица ${table} не записывается батчем`)
  const op = crudOpSchema.safeParse(entry.op.toLowerCase()).data
  if (!op) throw noSuchForm(`неизвестная операция очереди: ${entry.op}`)
  const epoch = stampedEpoch(entry.metadata) ?? fallbackEpoch
  return {
    op,
    table,
    id,
    data: op === 'delete' ? null : opData,
    ...(epoch !== null && { personal_epoch: epoch }),
    ...(move && { move }),
    ...(previousValues && { previousValues }),
  }
}

const noSuchForm = (message: string): ApiError => new ApiError('validation', 400, [message])

// ---- Posting it ------------------------------------------------------------------------------

/** A batch in the service's form: queued writes and, at the same places, what is sent for them. */
export type Upload = {
  writes: readonly UploadEntry[]
  ops: readonly OutgoingEntry[]
  capabilities: string
}

/** Two halves that keep together what was written together; nothing when all of it was. */
export function halvesOf({ writes, ops, capabilities }: Upload): Upload[] {
  const cuts = writes.flatMap(({ transactionId }, index) => {
    const isCut = transactionId == null || transactionId !== writes[index - 1]?.transactionId
    return index > 0 && isCut ? [index] : []
  })
  const middle = cuts[cuts.length >> 1]
  if (middle === undefined) return []
  return [
    { writes: writes.slice(0, middle), ops: ops.slice(0, middle), capabilities },
    { writes: writes.slice(middle), ops: ops.slice(middle), capabilities },
  ]
}

/** Posts the entries, and once more without their epochs to a service that doesn't know these. */
export async function postWithEpochFallback(upload: Upload): Promise<CrudBatchResult> {
  const { capabilities } = upload
  const ops = upload.ops.map(withWholeChange)
  try {
    return await postAsOwner(ops, capabilities)
  } catch (error) {
    if (!serverRejectsEpochField(error)) throw error
    console.warn('[sync] сервер не знает personal_epoch (API до v18): батч повторён без эпохи')
    const bare = ops.map(({ personal_epoch: _, ...entry }) => entry)
    return postAsOwner(bare, capabilities)
  }
}

/**
 * Whoever changed a row last has then changed all of what belongs together. Only the service gets
 * it so: the journal and the notices tell of what the user has changed.
 */
function withWholeChange({ previousValues, ...entry }: OutgoingEntry): CrudEntryDto {
  if (entry.op !== 'patch' || !entry.data || !previousValues) return entry
  return { ...entry, data: wholeChange(entry.table, entry.data, previousValues) }
}

/** Somebody else may have signed in since the batch was taken: it is not for their account. */
async function postAsOwner(
  ops: readonly CrudEntryDto[],
  capabilities: string,
): Promise<CrudBatchResult> {
  if (currentSession.get()?.userId !== localOwner.get()) throw sessionChangedError()
  return postCrudBatch(ops, capabilities)
}

/** Whether the service itself has refused a batch: a proxy on the way gives no reason of its kind. */
export const isRefusedWhole = (error: unknown): error is ApiError =>
  error instanceof ApiError &&
  error.code === 'validation' &&
  (error.bodyCode !== null || error.messages.length > 0)

const serverRejectsEpochField = (error: unknown): boolean =>
  error instanceof ApiError &&
  error.code === 'validation' &&
  error.messages.some((message) => message.includes('personal_epoch'))
