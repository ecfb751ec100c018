import {
  CONTRIBUTION_PAIR,
  type CrudBatchResult,
  type CrudEntryDto,
  isDeterministicUuid,
  isKnownSkipReason,
} from '@/core'
import { TABLES } from '@/data/schema/tables'
import { type StaleUpload, sentUpdatedAtMs } from '@/data/signals/overwriteNotices'
import type { MissedWrite } from '@/data/signals/unsentWrites'
import { appWritesIn } from './appWrites'
import { fromRejected, fromUnknownSkips, type RejectionEntry } from './rejections'
import type { OutgoingEntry } from './uploadBatch'

/*
 * What the service's answer to a batch means for the device. Its `index` fields count the entries
 * that were sent, not those of the queue.
 */

type Answer = Pick<CrudBatchResult, 'rejected' | 'skipped'>

const FOREIGN_KEY_VIOLATION = '23503'

/** What the answer says of writes that a user has made. */
export async function answerToUser(
  sent: readonly OutgoingEntry[],
  { rejected, skipped }: Answer,
): Promise<Answer> {
  const failed = [...rejected, ...skipped].flatMap(({ index }) => sent[index] ?? [])
  const appWrites = await appWritesIn(failed)
  const isTold = ({ index }: { index: number }) => {
    const entry = sent[index]
    return !entry || !appWrites.has(entry)
  }
  return { rejected: rejected.filter(isTold), skipped: skipped.filter(isTold) }
}

/** Entries that are lost to the service and belong in the journal. */
export function refusalsIn(
  sent: readonly CrudEntryDto[],
  { rejected, skipped }: Answer,
  now: Date,
): RejectionEntry[] {
  const lost = rejected.filter((refusal) => !hadArrived(sent[refusal.index], refusal))
  const unknown = skipped.filter(({ reason }) => !isKnownSkipReason(reason))
  return [...fromRejected(sent, lost, now), ...fromUnknownSkips(sent, unknown, now)]
}

/**
 * A new contribution can be outdated only by a change of its own, as no other device would give it
 * its id: the answer to an earlier upload was lost. One with a derived id may have lost to another.
 */
const hadArrived = (
  entry: CrudEntryDto | undefined,
  { id, code, message }: Answer['rejected'][number],
): boolean =>
  entry?.op === 'put' &&
  code === CONTRIBUTION_PAIR &&
  /\bstale\b/.test(message) &&
  !isDeterministicUuid(id)

/** Writes of rows that the service no longer has. */
export const missedWritesIn = (sent: readonly CrudEntryDto[], { skipped }: Answer): MissedWrite[] =>
  skipped
    .filter(({ op, reason }) => reason === 'missing' && op !== 'delete')
    .map(({ index, table, id }) => ({ table, id, data: sent[index]?.data ?? null }))

/** Edits of transactions that a later edit from another device has replaced. */
export const staleUploadsIn = (sent: readonly CrudEntryDto[], { skipped }: Answer): StaleUpload[] =>
  skipped
    .filter(
      ({ op, reason, table }) =>
        reason === 'stale' && op === 'patch' && table === TABLES.transactions.name,
    )
    .flatMap(({ index, id }) => {
      const sentData = sent[index]?.data ?? null
      const sentUpdatedAt = sentUpdatedAtMs(sentData?.updated_at)
      return sentUpdatedAt === null ? [] : [{ id, sentUpdatedAt, sentData }]
    })

/** Leaves a trace of every entry that did not arrive. */
export function logRefusals({ rejected, skipped }: Answer): void {
  if (rejected.length > 0) {
    const dependent = rejected.filter(({ code }) => code === FOREIGN_KEY_VIOLATION).length
    console.error(
      `[sync] отвергнуто операций: ${rejected.length}, ` +
        `из них зависимых по внешнему ключу: ${dependent}. ` +
        'Из очереди удалены, на сервер не уедут',
    )
  }
  for (const { table, id, code, message } of rejected) {
    console.error(`[sync] операция отвергнута: ${table}/${id} (${code}) ${message}`)
  }
  for (const { table, id, op, reason } of skipped) {
    if (!isKnownSkipReason(reason)) {
      console.error(`[sync] операция пропущена по незнакомой причине: ${table}/${id} (${reason})`)
    } else if (reason === 'missing' && op === 'patch') {
      console.error(`[sync] правка не к чему применить: ${table}/${id} - строки нет на сервере`)
    }
  }
}
