import { z } from 'zod'
import { countSchema, filledTextSchema, uuidSchema } from './basicFields'
import { SYNCED_TABLES } from './tables'

/** Most entries of one upload batch. */
export const CRUD_BATCH_MAX_OPS = 500

/** Why the service passed over an entry: it has a newer copy of the row, or no such row. */
export const CRUD_SKIP_REASONS = ['stale', 'missing'] as const
export type CrudSkipReason = (typeof CRUD_SKIP_REASONS)[number]

export function isKnownSkipReason(reason: string): reason is CrudSkipReason {
  return CRUD_SKIP_REASONS.some((known) => known === reason)
}

export const crudOpSchema = z.enum(['put', 'patch', 'delete'])
export const syncedTableSchema = z.enum(SYNCED_TABLES)

/** Any name: the service answers for each entry whether its table may be written. */
const tableNameSchema = z.string().min(1).max(64)

export const crudEntrySchema = z
  .strictObject({
    op: crudOpSchema,
    table: tableNameSchema,
    id: uuidSchema,
    data: z.record(z.string(), z.unknown()).nullable(),
    /** Erasures of personal data that the write already knew of. */
    personal_epoch: countSchema.optional(),
    /** Joins the two entries of a transaction that moves to or from a space. */
    move: z.strictObject({ role: z.enum(['new', 'old']), pair: uuidSchema }).optional(),
  })
  .refine(({ op, data }) => (op === 'delete') === (data === null), {
    error: 'put/patch require data; delete must carry data: null',
    path: ['data'],
  })

/** One queued write on its way to the service. */
export type CrudEntryDto = z.infer<typeof crudEntrySchema>

export const crudBatchSchema = z.strictObject({
  ops: z.array(crudEntrySchema).max(CRUD_BATCH_MAX_OPS),
})

const skipFields = {
  /** The entry's position in the batch. */
  index: countSchema,
  table: syncedTableSchema,
  id: filledTextSchema,
  op: crudOpSchema,
  reason: z.enum(CRUD_SKIP_REASONS),
}

const rejectionFields = {
  index: countSchema,
  table: tableNameSchema,
  id: filledTextSchema,
  code: filledTextSchema,
  message: z.string(),
}

export const crudSkipSchema = z.strictObject(skipFields)
export const crudRejectionSchema = z.strictObject(rejectionFields)

/** The answer to a batch as the service writes it. */
export const crudBatchResultSchema = z.strictObject({
  applied: countSchema,
  skipped: z.array(crudSkipSchema),
  rejected: z.array(crudRejectionSchema),
})

/** The same answer as a client reads it: newer tables, reasons and fields must not stop uploads. */
export const crudBatchResultReadSchema = z.object({
  applied: countSchema,
  skipped: z.array(z.object({ ...skipFields, table: tableNameSchema, reason: filledTextSchema })),
  rejected: z.array(z.object(rejectionFields)),
})
export type CrudBatchResult = z.infer<typeof crudBatchResultReadSchema>

// Clients of contract version 13 read answers strictly, so theirs keep the words they know.

export const V13_SKIP_REASONS = ['stale', 'missing'] as const

const v13TableSchema = syncedTableSchema.exclude([
  'spaces',
  'space_members',
  'fx_rates',
  'fx_rate_overrides',
])

export const v13CrudBatchResultSchema = crudBatchResultSchema.extend({
  skipped: z.array(
    z.strictObject({ ...skipFields, table: v13TableSchema, reason: z.enum(V13_SKIP_REASONS) }),
  ),
})
