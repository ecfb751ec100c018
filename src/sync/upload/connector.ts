import type { CrudBatch, PowerSyncBackendConnector, PowerSyncCredentials } from '@powersync/common'
import { CRUD_BATCH_MAX_OPS, type CrudBatchResult } from '@/core'
import type { KavroPowerSyncDatabase } from '@/data/database'
import { stampedEpoch } from '@/data/database/metadata'
import { closeUpTo } from '@/data/database/sdkWorkarounds'
import { contractBroken } from '@/data/database/syncHealth'
import { noteStaleUploads } from '@/data/signals/overwriteNotices'
import type { MissedWrite } from '@/data/signals/unsentWrites'
import { errorText } from '@/platform/errorText'
import { inOnePiece } from '@/platform/inOnePiece'
import {
  ApiError,
  currentSession,
  fetchPowerSyncToken,
  LEGACY_QUEUE_CAPABILITIES,
  SYNC_SERVICE_URL,
} from '@/services'
import { appWritesIn } from './appWrites'
import { type MoveLinkStore, type MoveLinks, moveMarks, NO_MOVE_LINKS } from './moveLinks'
import { type DroppedWrite, fromDropped, fromWholeBatch, type RejectionEntry } from './rejections'
import {
  NO_SUPERSEDED,
  type SupersededSet,
  type SupersededStore,
  splitSuperseded,
  supersededDone,
} from './superseded'
import {
  answerToUser,
  logRefusals,
  missedWritesIn,
  refusalsIn,
  staleUploadsIn,
} from './uploadAnswer'
import {
  crudCapabilitiesFor,
  cutAtWriterBoundary,
  halvesOf,
  isRefusedWhole,
  type OutgoingEntry,
  postWithEpochFallback,
  takeBatch,
  toCrudEntryDto,
  type Upload,
  type UploadEntry,
} from './uploadBatch'

/** Uploads wait: the service has not told the epoch of the account's personal data. */
class EpochUnconfirmedError extends Error {
  override readonly name = 'EpochUnconfirmedError'

  constructor() {
    super('[sync] эпоха личных данных аккаунта не подтверждена сервером: выгрузка ждёт')
  }
}

/** A batch too large for the service goes up in smaller ones until the queue has drained. */
const BATCH_SIZES = [CRUD_BATCH_MAX_OPS, 100, 25]

/** How many void writes have been closed without sending since the app started. */
let cutCount = 0

/** The sync client's road to the service: credentials down, queued writes up. */
export class KavroConnector implements PowerSyncBackendConnector {
  /** Why the last upload failed, another object for each failure; null once one has succeeded. */
  uploadFailure: { readonly error: unknown } | null = null

  private batchSize = CRUD_BATCH_MAX_OPS

  constructor(
    readonly recordRejections: (entries: RejectionEntry[]) => Promise<void> = async () => {},
    readonly noteMissing: (writes: MissedWrite[]) => Promise<void> = async () => {},
    readonly superseded: SupersededStore = NO_SUPERSEDED,
    /** The epoch for writes that were queued without a stamp. */
    readonly localEpoch: () => Promise<number | null> = async () => null,
    /** Whether uploads may go now. */
    readonly uploadGate: () => Promise<boolean> = async () => true,
    readonly moveLinks: MoveLinkStore = NO_MOVE_LINKS,
  ) {}

  async fetchCredentials(): Promise<PowerSyncCredentials | null> {
    if (!currentSession.get()) return null
    return { endpoint: SYNC_SERVICE_URL, token: await fetchPowerSyncToken() }
  }

  /** Uploads one batch. When it fails, the batch stays queued and the sync client tries again. */
  async uploadData(database: KavroPowerSyncDatabase): Promise<void> {
    try {
      await this.uploadBatch(database)
      this.uploadFailure = null
    } catch (error) {
      this.uploadFailure = { error }
      throw error
    }
  }

  private async uploadBatch(database: KavroPowerSyncDatabase): Promise<void> {
    if (!(await this.uploadGate())) throw new EpochUnconfirmedError()
    const batch = cutAtWriterBoundary(database, await takeBatch(database, this.batchSize))
    const links = await this.moveLinks.read()
    const superseded = await this.readSuperseded(batch)
    if (!batch) return

    const upload = await this.prepare(withoutVoid(batch.crud, superseded), links)
    if (upload.ops.length === 0) return batch.complete()
    // With a checkpoint, a row written during the upload would vanish from the device until the
    // stream has caught up. Without it, the sync client asks for one itself once the queue is empty.
    await this.send(database, upload, () => batch.complete())
    // The sync client doesn't call for an empty queue, so its end is noticed here.
    if (!batch.haveMore) this.batchSize = CRUD_BATCH_MAX_OPS
  }

  /**
   * Sends a batch, and has it closed once it is answered. One that the service refuses as a whole goes
   * again in halves, so that a single bad write costs nothing but what was written with it.
   */
  private async send(
    database: KavroPowerSyncDatabase,
    upload: Upload,
    close: () => Promise<void>,
  ): Promise<void> {
    const answer = await this.post(upload)
    const halves = answer instanceof ApiError ? halvesOf(upload) : []
    for (const half of halves) {
      // Should the next half fail, this one need not go again.
      await this.send(database, half, () => closeUpTo(database, half.writes.at(-1)?.clientId ?? 0))
    }
    // Not the wait for the answer: until that is here, any tab can send the batch again.
    await inOnePiece(async () => {
      if (!(answer instanceof ApiError)) await this.settle(upload.ops, answer)
      else if (halves.length === 0) await this.noteRefused(upload, answer)
      await close()
      await this.forgetMoves(upload)
    })
  }

