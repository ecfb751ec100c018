import type { Operation, Rows } from './rows'

/** Where a device stands in a bucket: it has the operations up to this one. */
export type BucketPosition = { name: string; after: string }

const OPERATIONS_PER_LINE = 1000

/** Every operation weighs one, so a bucket's checksum is the number of its operations. */
const CHECKSUM = 1

/** Follows what one device has been told, and makes the lines that bring it up to date. */
export function createSyncLines(rows: Rows, userId: string, start: readonly BucketPosition[]) {
  /** How many operations of each bucket the device has. */
  const had = new Map(
    start.map(({ name, after }) => [
      name,
      rows.operationsOf(name).filter(({ id }) => id <= Number(after)).length,
    ]),
  )
  let told: { buckets: Map<string, number>; writeCheckpoint: string | null } | null = null

  /** Fixes what this update covers before its first line: more may change between two lines. */
  function* linesSince(writeCheckpoint: string | null): Generator<object> {
    const buckets = new Map(
      rows.bucketsOf(userId).map((bucket) => [bucket, rows.operationsOf(bucket).length]),
    )
    const last_op_id = String(rows.lastOperation())
    const before = told
    const removed = [...(before?.buckets.keys() ?? [])].filter((bucket) => !buckets.has(bucket))
    const updated = [...buckets].filter(([bucket, count]) => before?.buckets.get(bucket) !== count)
    const isNews =
      updated.length + removed.length > 0 || before?.writeCheckpoint !== writeCheckpoint
    if (before && !isNews) return

    told = { buckets, writeCheckpoint }
    const common = { last_op_id, write_checkpoint: writeCheckpoint }
    const described = updated.map(([bucket, count]) => describe(bucket, count))
    yield before
      ? { checkpoint_diff: { ...common, updated_buckets: described, removed_buckets: removed } }
      : { checkpoint: { ...common, buckets: described, streams: [] } }

    for (const bucket of removed) had.delete(bucket)
    for (const [bucket, count] of updated) {
      yield* dataLines(bucket, rows.operationsOf(bucket).slice(had.get(bucket) ?? 0, count))
      had.set(bucket, count)
    }
    yield { checkpoint_complete: { last_op_id } }
  }
  return linesSince
}

const describe = (bucket: string, count: number) => ({
  bucket,
  count,
  checksum: (count * CHECKSUM) % 2 ** 32,
  priority: 3,
  subscriptions: [],
})

function* dataLines(bucket: string, operations: readonly Operation[]): Generator<object> {
  for (let from = 0; from < operations.length; from += OPERATIONS_PER_LINE) {
    const data = operations.slice(from, from + OPERATIONS_PER_LINE).map(({ id, ...operation }) => ({
      op_id: String(id),
      op: operation.data === null ? 'REMOVE' : 'PUT',
      object_type: operation.table,
      object_id: operation.rowId,
      subkey: '',
      checksum: CHECKSUM,
      ...(operation.data !== null && { data: operation.data }),
    }))
    const after = String((operations[from]?.id ?? 1) - 1)
    const next_after = data.at(-1)?.op_id
    const has_more = from + OPERATIONS_PER_LINE < operations.length
    yield { data: { bucket, after, next_after, has_more, data } }
  }
}