  private async noteRefused({ ops }: Upload, { code, message }: ApiError): Promise<void> {
    const appWrites = await appWritesIn(ops)
    const told = ops.filter((entry) => !appWrites.has(entry))
    await this.recordRejections(fromWholeBatch(told, code, message, new Date()))
    console.error(`[sync] сервер отверг батч целиком (${code}): ${message}`)
  }

  private forgetMoves({ ops }: Upload): Promise<void> {
    return this.moveLinks.clear(ops.flatMap(({ id, move }) => (move?.role === 'new' ? [id] : [])))
  }

  private async readSuperseded(batch: CrudBatch | null): Promise<SupersededSet | null> {
    const set = await this.superseded.read()
    if (!set || !supersededDone(batch?.crud[0], set)) return set
    await this.superseded.clear()
    console.warn('[sync] перенос: ранних операций по заменённым строкам в очереди нет, список снят')
    return null
  }

  /** Journals the entries that the service has no form for, and gives the others in theirs. */
  private async prepare(entries: readonly UploadEntry[], links: MoveLinks): Promise<Upload> {
    const isUnstamped = entries.some(({ metadata }) => stampedEpoch(metadata) === null)
    const fallbackEpoch = isUnstamped ? await this.localEpoch() : null
    if (fallbackEpoch !== null) {
      console.warn('[sync] в очереди операции без штампа эпохи: эпоха берётся на момент выгрузки')
    }
    const marks = moveMarks(entries, links)

    const writes: UploadEntry[] = []
    const ops: OutgoingEntry[] = []
    const dropped: DroppedWrite[] = []
    for (const entry of entries) {
      try {
        ops.push(toCrudEntryDto(entry, fallbackEpoch, marks.get(entry)))
        writes.push(entry)
      } catch (error) {
        const { op, table, id, opData: data = null } = entry
        dropped.push({ op, table, id, data, reason: errorText(error) })
      }
    }
    if (dropped.length > 0) {
      logDropped(dropped, entries.length)
      await this.recordRejections(fromDropped(dropped, new Date()))
    }
    const capabilities = isUnstamped ? LEGACY_QUEUE_CAPABILITIES : crudCapabilitiesFor(entries)
    return { writes, ops, capabilities }
  }

  /** The service's answer, or its refusal of the whole batch. */
  private async post(upload: Upload): Promise<CrudBatchResult | ApiError> {
    try {
      const answer = await postWithEpochFallback(upload)
      contractBroken.set(false)
      return answer
    } catch (error) {
      if (isRefusedWhole(error)) return error
      if (!(error instanceof ApiError)) {
        contractBroken.set(true)
        console.error(
          '[sync] ответ сервера не разбирается по схеме: клиент и сервер разных версий',
          error,
        )
      } else if (error.status === 413) this.takeSmallerBatches()
      throw error
    }
  }

  private takeSmallerBatches(): void {
    const smaller = BATCH_SIZES.find((size) => size < this.batchSize)
    if (smaller === undefined) {
      console.error(
        `[sync] батч не принят (413) на минимальном размере ${this.batchSize}: очередь не двигается`,
      )
      return
    }
    this.batchSize = smaller
    console.warn(`[sync] батч не принят (413), размер уменьшен до ${smaller}`)
  }

  /** Tells whom it concerns what did not arrive. */
  private async settle(ops: readonly OutgoingEntry[], answer: CrudBatchResult): Promise<void> {
    const told = await answerToUser(ops, answer)
    const refusals = refusalsIn(ops, told, new Date())
    if (refusals.length > 0) await this.recordRejections(refusals)
    logRefusals(answer)
    const missed = missedWritesIn(ops, told)
    if (missed.length > 0) {
      await this.noteMissing(missed).catch((error: unknown) => {
        const reason = errorText(error)
        console.error(`[sync] отметка неушедших правок пространства не записана: ${reason}`)
      })
    }
    noteStaleUploads(staleUploadsIn(ops, told))
  }
}

/** The entries to send: without those of rows that a migration has replaced. */
function withoutVoid(
  entries: readonly UploadEntry[],
  superseded: SupersededSet | null,
): UploadEntry[] {
  const { send, cut, late } = splitSuperseded(entries, superseded)
  for (const { table, op, id } of cut) {
    console.warn(`[sync] перенос: закрыта без отправки ${table} ${op} ${id}`)
  }
  if (cut.length > 0) {
    cutCount += cut.length
    console.warn(`[sync] перенос: закрыто без отправки ${cut.length}, всего за сессию ${cutCount}`)
  }
  for (const { table, op, id } of late) {
    console.error(
      '[sync] перенос: операция по заменённой строке записана ПОСЛЕ переноса и отправлена: ' +
        `${table} ${op} ${id}`,
    )
  }
  return send
}

function logDropped(dropped: readonly DroppedWrite[], total: number): void {
  console.error(
    `[sync] не переводятся в формат API и удалены из очереди: ${dropped.length} из ${total}`,
  )
  for (const { table, id, reason } of dropped) {
    console.error(`[sync] удалена операция ${table}/${id}: ${reason}`)
  }
}
